import { expect, it } from 'vitest'
import { t } from '@/core/messages/catalog'
import {
  publishReviewErrorCode,
  publishReviewRoute,
  reviewIdOfError,
  reviewOfResponse,
  reviewSubmittedKey,
} from '@/playback/reviews/heldForReview'
import type { ReviewTiming } from '@/playback/reviews/publishReview'
import {
  durationMinutesText,
  reviewItemRuleText,
  reviewItemsSummary,
  reviewTimingText,
} from '@/playback/reviews/reviewTexts'
import type { ReviewItem } from '@/playback/works/playlist'

const timing = (changes: Partial<ReviewTiming> = {}): ReviewTiming => ({
  startTime: '2026-12-23 08:00:00',
  startNow: false,
  queue: false,
  openEnded: false,
  durationMinutes: 90,
  ...changes,
})

it.each<[string, Partial<ReviewTiming>, string]>([
  ['insert', {}, 'Keeps the existing task’s time · 12/23, 08:00–12/23, 09:30'],
  [
    'insert',
    { startTime: '2026-12-23T08:00', openEnded: true },
    'Keeps the existing task’s time · From 12/23, 08:00',
  ],
  ['insert', { startTime: 'soon' }, 'Keeps the existing task’s playback time'],
  ['task', {}, 'Starts 12/23/2026, 08:00 · Plays for 1 h 30 min'],
  [
    'task',
    { queue: true, durationMinutes: 1440 },
    'Queued after existing tasks once approved · Plays for 1 day',
  ],
  ['batch', { startTime: 'soon', durationMinutes: 0 }, 'Starts as soon as it is approved'],
  ['publish', { startNow: true, openEnded: true }, 'Starts as soon as it is approved · Plays until stopped'],
])('says when a reviewed %s with %o plays', (kind, changes, words) => {
  expect(reviewTimingText(kind, timing(changes))).toBe(words)
})

it('counts minutes as hours and whole days', () => {
  const lengths = [0, 59, 60, 61, 1440, 1500, 2880].map((minutes) => durationMinutesText(minutes))
  expect(lengths).toEqual(['1 min', '59 min', '1 h', '1 h 1 min', '1 day', '25 h', '2 days'])
})

it('sums up what would play', () => {
  const image = (imageSeconds?: number): ReviewItem => ({ type: 'image', url: 'a.png', imageSeconds })
  const video: ReviewItem = { type: 'video', url: 'a.mp4', videoPlays: 0 }
  const lists = [[image(5), image(5), image(0)], [image(5)], [video], [image(), video], []]
  expect(lists.map((items) => reviewItemsSummary(items))).toEqual([
    'Image · 5–10s each',
    'Image · 5s each',
    'Video · plays to the end',
    'Images: 1 · Videos: 1',
    '',
  ])
  expect([image(0), video].map((item) => reviewItemRuleText(item))).toEqual([
    '10 s',
    t('td.playsSwitch', { n: 1 }, 1),
  ])
})

it('finds the review that a change became, or that already holds it', () => {
  expect([{ id: 7 }, { id: 0 }, { id: 1.5 }, null].map((review) => reviewOfResponse({ review })?.id)).toEqual(
    [...[7, undefined, undefined, undefined]],
  )
  const ids = [12, '12', 'twelve', 0, 1.5].map((reviewId) => reviewIdOfError({ data: { reviewId } }))
  expect(ids).toEqual([12, 12, 0, 0, 0])
  expect(publishReviewRoute(7, 3)).toEqual({ path: '/publish-reviews/7', query: { deviceId: '3' } })
})

it('tells a refusal of the review from other failures', () => {
  const data = { errorCode: 'publish_review_duplicate' }
  const errors = [{ code: 409, data }, { data }, { code: 409, data: { errorCode: 'other' } }, null]
  expect(errors.map(publishReviewErrorCode)).toEqual(['publish_review_duplicate', '', '', ''])
})

it.each([
  ['insert', 'approved', 'pr.submittedSettled'],
  ['insert', 'screening', 'pr.submittedInsert'],
  ['publish', '', 'pr.submittedPublish'],
  ['batch', 'manual', 'pr.submittedTask'],
])('answers a submitted %s in state "%s"', (kind, state, key) => {
  expect(reviewSubmittedKey(kind, state)).toBe(key)
})
