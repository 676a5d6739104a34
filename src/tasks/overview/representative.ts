import type { RouteLocationRaw } from 'vue-router'
import { formatPaddedMoment } from '@/core/format/time'
import { path } from '@/core/http/path'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { historyEndBadge } from '@/playback/delivery/deliveryTexts'
import { publishReviewRoute } from '@/playback/reviews/heldForReview'
import { reviewStateLabel } from '@/playback/reviews/reviewTexts'
import type { OverviewRepresentative } from '@/playback/schedule/scheduleOverview'
import { impactSpanText } from '@/playback/schedule/spanTexts'

const GROUPS = new Map([
  ['current', 'sched.repCurrent'],
  ['upcoming', 'sched.repUpcoming'],
  ['reviewing', 'sched.repReviewing'],
  ['history', 'sched.repHistory'],
])

export const groupLabel = ({ group }: OverviewRepresentative) => t(GROUPS.get(group) ?? 'sched.repUpcoming')

/** When it plays, or how it ended. */
export function representativeLine(task: OverviewRepresentative): string {
  const { group, kind, startTime = '', endTime, queue, reviewState = '', endedAt } = task
  const isReview = kind === 'review'
  if (group === 'history') {
    const reason = isReview ? reviewStateLabel(reviewState) : historyEndBadge(task).label
    return joined(reason, formatPaddedMoment(endedAt))
  }
  if (isReview && !startTime) return t(queue ? 'sched.reviewQueue' : 'sched.reviewStartNow')
  return impactSpanText(startTime, endTime)
}

export function representativeRoute(
  deviceId: number,
  { kind, reviewId, scheduleId }: OverviewRepresentative,
): RouteLocationRaw | null {
  if (kind === 'review' && reviewId) return publishReviewRoute(reviewId, deviceId)
  return scheduleId ? path`/devices/${deviceId}/tasks/${scheduleId}` : null
}
