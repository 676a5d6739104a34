import { nextTick, ref, watch } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { useRouter } from 'vue-router'
import { deleteStore, type Store } from '@/core/api/stores'
import { latestWins } from '@/core/async/latestWins'
import { ApiError, isNonRetryableError } from '@/core/http/errors'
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
  /** The store while nobody knows whether the service has deleted it. */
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
    try {
      await deleteStore(doomed.id, { silent: true })
      if (isCurrent()) leaveDeleted(doomed)
    } catch (failure) {
      if (isCurrent()) await fail(doomed, failure, isCurrent)
    } finally {
      isDeleting.value = false
    }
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

  async function fail(doomed: Store, failure: unknown, isCurrent: () => boolean): Promise<void> {
    // The answer to an earlier try was lost: the store is gone, as was wanted.
    if (failure instanceof ApiError && failure.code === 404) return leaveDeleted(doomed)
    const conflict = readDeleteConflict(failure)
    if (!conflict) {
      if (!isNonRetryableError(failure)) {
        // It may have worked all the same: then the store is missing in this list or a later one.
        inDoubt = doomed
        await context.loadStores(true, { silent: true })
        await nextTick()
      }
      if (isCurrent() && !isDeleted.value) error.value = t('dev.deleteFailed')
      return
    }
    isAsking.value = false
    if (conflict.reason === 'devices') void context.loadDevices(doomed.id, true, { silent: true })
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
