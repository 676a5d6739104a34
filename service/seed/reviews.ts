import { DAY, HOUR, MINUTE } from '../core/time'
import type { PublishReview } from '../reviews/records'
import { MEI } from './stores'

const timing = { startTime: '', startNow: true, queue: false, openEnded: true, durationMinutes: 0 }

/** One that waits, one that was turned down and one that went through. */
export function seedReviews(start: number): PublishReview[] {
  const review = (
    id: number,
    name: string,
    submittedAt: number,
    then: PublishReview['events'],
    given: Pick<PublishReview, 'adIds' | 'displayIds' | 'held'>,
  ): PublishReview => ({
    id,
    accountId: MEI,
    name,
    kind: 'task',
    timing,
    ...given,
    events: [{ action: 'submit', at: submittedAt }, ...then],
  })
  return [
    review(
      71,
      'Clay pot rice, evenings',
      start - 20 * MINUTE,
      [{ action: 'route_manual', at: start - 15 * MINUTE }],
      { adIds: [128], displayIds: [21] },
    ),
    review(
      72,
      '學生優惠',
      start - 2 * DAY,
      [{ action: 'reject', at: start - 2 * DAY + HOUR, reason: '優惠條款不清楚，請列明適用日期。' }],
      {
        adIds: [137],
        displayIds: [21, 22],
        held: {
          kind: 'task',
          mode: 'replace',
          start: null,
          lasts: null,
          works: [{ adId: 137, imageSeconds: 10, videoPlays: 1 }],
        },
      },
    ),
    review(73, 'Iced lemon tea', start - 4 * DAY, [{ action: 'approve', at: start - 4 * DAY + 5 * MINUTE }], {
      adIds: [103],
      displayIds: [22],
    }),
  ]
}
