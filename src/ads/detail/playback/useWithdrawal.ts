import { ref } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import type { Ad } from '@/core/api/adRecord'
import { applyChange } from '@/core/async/applyChange'
import { isNonRetryableError } from '@/core/http/errors'
import { joinedSentences } from '@/core/text/joined'
import { cancelDeviceTask } from '@/playback/api'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { currentTasks } from '../../adPlayback'
import { hasStartedDirectTask, withdrawableTasks } from './adTasks'

/** Takes back what was published from a work and has not begun. `reload` reads the work again. */
export function useWithdrawal(work: () => Ad, reload: () => Promise<unknown>) {
  const { t } = useI18n()
  const isWithdrawing = ref(false)

  const question = (n: number) =>
    joinedSentences(
      t('adDetail.work.withdrawMessage', { n }, n),
      hasStartedDirectTask(work()) && t('adDetail.work.withdrawStarted'),
    )

  async function withdraw(): Promise<void> {
    const tasks = withdrawableTasks(work())
    if (isWithdrawing.value || !tasks.length) return
    isWithdrawing.value = true
    let left = tasks

    /** In their order, so that no two changes to one display meet. */
    async function cancelAll(): Promise<void> {
      const failures: unknown[] = []
      for (const { deviceId, scheduleId } of left) {
        await cancelDeviceTask(deviceId, scheduleId).catch((error: unknown) => failures.push(error))
      }
      // One that may still be on its way decides how often the work is read.
      const failure = failures.find((error) => !isNonRetryableError(error)) ?? failures.at(-1)
      if (failure) throw failure
      left = []
    }

    async function areAllGone(): Promise<boolean> {
      await reload()
      const standing = new Set(currentTasks(work()).map(({ scheduleId }) => scheduleId))
      left = left.filter(({ scheduleId }) => standing.has(scheduleId))
      return !left.length
    }

    const isDone = await useConfirmSheet({
      title: t('adDetail.work.withdrawTitle'),
      message: question(tasks.length),
      confirmText: t('adDetail.work.withdrawConfirm'),
      danger: true,
      run: async () => {
        const outcome = await applyChange({
          send: cancelAll,
          isDone: areAllGone,
          refused: t('adDetail.work.withdrawFailed'),
        })
        return left.length < tasks.length || outcome
      },
    })
    if (isDone) {
      showToast(
        left.length
          ? t('adDetail.work.withdrawPartial', { n: left.length }, left.length)
          : t('adDetail.work.withdrawn'),
      )
      await reload()
    }
    isWithdrawing.value = false
  }

  return { isWithdrawing, withdraw }
}
