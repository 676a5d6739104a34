import type { Ad } from '@/core/api/adRecord'
import { formatDateTime } from '@/core/format/time'
import { path } from '@/core/http/path'
import { t } from '@/core/messages/catalog'
import { deviceTasksRoute } from '@/devices/deviceTasksRoute'
import { isOpenEndTime } from '@/playback/schedule/schedule'
import type { Tone } from '@/ui/tone'
import type { AdScheduleEntry } from '../../adPlayback'
import { liveSchedules } from './adSummary'

const STATES = new Map<string, readonly [text: string, tone: Tone]>([
  ['active', ['adDetail.schedActive', 'success']],
  ['pending', ['adDetail.schedPending', 'brand']],
  ['expired', ['adDetail.schedExpired', 'neutral']],
  ['cancelled', ['adDetail.schedCancelled', 'neutral']],
  ['completed', ['adDetail.schedCompleted', 'neutral']],
])

/** What a merchant reads about a task of a work that the service does not sum up. */
export function scheduleTexts(schedule: AdScheduleEntry) {
  const { device, deviceId, status, startTime, endTime } = schedule
  const isOnline = device?.status === 'online'
  const [state, tone = 'neutral' as const] = STATES.get(status) ?? []
  const connection = {
    label: t(isOnline ? 'adDetail.deviceOnline' : 'adDetail.deviceOffline'),
    tone: isOnline ? ('success' as const) : ('neutral' as const),
  }
  const end = isOpenEndTime(endTime) ? t('adDetail.openEnded') : formatDateTime(endTime) || '-'
  return {
    display: device?.name || t('adDetail.deviceFallback', { id: deviceId }),
    isOnline,
    // A state that only a newer service knows stands as it came.
    badges: [...(device ? [connection] : []), { label: state ? t(state) : status, tone }],
    time: `${formatDateTime(startTime) || '-'} ~ ${end}`,
  }
}

/** Where the tasks that play a work can be stopped: on its one display, else in its store. Null when none plays it. */
export function tasksRoute(work: Ad) {
  const [first, ...others] = new Set(liveSchedules(work).map(({ deviceId }) => deviceId))
  if (!first) return null
  return others.length && work.storeId ? path`/stores/${work.storeId}/manage` : deviceTasksRoute(first)
}
