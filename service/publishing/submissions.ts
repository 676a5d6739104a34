import type { PublishedChange } from '@/tasks/publishing'
import { answer, done, messageIn, refuse, type Call } from '../core/answers'
import { mine } from '../core/owner'
import { SECOND } from '../core/time'
import { nextId, now, type World } from '../core/world'
import type { PublishReview } from '../reviews/records'
import { APPROVED_AFTER, needsReview } from '../reviews/reviews'
import { batchOfChange, batchOfReview } from './batchRecord'
import { knownChange } from './changes'
import type { ChosenWork } from './content'
import type { BatchWish, InsertionWish, PlaybackChange, TaskWish } from './records'

// Words in a task's name provoke what a merchant cannot wait for: "review", "reject", "lost" and "timeout".

/** An app that does not know of reviews cannot make a change that needs one. */
export function isHeldForReview(world: World, name: string, sent: { reviewAware?: boolean }): boolean {
  const isHeld = needsReview(world, name)
  if (isHeld && !sent.reviewAware) refuse(409, 'appTooOld', { errorCode: 'publish_review_upgrade' })
  return isHeld
}

function published(c: Call, change: PlaybackChange): Response {
  const { operationId, kind, taskIds } = change
  if (kind === 'batch') return done(c, batchOfChange(c.get('world'), change))
  return done(c, { operationId, schedule: { id: taskIds[0] ?? 0 } } satisfies PublishedChange)
}

/** A submission that comes again is not done again. */
export function answerAgain(c: Call, requestId: string, name: string): Response | null {
  const { publishReviews, lostSubmissions } = c.get('world').state
  const change = knownChange(c, requestId)
  if (change) return published(c, change)
  const review = mine(c, publishReviews).find((one) => one.requestId === requestId)
  if (review) refuse(409, 'alreadyInReview', { errorCode: 'publish_review_duplicate', reviewId: review.id })
  if (/lost/i.test(name) && !lostSubmissions.includes(requestId)) {
    lostSubmissions.push(requestId)
    return noAnswer(c)
  }
  return null
}

/** What the phone hears when the connection breaks on the way. */
const noAnswer = (c: Call) => answer(c, 504, messageIn(c, 'serviceFailed'), null, 504)

export function holdForReview(
  c: Call,
  submission: Pick<PublishReview, 'requestId' | 'name' | 'timing' | 'displayIds'>,
  wish: TaskWish | BatchWish | InsertionWish,
  works: readonly ChosenWork[],
): Response {
  const world = c.get('world')
  const time = now(world)
  const then: PublishReview['events'] = /reject/i.test(submission.name)
    ? [{ action: 'reject', at: time + 10 * SECOND, reason: messageIn(c, 'contentRejected') }]
    : [
        { action: 'route_manual', at: time + 15 * SECOND },
        { action: 'approve', at: time + APPROVED_AFTER },
      ]
  const review: PublishReview = {
    ...submission,
    id: nextId(world),
    accountId: c.get('account').id,
    kind: wish.kind,
    adIds: works.map(({ ad }) => ad.id),
    events: [{ action: 'submit', at: time }, ...then],
    held: {
      ...wish,
      works: works.map(({ ad, imageSeconds, videoPlays }) => ({ adId: ad.id, imageSeconds, videoPlays })),
    },
  }
  world.state.publishReviews.push(review)
  if (/timeout/i.test(submission.name)) return noAnswer(c)
  if (wish.kind === 'batch') return done(c, batchOfReview(world, review))
  return done(c, { review: { id: review.id, state: 'screening' } } satisfies PublishedChange)
}

/** What a change did, and to which tasks. */
export type Done = Pick<PlaybackChange, 'kind' | 'mode' | 'taskIds' | 'affected'>
type Submission = Pick<PlaybackChange, 'requestId' | 'accountId' | 'name'>

/** Keeps the record of what was just done. */
export function keepChange(world: World, submission: Submission, what: Done): PlaybackChange {
  const change: PlaybackChange = {
    ...submission,
    ...what,
    operationId: `op-${nextId(world)}`,
    createdAt: now(world),
    cancelledAt: null,
    restoreOf: '',
    restoredBy: '',
  }
  world.state.playbackChanges.push(change)
  return change
}

/** Keeps the record of what was just done, and answers with it. */
export function recordChange(c: Call, submission: Omit<Submission, 'accountId'>, what: Done): Response {
  const change = keepChange(c.get('world'), { ...submission, accountId: c.get('account').id }, what)
  return /timeout/i.test(change.name) ? noAnswer(c) : published(c, change)
}
