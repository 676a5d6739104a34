import type { PublishedChange } from '@/core/api/publishing'
import { answer, done, messageIn, refuse, type Call } from '../core/answers'
import { mine } from '../core/owner'
import { MINUTE, SECOND } from '../core/time'
import { nextId, now, type World } from '../core/world'
import type { PublishReview } from '../reviews/records'
import { knownChange } from './changes'
import type { PlaybackChange } from './records'

// Words in a task's name provoke what a merchant cannot wait for: "review", "reject", "lost" and "timeout".

export const isHeldForReview = ({ features }: World, name: string): boolean =>
  features.reviewPublishing || /review|reject/i.test(name)

const published = (c: Call, { operationId, taskIds: [id = 0] }: PlaybackChange): Response =>
  done(c, { operationId, schedule: { id } } satisfies PublishedChange)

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

export function holdForReview(c: Call, held: Omit<PublishReview, 'id' | 'accountId' | 'events'>): Response {
  const world = c.get('world')
  const time = now(world)
  const isTurnedDown = /reject/i.test(held.name)
  const review: PublishReview = {
    ...held,
    id: nextId(world),
    accountId: c.get('account').id,
    events: [
      { action: 'submit', at: time },
      isTurnedDown
        ? { action: 'reject', at: time + 10 * SECOND, reason: messageIn(c, 'contentRejected') }
        : { action: 'route_manual', at: time + MINUTE },
    ],
  }
  world.state.publishReviews.push(review)
  return done(c, { review: { id: review.id, state: 'screening' } } satisfies PublishedChange)
}

type Done = Pick<PlaybackChange, 'requestId' | 'kind' | 'mode' | 'name' | 'taskIds' | 'affected'>

/** Keeps the record of what was just done, and answers with it. */
export function recordChange(c: Call, what: Done): Response {
  const world = c.get('world')
  const change: PlaybackChange = {
    ...what,
    operationId: `op-${nextId(world)}`,
    accountId: c.get('account').id,
    createdAt: now(world),
    cancelledAt: null,
    restoreOf: '',
    restoredBy: '',
  }
  world.state.playbackChanges.push(change)
  return /timeout/i.test(change.name) ? noAnswer(c) : published(c, change)
}
