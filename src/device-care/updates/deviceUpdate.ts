import { isRecord } from '@/core/records'
import type { Tone } from '@/ui/tone'

/** The newest app for a display. */
export interface DisplayRelease {
  releaseId: string
  versionName: string
  /** By locale; one may be missing. */
  changelog?: Partial<Record<string, string>>
}

const TRANSFER_PHASES = ['downloading', 'verifying', 'installing'] as const
type UpdateRequestPhase = 'scheduled' | 'queued' | (typeof TRANSFER_PHASES)[number] | 'restarting'

export interface UpdateRequest {
  id: string
  phase: UpdateRequestPhase
  /** Percent of the phase, as the display reported it last. */
  progress: number
  scheduledAt?: string
  /** Its time has come, and the display has not taken it yet. */
  due?: boolean
  targetVersionName: string
  /** Once there is one, the display has taken the request. */
  lastReceiptAt?: string
  updatedAt?: string
}

export interface UpdateResult {
  phase: 'succeeded' | 'failed' | 'cancelled'
  errorCode?: string
  finishedAt?: string
  lastReceiptAt?: string
  updatedAt?: string
}

/** What the service knows of the app on a display, and of its newest update. A newer service may have other words. */
export interface DeviceUpdateState {
  deviceId: number
  online: boolean
  /** Its app can be updated from here. */
  supported: boolean
  availability:
    'available' | 'already_current' | 'no_release' | 'unsupported' | 'unregistered' | 'unavailable'
  current: { versionName: string } | null
  latest: DisplayRelease | null
  /** What is planned or runs. */
  request: UpdateRequest | null
  /** How the last one ended. */
  lastResult: UpdateResult | null
  /** A display of stage 2 also reports its restart. */
  stageVersion?: number
}

export function readUpdateState(value: unknown): DeviceUpdateState | null {
  if (!isRecord(value)) return null
  const part = <T>(name: string) => (isRecord(value[name]) ? (value[name] as T) : null)
  return {
    ...(value as unknown as DeviceUpdateState),
    current: part('current'),
    latest: part('latest'),
    request: part('request'),
    lastResult: part('lastResult'),
  }
}

interface StatusRules {
  tone: Tone
  /** Where the status alone decides. */
  filter?: UpdateFilter
}

const STATUSES = {
  available: { tone: 'brand' },
  scheduled: { tone: 'brand', filter: 'scheduled' },
  queued: { tone: 'brand' },
  waitingOnline: { tone: 'warning' },
  downloading: { tone: 'brand' },
  verifying: { tone: 'brand' },
  installing: { tone: 'brand' },
  restarting: { tone: 'brand' },
  interrupted: { tone: 'warning', filter: 'issue' },
  latest: { tone: 'success', filter: 'latest' },
  noRelease: { tone: 'neutral', filter: 'latest' },
  failed: { tone: 'danger', filter: 'issue' },
  unconfirmed: { tone: 'warning', filter: 'issue' },
  cancelled: { tone: 'neutral' },
  unsupported: { tone: 'warning', filter: 'issue' },
  unregistered: { tone: 'warning', filter: 'issue' },
  unavailable: { tone: 'danger', filter: 'issue' },
} as const satisfies Record<string, StatusRules>
export type UpdateDisplayStatus = keyof typeof STATUSES

export const UPDATE_FILTERS = ['all', 'available', 'active', 'latest', 'scheduled', 'issue'] as const
export type UpdateFilter = (typeof UPDATE_FILTERS)[number]

const isOneOf = <T>(list: readonly T[], value: unknown): value is T => list.includes(value as T)

export function updateDisplayStatus(state: DeviceUpdateState): UpdateDisplayStatus {
  const { request, availability, online, supported, lastResult } = state
  switch (request?.phase) {
    case 'scheduled':
    case 'restarting':
      return request.phase
    case 'queued':
      return online ? 'queued' : 'waitingOnline'
    case 'downloading':
    case 'verifying':
    case 'installing':
      return online ? request.phase : 'interrupted'
  }
  if (availability === 'unregistered' || availability === 'unavailable') return availability
  if (!supported || availability === 'unsupported') return 'unsupported'
  if (availability === 'already_current') return 'latest'
  if (availability === 'no_release') return 'noRelease'
  if (availability === 'available' && hasFailedResult(state)) {
    return lastResult?.errorCode === 'restart_unconfirmed' ? 'unconfirmed' : 'failed'
  }
  return availability === 'available' && isCancelledOnDevice(state) ? 'cancelled' : 'available'
}

type Requested = Pick<DeviceUpdateState, 'request'>
type Ended = Pick<DeviceUpdateState, 'request' | 'lastResult'>

export const effectiveStageVersion = ({ stageVersion }: Pick<DeviceUpdateState, 'stageVersion'>) =>
  stageVersion === 2 ? 2 : 1

export function updateSteps(state: DeviceUpdateState) {
  const steps = ['queued', ...TRANSFER_PHASES] as const
  return effectiveStageVersion(state) === 2 ? ([...steps, 'restarting'] as const) : steps
}

/** It reports how far it has come. */
export const isInTransferPhase = ({ request }: Requested) => isOneOf(TRANSFER_PHASES, request?.phase)

export const isUpdateActive = ({ request }: Requested) =>
  isOneOf(['queued', ...TRANSFER_PHASES, 'restarting'], request?.phase)

export const hasFailedResult = ({ request, lastResult }: Ended) => !request && lastResult?.phase === 'failed'

export const isCancelledOnDevice = ({ request, lastResult }: Ended) =>
  !request && lastResult?.phase === 'cancelled' && lastResult.errorCode === 'cancelled_on_device'

export const canUpdateDevice = ({ supported, availability, request, latest }: DeviceUpdateState) =>
  supported && availability === 'available' && !request && latest !== null

/** Until the display has taken it. */
export const isUpdateWithdrawable = ({ request }: Requested) =>
  isOneOf(['scheduled', 'queued'], request?.phase) && !request?.lastReceiptAt

export const isJustUpdated = (state: DeviceUpdateState) =>
  updateDisplayStatus(state) === 'latest' && state.lastResult?.phase === 'succeeded'

export const updateStatusTone = (status: UpdateDisplayStatus): Tone => STATUSES[status].tone

/** A display may belong to several. */
export function matchesUpdateFilter(state: DeviceUpdateState, filter: UpdateFilter): boolean {
  if (filter === 'all') return true
  if (filter === 'available') return canUpdateDevice(state)
  if (filter === 'active') return isUpdateActive(state)
  const rules: StatusRules = STATUSES[updateDisplayStatus(state)]
  return rules.filter === filter
}

/** How finely displays report decides what can be stopped on them. */
export function stageMix(states: readonly DeviceUpdateState[]): 'v1' | 'v2' | 'mixed' {
  const fine = states.filter((state) => effectiveStageVersion(state) === 2).length
  if (!fine) return 'v1'
  return fine === states.length ? 'v2' : 'mixed'
}
