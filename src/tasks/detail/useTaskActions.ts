import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { latestWins } from '@/core/async/latestWins'
import type { Translate } from '@/core/messages/catalog'
import { cancelDeviceTask, removeScheduleItems, stopDeviceTask } from '@/playback/api'
import type { TaskItem } from '@/playback/delivery/taskItem'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import type { UiConfirmSheetProps } from '@/ui/sheets/UiConfirmSheet.vue'
import { actionFailure } from './actionFailure'
import { canDeleteItems, expectedAssets, groupSize } from './items/taskItems'
import { stopMessage } from './stopMessage'
import { taskName } from './taskTexts'
import type { TaskRecord } from './useTaskDetail'

type TextKey = Parameters<Translate>[0]

/** What ends a task or takes something out of it. Each is asked about first, and the task is read again after it. */
export function useTaskActions({ deviceId, scheduleId, detail, device, refresh }: TaskRecord) {
  const { t } = useI18n()
  const begin = latestWins()

  async function ask(
    question: Omit<UiConfirmSheetProps, 'run' | 'danger'>,
    send: () => Promise<unknown>,
    texts: { done: TextKey; refused: TextKey },
  ): Promise<void> {
    const isCurrent = begin()
    const isDone = await useConfirmSheet({
      ...question,
      danger: true,
      run: async () => {
        try {
          await send()
          return true
        } catch (error) {
          const { text, isCertain } = actionFailure(error, texts.refused)
          if (!isCertain) await refresh()
          return text
        }
      },
    })
    if (!isDone || !isCurrent()) return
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
      { done: 'td.cancelled', refused: 'td.actionFailed' },
    )
  }

  return { removeTaskItem, stopTask, cancelTask }
}
