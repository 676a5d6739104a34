import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { applyChange } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import type { Translate } from '@/core/messages/catalog'
import { cancelDeviceTask, removeScheduleItems, retryTaskDelivery, stopDeviceTask } from '@/playback/api'
import { isSentAgain } from '@/playback/delivery/delivery'
import type { TaskItem } from '@/playback/delivery/taskItem'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import type { UiConfirmSheetProps } from '@/ui/sheets/UiConfirmSheet.vue'
import { canDeleteItems, expectedAssets, groupSize } from './items/taskItems'
import { stopMessage } from './stopMessage'
import { taskName } from './taskTexts'
import type { TaskRecord } from './useTaskDetail'

type TextKey = Parameters<Translate>[0]

/** What can be done with a task as a whole, and what takes something out of it. After each the task is read again. */
export function useTaskActions({ deviceId, scheduleId, detail, device, refresh }: TaskRecord) {
  const { t } = useI18n()
  const begin = latestWins()

  const hasEnded = () => !detail.value || detail.value.group === 'history'

  async function ask(
    question: Omit<UiConfirmSheetProps, 'run' | 'danger'>,
    send: () => Promise<unknown>,
    isDone: () => boolean,
    texts: { done: TextKey; refused: TextKey },
  ): Promise<void> {
    const isCurrent = begin()
    const isConfirmed = await useConfirmSheet({
      ...question,
      danger: true,
      run: () => applyChange({ send, isDone: () => refresh().then(isDone), refused: t(texts.refused) }),
    })
    if (!isConfirmed || !isCurrent()) return
    showToast(t(texts.done))
    await refresh()
  }

  async function removeTaskItem(item: TaskItem): Promise<void> {
    const seen = detail.value
    if (!seen || !canDeleteItems(seen)) return void showToast(t('td.keepOne'))
    const body = { expectAssetIds: expectedAssets(seen), assetIds: item.assetIds }
    const n = groupSize(seen.items ?? [], item)
    const task = taskName(seen)
    await ask(
      {
        title: t('td.deleteConfirmTitle'),
        message: n > 1 ? t('td.deleteGroup', { task, n }) : t('td.deleteOne', { task, n: item.index }),
        confirmText: t('td.deleteConfirm'),
        cancelText: t('td.keepAd'),
      },
      () => removeScheduleItems(scheduleId, body),
      () => detail.value !== null && !expectedAssets(detail.value).some((id) => item.assetIds.includes(id)),
      { done: 'td.deleted', refused: 'td.deleteFailed' },
    )
  }

  async function stopTask(): Promise<void> {
    if (!detail.value) return
    await ask(
      {
        title: t('td.stopTitle'),
        message: stopMessage(detail.value, device.value),
        confirmText: t('td.stopConfirm'),
        cancelText: t('td.keepPlaying'),
      },
      () => stopDeviceTask(deviceId, scheduleId),
      hasEnded,
      { done: 'td.stopped', refused: 'td.actionFailed' },
    )
  }

  async function cancelTask(): Promise<void> {
    if (!detail.value) return
    const task = taskName(detail.value)
    await ask(
      {
        title: t('td.cancelTitle'),
        message: detail.value.task.temporary ? t('td.cancelTemp') : t('td.cancelDesc', { task }),
        confirmText: t('td.cancelConfirm'),
        cancelText: t('td.keepTask'),
      },
      () => cancelDeviceTask(deviceId, scheduleId),
      hasEnded,
      { done: 'td.cancelled', refused: 'td.actionFailed' },
    )
  }

  /** Sends the task once more to a display that did not take it over. True when that is done, else why not. */
  async function retryDelivery(): Promise<true | string> {
    const attemptId = detail.value?.task.delivery?.attemptId
    const isCurrent = begin()
    const outcome = await applyChange({
      send: () => retryTaskDelivery(deviceId, scheduleId, attemptId),
      isDone: () => refresh().then(() => isSentAgain(detail.value?.task.delivery, attemptId)),
      refused: t('td.retryFailed'),
    })
    if (outcome !== true || !isCurrent()) return outcome
    showToast(t('td.retried'))
    await refresh()
    return true
  }

  return { removeTaskItem, stopTask, cancelTask, retryDelivery }
}
