import { deviceName, type Device } from '@/core/api/devices'
import { t } from '@/core/messages/catalog'
import { taskName } from './taskTexts'
import type { KnownTask } from './useTaskDetail'

/** What stopping a task does to the screen, now and later. */
export function stopMessage(locale: string, detail: KnownTask, device: Device | null): string {
  const { task, suspendedBy } = detail
  const after = task.temporary ? 'td.stopTemp' : suspendedBy ? 'td.stopSuspended' : 'td.stopNormal'
  const sentences = [
    t('td.stopScope', { task: taskName(detail), device: deviceName(device) }),
    t(after),
    t(device?.status === 'online' ? 'td.stopReceipt' : 'td.stopOffline'),
  ]
  // Chinese sentences follow each other without a blank.
  return sentences.join(locale.startsWith('zh') ? '' : ' ')
}
