import { deviceName, type Device } from '@/core/api/devices'
import { t } from '@/core/messages/catalog'
import { joinedSentences } from '@/core/text/joined'
import { taskName } from './taskTexts'
import type { KnownTask } from './useTaskDetail'

/** What stopping a task does to the screen, now and later. */
export function stopMessage(detail: KnownTask, device: Device | null): string {
  const { task, suspendedBy } = detail
  const after = task.temporary ? 'td.stopTemp' : suspendedBy ? 'td.stopSuspended' : 'td.stopNormal'
  return joinedSentences(
    t('td.stopScope', { task: taskName(detail), device: deviceName(device) }),
    t(after),
    t(device?.status === 'online' ? 'td.stopReceipt' : 'td.stopOffline'),
  )
}
