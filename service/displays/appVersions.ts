/*
 * Works out the state of a display's app and its updates from stored records and the world's
 * clock. stepOf turns one update into either an open request or a result, appVersionOf derives the
 * running version from the successful ones, and updateStateOf puts both together for the app.
 * Nothing is written here, so asking twice at the same moment gives the same answer.
 */
import type {
  DeviceUpdateState,
  DisplayRelease,
  UpdateRequest,
  UpdateResult,
} from '@/device-care/updates/deviceUpdate'
import { isoTime, SECOND } from '../core/time'
import { now, type World } from '../core/world'
import { afterOnline } from './onlineTime'
import type { AppUpdate, Display } from './records'

export const NEWEST: DisplayRelease = {
  releaseId: 'display-3.9.0',
  versionName: '3.9.0',
  changelog: {
    'zh-HK': '影片之間不再停頓。斷電後的顯示屏會自動重新連接 Wi-Fi。',
    'zh-CN': '视频之间不再停顿。断电后的显示屏会自动重新连接 Wi-Fi。',
    'en-US':
      'Films start without a pause between them. A display that was without power finds its Wi-Fi again by itself.',
    ar: 'تبدأ المقاطع دون توقف بينها. وتعود الشاشة إلى شبكة Wi-Fi تلقائيًا بعد انقطاع الكهرباء.',
  },
}

/** Apps before the third cannot be looked after from the phone. */
export const isTooOld = ({ versionName }: Display) => parseInt(versionName) < 3

/** How long each phase takes a display that is online. The last one only those tell that report finely. */
const PHASES = [
  { phase: 'queued', length: 4 * SECOND },
  { phase: 'downloading', length: 20 * SECOND },
  { phase: 'verifying', length: 5 * SECOND },
  { phase: 'installing', length: 8 * SECOND },
  { phase: 'restarting', length: 6 * SECOND },
] as const
/**
 * The steps in which progress is told; counting those already reached gives the percentage.
 */
const PERCENTS = Array.from({ length: 100 }, (_, index) => index + 1)

/** In which phase an update ends that does not go well. */
const ENDS_IN: Record<string, (typeof PHASES)[number]['phase']> = {
  verify_failed: 'verifying',
  install_failed: 'installing',
  restart_unconfirmed: 'restarting',
}

/**
 * Either still open or ended; which key is present tells the two apart, and the functions below
 * test for it with 'in'.
 */
type Step = { request: UpdateRequest } | { result: UpdateResult }

/** How far an update has come by now. */
function stepOf(world: World, display: Display, update: AppUpdate): Step {
  const time = now(world)
  const { id, requestedAt, scheduledAt, outcome } = update
  // A planned update counts its phases from the planned time, not from the moment it was
  // requested.
  const begin = scheduledAt ?? requestedAt
  const request = {
    id,
    targetVersionName: NEWEST.versionName,
    progress: 0,
    updatedAt: isoTime(requestedAt),
    ...(scheduledAt === undefined ? {} : { scheduledAt: isoTime(scheduledAt), due: time >= scheduledAt }),
  }
  // Durations are measured in time online, so a display that loses its connection keeps its
  // progress and goes on from there later.
  const after = (duration: number) => afterOnline(display, begin, duration)
  if (scheduledAt !== undefined && after(0) > time) return { request: { ...request, phase: 'scheduled' } }

  // Without the restarting phase such a display is done after 37 seconds online, not 43.
  const phases = display.care === 'coarse' ? PHASES.slice(0, -1) : PHASES
  let passed = 0
  for (const { phase, length } of phases) {
    const end = passed + length
    if (after(end) > time) {
      const begun = passed
      // 14 seconds after the beginning, queuing has taken 4 and the download 10 of its 20, so
      // percents 1 to 50 are reached and progress is 50.
      const progress = PERCENTS.filter((percent) => after(begun + (length * percent) / 100) <= time).length
      // Goes out without lastReceiptAt; its absence is what lets a queued update still be
      // withdrawn.
      if (phase === 'queued') return { request: { ...request, phase } }
      // The moment the last full percent was reached, not the moment of asking, so it stands still
      // while the display is offline.
      const heardAt = isoTime(after(begun + (length * progress) / 100))
      return { request: { ...request, phase, progress, lastReceiptAt: heardAt, updatedAt: heardAt } }
    }
    passed = end
    // Comes after passed has moved on, so the failing phase runs its full length: 'verify_failed'
    // ends at 29 seconds. An outcome that ENDS_IN does not list, such as 'cancelled_on_device',
    // ends with the download at 24.
    if (outcome && phase === (ENDS_IN[outcome] ?? 'downloading')) break
  }
  const finishedAt = isoTime(after(passed))
  const times = { finishedAt, lastReceiptAt: finishedAt, updatedAt: finishedAt }
  if (!outcome) return { result: { phase: 'succeeded', ...times } }
  const phase = outcome === 'cancelled_on_device' ? 'cancelled' : 'failed'
  return { result: { phase, errorCode: outcome, ...times } }
}

const hasSucceeded = (step: Step) => 'result' in step && step.result.phase === 'succeeded'

/** The app that a display runs. */
export function appVersionOf(world: World, display: Display): string {
  // One success is enough; an update that fails later does not bring the old version back.
  const isUpdated = display.updates?.some((update) => hasSucceeded(stepOf(world, display, update)))
  return isUpdated ? NEWEST.versionName : display.versionName
}

/**
 * The null for 'coarse' makes updateStateOf fall through to comparing versions, as it does for a
 * display without a care value.
 */
const AVAILABILITY = {
  coarse: null,
  unregistered: 'unregistered',
  'no release': 'no_release',
  management_locked: 'unavailable',
  registry_inactive: 'unavailable',
  device_unavailable: 'unavailable',
} as const

export function updateStateOf(world: World, display: Display): DeviceUpdateState {
  const { care, updates = [], offlineSince } = display
  const steps = updates.map((update) => stepOf(world, display, update))
  // New requests are refused while one is open, so the first found is the one that counts, whereas
  // of the ended ones the last is told.
  const open = steps.find((step) => 'request' in step)
  const ended = steps.filter((step) => 'result' in step).at(-1)
  const versionName = appVersionOf(world, display)
  const isOld = isTooOld(display)
  const isNewest = versionName === NEWEST.versionName
  // For availability, an app that is too old outweighs everything, then the care value speaks, and
  // only then does the version decide between 'already_current' and 'available'.
  return {
    deviceId: display.id,
    online: offlineSince === null,
    supported: !isOld,
    availability: isOld
      ? 'unsupported'
      : ((care && AVAILABILITY[care]) ?? (isNewest ? 'already_current' : 'available')),
    current: care === 'unregistered' ? null : { versionName },
    latest: care === 'no release' || care === 'unregistered' ? null : NEWEST,
    request: open?.request ?? null,
    lastResult: ended?.result ?? null,
    stageVersion: care === 'coarse' ? 1 : 2,
  }
}
