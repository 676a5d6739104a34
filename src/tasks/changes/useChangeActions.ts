import { computed } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { latestWins } from '@/core/async/latestWins'
import { cancelTaskChange, retryTaskDelivery } from '@/playback/api'
import { deliveryOf } from '@/playback/delivery/delivery'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { refusalText } from './outcome'
import type { TaskChange } from './taskChange'
import type { Busy } from './useBusy'
import type { ChangeRecord } from './useTaskChange'

/** What can be done about a change that is under way. */
export function useChangeActions({ change, refresh, show }: ChangeRecord, { isBusy, run }: Busy) {
  const { t } = useI18n()
  const begin = latestWins()

  /** Those that a display did not take over, and could. */
  const retryable = computed(() =>
    change.value?.phase === 'recovering'
      ? change.value.tasks.filter((task) => !task.endReason && deliveryOf(task)?.retryable)
      : [],
  )

  async function cancel(): Promise<void> {
    const operationId = change.value?.operationId
    if (!operationId || isBusy.value) return
    const isCurrent = begin()
    let cancelled = undefined as TaskChange | undefined
    await useConfirmSheet({
      title: t('td.chgCancelTitle'),
      message: t('td.chgCancelMsg'),
      danger: true,
      confirmText: t('td.chgCancelConfirm'),
      cancelText: t('td.chgCancelKeep'),
      run: async () => {
        try {
          cancelled = (await cancelTaskChange<TaskChange>(operationId)).data
          return true
        } catch (error) {
          return refusalText(error) || t('td.chgCancelFailed')
        }
      },
    })
    if (!isCurrent()) return
    if (cancelled) {
      show(cancelled)
      showToast(t('td.chgCancelled'))
    }
    await refresh()
  }

  const retryOnDevices = () =>
    run(async () => {
      const isCurrent = begin()
      try {
        for (const task of retryable.value) {
          await retryTaskDelivery(task.deviceId, task.scheduleId, deliveryOf(task)?.attemptId)
          if (!isCurrent()) return
        }
        showToast(t('td.chgRetriedApply'))
      } catch (error) {
        if (!isCurrent()) return
        showToast(refusalText(error) || t('td.chgRetryApplyFailed'))
      }
      await refresh()
    })

  return { retryable, cancel, retryOnDevices }
}
