/*
 * Shows merchants the reviews that hold their changes and lets them appeal against, remove or
 * restore a rejected one. A review stores no state: reviewOf derives state, version and allowed
 * actions from the events that have happened so far. The routes for reading return that view, and
 * act checks a request against the same view before it adds an event. As events may be dated
 * ahead, a review can move on with the clock alone.
 */
import type { Hono } from 'hono'
import type { PublishReview as ListedReview, PublishReviewList } from '@/playback/reviews/publishReview'
import { keptAds } from '../ads/kept'
import { playableMediaOf } from '../ads/playableMedia'
import { adOf } from '../ads/work'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { oneOf, record, trimmed, whole } from '../core/checks'
import { mine, own } from '../core/owner'
import { idText, readQuery } from '../core/query'
import { isoTime, SECOND } from '../core/time'
import { now, type World } from '../core/world'
import type { PublishReview } from './records'

/**
 * Restoring leads back to rejected, since that is the only state from which a review can be
 * removed.
 */
const STATE_AFTER: Readonly<Record<string, string>> = {
  submit: 'screening',
  route_manual: 'manual',
  approve: 'approved',
  reject: 'rejected',
  appeal: 'appealing',
  remove: 'deleted',
  restore: 'rejected',
}
/** These are over; the merchant finds them among what was. */
export const SETTLED = ['approved', 'deleted']
/**
 * How long after an appeal its approval takes effect.
 */
export const APPROVED_AFTER = 40 * SECOND
const MOST_LISTED = 50
const APPEAL_MAX = 2000

/** Whether a change waits until somebody has looked at it. */
export const needsReview = ({ features }: World, taskName = ''): boolean =>
  features.reviewPublishing || /review|reject/i.test(taskName)

const isAppeal = ({ action }: PublishReview['events'][number]) => action === 'appeal'

export function reviewOf(world: World, review: PublishReview): ListedReview {
  const { displays, stores, ads } = world.state
  const { id, name, kind, timing, held, operationId } = review
  // Events dated ahead are left out until their time comes. The last one left decides the state,
  // so they have to be stored in order of time.
  const events = review.events.filter(({ at }) => at <= now(world))
  const latest = events.at(-1)
  const reasonFor = (action: string) => events.findLast((event) => event.action === action)?.reason
  // A review of which nothing has happened yet counts as submitted, and an action without an entry
  // as screening.
  const state = STATE_AFTER[latest?.action ?? 'submit'] ?? 'screening'
  // The held change knows the chosen times; without it each work is shown with 10 seconds a
  // picture and one play.
  const chosen = held?.works ?? review.adIds.map((adId) => ({ adId, imageSeconds: 10, videoPlays: 1 }))
  const works = chosen.flatMap(({ adId, ...times }) => {
    const ad = ads.find((one) => one.id === adId)
    return ad ? { ...times, ad } : []
  })
  const [first] = works
  // Stricter than the works above, which merely skip a missing ad: here one ad that is no longer
  // kept is enough to rule out an appeal. Without any ads it is true.
  const hasWorks = review.adIds.every((adId) => keptAds(world.state).some((ad) => ad.id === adId))
  const createdAt = isoTime(review.events[0]?.at ?? now(world))
  // The version is the number of events so far, so an approval that falls due raises it as well: 5
  // right after an appeal becomes 6 some 40 seconds later. An appeal is offered once, as its event
  // stays in the list even after a removal.
  return {
    id,
    name,
    kind,
    mode: held?.kind === 'insert' && held.leaving.length ? 'swap' : undefined,
    timing,
    version: events.length,
    state,
    coverUrl: first && adOf(world, first.ad).coverUrl,
    items: works.flatMap(({ ad, imageSeconds, videoPlays }) =>
      playableMediaOf(world, ad).map(({ type, url }) =>
        type === 'video' ? { type: 'video', url, videoPlays } : { type: 'image', url, imageSeconds },
      ),
    ),
    devices: review.displayIds.map((displayId) => {
      // A display that no longer belongs to the review's account keeps its id in the list but
      // loses its name.
      const display = displays.find((one) => one.id === displayId && one.accountId === review.accountId)
      const storeName = stores.find((store) => store.id === display?.storeId)?.name
      return { id: displayId, name: display?.name ?? '', storeName }
    }),
    actions: {
      appeal: state === 'rejected' && hasWorks && !reasonFor('appeal'),
      replace: state === 'rejected',
      remove: state === 'rejected',
      restore: state === 'deleted',
    },
    rejectReason: reasonFor('reject'),
    appealReason: reasonFor('appeal'),
    operationId,
    events: events.map((event) => ({ ...event, at: isoTime(event.at) })),
    createdAt,
    updatedAt: latest ? isoTime(latest.at) : createdAt,
  }
}

