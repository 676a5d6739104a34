import type { RouteLocationRaw } from 'vue-router'
import { path } from '@/core/http/path'
import { t } from '@/core/messages/catalog'
import { deviceTasksRoute } from '@/devices/deviceTasksRoute'
import { publishReviewRoute, reviewSubmittedKey } from '@/playback/reviews/heldForReview'
import type { SubmissionOutcome } from '../changes/outcome'
import type { PendingChange } from '../changes/pendingChange'
import { taskChangeRoute } from '../changes/taskChangeRoute'

/** Where a submission that reached the service goes on, and what is said on the way; null when nothing was done. */
export function wayOn(
  outcome: SubmissionOutcome,
  { kind, deviceId, scheduleId }: Pick<PendingChange, 'kind' | 'deviceId' | 'scheduleId'>,
): { to: RouteLocationRaw; text: string } | null {
  const saved = t(kind === 'insert' ? 'nt.adSaved' : 'nt.saved')
  switch (outcome.kind) {
    case 'review':
      return {
        to: publishReviewRoute(outcome.reviewId, deviceId),
        text: t(reviewSubmittedKey(kind, outcome.state)),
      }
    case 'duplicate':
      return {
        to: publishReviewRoute(outcome.reviewId, deviceId),
        text: outcome.message || t('pr.duplicate'),
      }
    case 'changed':
      return { to: taskChangeRoute(deviceId, outcome.operationId), text: saved }
    case 'made': {
      const task = outcome.scheduleId || scheduleId
      return { to: task ? path`/devices/${deviceId}/tasks/${task}` : deviceTasksRoute(deviceId), text: saved }
    }
    default:
      return null
  }
}
