import type { RouteLocationRaw } from 'vue-router'
import { path } from '@/core/http/path'
import { deviceTasksRoute } from '@/devices/deviceTasksRoute'
import type { SubmissionOutcome } from '../changes/outcome'
import type { PendingChange } from '../changes/pendingChange'
import { taskChangeRoute } from '../changes/taskChangeRoute'
import { publishReviewRoute, reviewSubmittedKey } from '@/playback/reviews/heldForReview'
import type { Translate } from '@/core/messages/catalog'

/** Where a submission that reached the service goes on, and what is said on the way; null when nothing was done. */
export function wayOn(
  translate: Translate,
  outcome: SubmissionOutcome,
  { kind, deviceId, scheduleId }: Pick<PendingChange, 'kind' | 'deviceId' | 'scheduleId'>,
): { to: RouteLocationRaw; text: string } | null {
  const saved = translate(kind === 'insert' ? 'nt.adSaved' : 'nt.saved')
  switch (outcome.kind) {
    case 'review':
      return {
        to: publishReviewRoute(outcome.reviewId, deviceId),
        text: translate(reviewSubmittedKey(kind, outcome.state)),
      }
    case 'duplicate':
      return {
        to: publishReviewRoute(outcome.reviewId, deviceId),
        text: outcome.message || translate('pr.duplicate'),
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
