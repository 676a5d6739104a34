/*
 * Keeps two check outcomes and a busy flag for a display's troubleshooting sheet. A check reads
 * the device and its schedules side by side, turns each answer or failure into a state with a
 * text, and hands the fresh device to the context store. It runs at once, again when the
 * visibility or the device id changes, and whenever the caller asks. A newer check makes the
 * answers of an older one void.
 */
import { ref, watch } from 'vue'
import type { Device } from '@/core/api/devices'
import { latestWins } from '@/core/async/latestWins'
import { formatRelativeTime } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { listDeviceSchedules } from '@/playback/api'
import type { Schedule } from '@/playback/schedule/schedule'
import { getDevice } from '../api'

export interface TroubleshootCheck {
  key: 'software' | 'schedule' | 'network'
  title: string
  state: 'checking' | 'ok' | 'fail' | 'info'
  text: string
}

type Outcome = Pick<TroubleshootCheck, 'state' | 'text'>

const silent = { silent: true }

/** Reads a display and its tasks afresh whenever its sheet opens, and on request. */
export function useTroubleshoot(device: () => Device | undefined, isShown: () => boolean) {
  const context = useContextStore()
  const begin = latestWins()
  const isChecking = ref(false)
  const software = ref(checking())
  const schedule = ref(checking())

  async function check(): Promise<void> {
    const id = device()?.id
    // Taken before the early return, so that closing the sheet also voids a read under way. That
    // read then leaves without touching `isChecking`, which by now belongs to the newer call.
    const isCurrent = begin()
    isChecking.value = id !== undefined && isShown()
    if (id === undefined || !isShown()) return
    software.value = schedule.value = checking()

    // With `allSettled` one failure does not hide the other result: if only the schedules cannot
    // be read, the software outcome still shows.
    const [read, tasks] = await Promise.allSettled([getDevice(id, silent), listDeviceSchedules(id, silent)])
    if (!isCurrent()) return
    if (read.status === 'fulfilled' && read.value.data.id === id) context.upsertDevice(read.value.data)
    software.value = read.status === 'fulfilled' ? softwareOutcome(read.value.data) : readFailed()
    schedule.value = tasks.status === 'fulfilled' ? scheduleOutcome(tasks.value.data) : readFailed()
    isChecking.value = false
  }
  // Watches the id and not the device itself, so storing a fresh record under the same id does not
  // start another check.
  watch([isShown, () => device()?.id], check, { immediate: true })

  return { software, schedule, isChecking, check }
}

function softwareOutcome({ status, lastHeartbeat }: Device): Outcome {
  const time = formatRelativeTime(lastHeartbeat) || t('dev.unknown')
  return status === 'online'
    ? { state: 'ok', text: t('dev.tsSoftwareOk', { time }) }
    : { state: 'fail', text: t('dev.tsSoftwareFail', { time }) }
}

function scheduleOutcome({ length: n }: readonly Schedule[]): Outcome {
  return n
    ? { state: 'ok', text: t('dev.tsScheduleOk', { n }, n) }
    : { state: 'fail', text: t('dev.tsScheduleNone') }
}

const checking = (): Outcome => ({ state: 'checking', text: t('dev.tsChecking') })
const readFailed = (): Outcome => ({ state: 'fail', text: t('dev.tsReadFailed') })
