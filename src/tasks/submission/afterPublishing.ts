import type { RouteLocationRaw } from 'vue-router'
import { path } from '@/core/http/path'
import { t } from '@/core/messages/catalog'
import { deviceTasksRoute } from '@/devices/deviceTasksRoute'
import { publishReviewRoute, reviewSubmittedKey } from '@/playback/reviews/heldForReview'
import { taskChangeRoute } from '../changes/taskChangeRoute'
import type { PendingChange } from './pendingChange'
import type { Publication } from './publishOnce'

/** Where the merchant sees what a change has become, and what is said on the way. */
export function afterPublishing(
  publication: Publication,
  { kind, deviceId, scheduleId }: Pick<PendingChange, 'kind' | 'deviceId' | 'scheduleId'>,
): { to: RouteLocationRaw; text: string } {
  const saved = t(kind === 'insert' ? 'nt.adSaved' : 'nt.saved')
  switch (publication.kind) {
    case 'review': {
      const text = t(reviewSubmittedKey(kind, publication.state))
      return { to: publishReviewRoute(publication.reviewId, deviceId), text }
    }
    case 'duplicate':
      return { to: publishReviewRoute(publication.reviewId, deviceId), text: publication.message }
    case 'changed':
      return { to: taskChangeRoute(deviceId, publication.operationId), text: saved }
    case 'made': {
      const task = publication.scheduleId || scheduleId
      return { to: task ? path`/devices/${deviceId}/tasks/${task}` : deviceTasksRoute(deviceId), text: saved }
    }
  }
}
