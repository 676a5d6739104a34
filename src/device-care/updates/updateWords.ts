import { formatPaddedMoment } from '@/core/format/time'
import { t, te } from '@/core/messages/catalog'
import {
  isInTransferPhase,
  isJustUpdated,
  updateDisplayStatus,
  type DeviceUpdateState,
  type UpdateDisplayStatus,
} from './deviceUpdate'

/** The text of a key that the service had a part in, else one that always fits. */
const known = (key: string, otherwise: string) => (te(key) ? key : otherwise)

export const updateErrorText = (code: string) => t(known(`upd.err.${code}`, 'upd.err.unknown'))
export const updateReasonKey = (code = '') => known(`upd.reason.${code}`, 'upd.reason.generic')
/** As a page's headline; `upd.status` has the shorter ones. */
export const updateStatusKey = (status: UpdateDisplayStatus) =>
  known(`upd.banner.${status}`, `upd.status.${status}`)

export const currentVersion = ({ current }: DeviceUpdateState) => current?.versionName || '—'
const phaseOf = ({ request }: DeviceUpdateState) => t(`upd.status.${request?.phase}`)

export function updateTitle(state: DeviceUpdateState): string {
  const status = updateDisplayStatus(state)
  return status === 'available' && state.latest
    ? t('upd.bannerNew', { version: state.latest.versionName })
    : t(updateStatusKey(status))
}

/** What the status means for the merchant, and what to do. */
export function updateMessage(state: DeviceUpdateState): string {
  const { online, request, lastResult } = state
  const status = updateDisplayStatus(state)
  switch (status) {
    case 'available':
      return t(online ? 'upd.msg.available' : 'upd.msg.availableOffline')
    case 'scheduled':
      return t(request?.due ? 'upd.msg.scheduledDue' : 'upd.msg.scheduled')
    case 'interrupted':
      return t('upd.msg.interrupted', { phase: phaseOf(state) })
    case 'latest':
      if (isJustUpdated(state)) return t(online ? 'upd.msg.updated' : 'upd.msg.updatedOffline')
      return t(online ? 'upd.msg.latest' : 'upd.msg.latestOffline')
    case 'failed':
      return t('upd.msg.failed', { reason: t(updateReasonKey(lastResult?.errorCode)) })
    default:
      return t(`upd.msg.${status}`)
  }
}

/** Empty for an update that tells no progress. */
export function progressLine(state: DeviceUpdateState): string {
  if (!isInTransferPhase(state)) return ''
  const values = { phase: phaseOf(state), n: state.request?.progress ?? 0 }
  return t(state.online ? 'upd.line.progress' : 'upd.line.lastProgress', values)
}

/** The status in one line of a list. */
export function updateRowLine(state: DeviceUpdateState): string {
  const { online, latest, request, lastResult } = state
  const current = currentVersion(state)
  const status = updateDisplayStatus(state)
  switch (status) {
    case 'available':
    case 'cancelled':
      return t('upd.line.available', { current, latest: latest?.versionName || '—' })
    case 'downloading':
    case 'verifying':
    case 'installing':
    case 'restarting':
    case 'interrupted':
      return t('upd.line.available', { current, latest: request?.targetVersionName || '—' })
    case 'scheduled': {
      const time = formatPaddedMoment(request?.scheduledAt)
      return t(online ? 'upd.line.scheduled' : 'upd.line.scheduledOffline', { time })
    }
    case 'failed':
      return t('upd.line.failed', { reason: t(updateReasonKey(lastResult?.errorCode)) })
    default:
      return t(`upd.line.${status}`, { current })
  }
}
