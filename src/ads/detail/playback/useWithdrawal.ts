import { ref } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import type { Ad } from '@/core/api/adRecord'
import { errorCode, serviceErrorText } from '@/core/http/errors'
import { joinedSentences } from '@/core/text/joined'
import { cancelDeviceTask } from '@/playback/api'
import { useConfirmSheet } from '@/ui/sheets/confirm'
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
    let failures = 0

    async function run(): Promise<true | string> {
      failures = 0
      let refusal = ''
      // In their order, so that no two changes to one display meet.
      for (const { deviceId, scheduleId } of tasks) {
        try {
          await cancelDeviceTask(deviceId, scheduleId)
        } catch (error) {
          failures++
          const code = errorCode(error)
          refusal = (code !== null && code < 500 && serviceErrorText(error)) || refusal
        }
      }
      return failures < tasks.length || refusal || t('adDetail.work.withdrawFailed')
    }

    const isDone = await useConfirmSheet({
      title: t('adDetail.work.withdrawTitle'),
      message: question(tasks.length),
      confirmText: t('adDetail.work.withdrawConfirm'),
      danger: true,
      run,
    })
    if (isDone) {
      showToast(
        failures
          ? t('adDetail.work.withdrawPartial', { n: failures }, failures)
          : t('adDetail.work.withdrawn'),
      )
    }
    // Also after a failure: what was lost may have been the answer alone.
    if (isDone || failures) await reload()
    isWithdrawing.value = false
  }

  return { isWithdrawing, withdraw }
}