/** Does what a merchant decided about a review, provided that it is still as the merchant saw it. */
async function act(c: Call, action: 'appeal' | 'remove' | 'restore'): Promise<Response> {
  const world = c.get('world')
  const review = own(c, world.state.publishReviews, c.req.param('id'))
  const seen = { version: whole(1) }
  // Only an appeal takes a reason, and it needs one; the other two actions accept the version
  // alone.
  const { reason, ...body } = (await readBody(c)).as<{ version: number; reason?: string }>(
    action === 'appeal' ? record({ ...seen, reason: trimmed(APPEAL_MAX) }) : record(seen),
  )
  const { version, state, actions } = reviewOf(world, review)
  // Checked before the action, so a merchant with an old view learns that it is stale and not that
  // the action is forbidden.
  if (body.version !== version) refuse(409, 'reviewChanged', { errorCode: 'publish_review_stale' })
  if (!actions[action]) {
    // Rejected and never appealed against leaves one cause for the missing action: a work of the
    // review is gone.
    const isWorkGone = action === 'appeal' && state === 'rejected' && !review.events.some(isAppeal)
    if (isWorkGone) refuse(409, 'reviewedWorkGone', { errorCode: 'publish_review_source_deleted' })
    refuse(409, 'reviewChanged', { errorCode: 'publish_review_state' })
  }
  const time = now(world)
  review.events.push({ action, at: time, reason })
  // The approval is stored at once with a time ahead, and no timer is needed: reviewOf starts to
  // count it when that time has passed.
  if (action === 'appeal') review.events.push({ action: 'approve', at: time + APPROVED_AFTER })
  return done(c, reviewOf(world, review))
}

export function reviewRoutes(api: Hono<ServiceEnv>): void {
  api.get('/publish-reviews', (c) => {
    const world = c.get('world')
    const { deviceId, scope } = readQuery<{ deviceId?: string; scope: 'active' | 'history' }>(
      c,
      { scope: oneOf('active', 'history') },
      { deviceId: idText },
    )
    // The state is known only after reviewOf, so the scope is filtered behind it. The times are
    // compared as texts, the latest first, which relies on their text order being their order in
    // time.
    const reviews = mine(c, world.state.publishReviews)
      .filter(({ displayIds }) => !deviceId || displayIds.includes(Number(deviceId)))
      .map((review) => reviewOf(world, review))
      .filter(({ state }) => SETTLED.includes(state) === (scope === 'history'))
      .sort((a, b) => b.updatedAt.localeCompare(a.updatedAt))
    // With 50 matches all are listed and truncated is false; with 51 the oldest is dropped and it
    // is true.
    const list: PublishReviewList = {
      list: reviews.slice(0, MOST_LISTED),
      truncated: reviews.length > MOST_LISTED,
    }
    return done(c, list)
  })

  api.get('/publish-reviews/:id{[0-9]+}', (c) => {
    const world = c.get('world')
    return done(c, reviewOf(world, own(c, world.state.publishReviews, c.req.param('id'))))
  })

  // The action given here is also the key under which act looks up whether the review allows it.
  api.post('/publish-reviews/:id{[0-9]+}/appeal', (c) => act(c, 'appeal'))
  api.post('/publish-reviews/:id{[0-9]+}/remove', (c) => act(c, 'remove'))
  api.post('/publish-reviews/:id{[0-9]+}/restore', (c) => act(c, 'restore'))
}
