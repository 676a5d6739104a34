import { computed } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { applyChange } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { retryTaskDelivery } from '@/playback/api'
import { deliveryOf, isSentAgain } from '@/playback/delivery/delivery'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { cancelTaskChange, type ChangedTask } from './taskChange'
import type { Busy } from './useBusy'
import type { ChangeRecord } from './useTaskChange'

/** What can be done about a change that is under way. */
export function useChangeActions({ change, refresh }: ChangeRecord, { isBusy, run }: Busy) {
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
    const isCancelled = await useConfirmSheet({
      title: t('td.chgCancelTitle'),
      message: t('td.chgCancelMsg'),
      danger: true,
      confirmText: t('td.chgCancelConfirm'),
      cancelText: t('td.chgCancelKeep'),
      run: () =>
        applyChange({
          send: () => cancelTaskChange(operationId),
          isDone: () => refresh().then(() => change.value?.phase === 'cancelled'),
          refused: t('td.chgCancelFailed'),
        }),
    })
    if (!isCurrent()) return
    if (isCancelled) showToast(t('td.chgCancelled'))
    await refresh()
  }

  function sendAgain({ deviceId, scheduleId, delivery }: ChangedTask): Promise<true | string> {
    const attemptId = delivery?.attemptId
    const isSame = (task: ChangedTask) => task.scheduleId === scheduleId
    return applyChange({
      send: () => retryTaskDelivery(deviceId, scheduleId, attemptId),
      isDone: () => refresh().then(() => isSentAgain(change.value?.tasks.find(isSame)?.delivery, attemptId)),
      refused: t('td.chgRetryApplyFailed'),
    })
  }

  const retryOnDevices = () =>
    run(async () => {
      const isCurrent = begin()
      let outcome: true | string = true
      for (const task of retryable.value) {
        outcome = await sendAgain(task)
        if (!isCurrent()) return
        if (outcome !== true) break
      }
      showToast(outcome === true ? t('td.chgRetriedApply') : outcome)
      await refresh()
    })

  return { retryable, cancel, retryOnDevices }
}
