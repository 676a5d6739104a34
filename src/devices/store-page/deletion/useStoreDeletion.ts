import { ref, watch } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { useRouter } from 'vue-router'
import { deleteStore, type Store } from '@/core/api/stores'
import { applyChange } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { isRefused, isRecordMissing } from '@/core/http/errors'
import { useContextStore } from '@/core/stores/context'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { readDeleteConflict, type StoreDeleteConflict } from './deleteConflict'

export type StoreDeletion = ReturnType<typeof useStoreDeletion>

/** Deletes a store once its merchant has typed its name, or tells what is still in it. */
export function useStoreDeletion(store: () => Store | undefined) {
  const { t } = useI18n()
  const router = useRouter()
  const context = useContextStore()
  const begin = latestWins()

  const isAsking = ref(false)
  const isDeleting = ref(false)
  const isDeleted = ref(false)
  const error = ref('')
  /** The store while nobody knows whether the service has deleted it: then it is missing in a later list. */
  let inDoubt: Store | null = null

  function ask(): void {
    const doomed = store()
    if (!doomed || isDeleting.value) return
    const devices = context.devicesByStore[doomed.id]?.length ?? 0
    if (devices) return void tellBlocked({ reason: 'devices', devices })
    error.value = ''
    isAsking.value = true
  }

  async function confirmStoreDelete(): Promise<void> {
    const doomed = store()
    if (!doomed || isDeleting.value) return

    const isCurrent = begin()
    isDeleting.value = true
    error.value = ''
    let failure: unknown
    const outcome = await applyChange({
      send: () =>
        deleteStore(doomed.id, { silent: true }).catch((error: unknown) => {
          // The answer to an earlier try was lost: the store is gone, as was wanted.
          if (isRecordMissing(error)) return
          if (!isRefused(error)) inDoubt = doomed
          failure = error
          throw error
        }),
      isDone: async () =>
        (await context.loadStores(true, { silent: true })).every(({ id }) => id !== doomed.id),
      refused: t('dev.deleteFailed'),
    })
    isDeleting.value = false
    if (!isCurrent() || isDeleted.value) return
    const conflict = readDeleteConflict(failure)
    if (outcome === true) leaveDeleted(doomed)
    else if (conflict) leaveBlocked(doomed, conflict)
    else error.value = outcome
  }

  function leaveDeleted({ id }: Store): void {
    inDoubt = null
    isDeleted.value = true
    isAsking.value = false
    context.removeStore(id)
    showToast(t('dev.deleted'))
    void router.replace('/devices')
  }

  watch(
    () => context.stores,
    (stores) => {
      const isGone = context.storesLoaded && !stores.some(({ id }) => id === inDoubt?.id)
      if (inDoubt && isGone) leaveDeleted(inDoubt)
    },
  )

  function leaveBlocked({ id }: Store, conflict: StoreDeleteConflict): void {
    isAsking.value = false
    if (conflict.reason === 'devices') void context.loadDevices(id, true, { silent: true })
    void tellBlocked(conflict)
  }

  function tellBlocked(conflict: StoreDeleteConflict): Promise<boolean> {
    return useConfirmSheet({
      title: t('dev.deleteBlockedTitle'),
      message:
        conflict.reason === 'devices'
          ? t('dev.deleteBlocked', { n: conflict.devices }, conflict.devices)
          : `${t('dev.deleteContentBlocked')} ${t('dev.deleteContentCounts', { ...conflict })}`,
      confirmText: t('dev.gotIt'),
      cancelText: t('dev.backManage'),
    })
  }

  return { isAsking, isDeleting, isDeleted, error, ask, confirmStoreDelete }
}
