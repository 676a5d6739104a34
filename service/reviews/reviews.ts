import type { Hono } from 'hono'
import type {
  PublishReview as ListedReview,
  PublishReviewList,
} from '@/task-operations/reviews/publishReview'
import { adOf } from '../ads/ads'
import { done, type ServiceEnv } from '../core/answers'
import { mine, own } from '../core/owner'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import type { PublishReview } from './records'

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
const SETTLED = ['approved', 'deleted']
const MOST_LISTED = 50

function reviewOf(world: World, review: PublishReview): ListedReview {
  const { displays, stores, ads } = world.state
  const { id, name, kind, timing } = review
  const events = review.events.filter(({ at }) => at <= now(world))
  const latest = events.at(-1)
  const reasonFor = (action: string) => events.findLast((event) => event.action === action)?.reason
  const state = STATE_AFTER[latest?.action ?? 'submit'] ?? 'screening'
  const works = ads.filter((ad) => review.adIds.includes(ad.id)).map((ad) => adOf(world, ad))
  const createdAt = isoTime(review.events[0]?.at ?? now(world))
  return {
    id,
    name,
    kind,
    timing,
    version: events.length,
    state,
    coverUrl: works[0]?.coverUrl,
    items: works
      .flatMap(({ assets = [] }) => assets)
      .map(({ type, url }) =>
        type === 'video' ? { type: 'video', url, videoPlays: 1 } : { type: 'image', url, imageSeconds: 10 },
      ),
    devices: review.displayIds.map((displayId) => {
      const display = displays.find((one) => one.id === displayId && one.accountId === review.accountId)
      const storeName = stores.find((store) => store.id === display?.storeId)?.name
      return { id: displayId, name: display?.name ?? '', storeName }
    }),
    actions: {
      appeal: state === 'rejected' && !reasonFor('appeal'),
      replace: state === 'rejected',
      remove: state === 'rejected',
      restore: state === 'deleted',
    },
    rejectReason: reasonFor('reject'),
    appealReason: reasonFor('appeal'),
    events: events.map((event) => ({ ...event, at: isoTime(event.at) })),
    createdAt,
    updatedAt: latest ? isoTime(latest.at) : createdAt,
  }
}

export function reviewRoutes(api: Hono<ServiceEnv>): void {
  api.get('/publish-reviews', (c) => {
    const world = c.get('world')
    const deviceId = Number(c.req.query('deviceId') ?? 0)
    const wantsSettled = c.req.query('scope') === 'history'
    const reviews = mine(c, world.state.publishReviews)
      .filter(({ displayIds }) => !deviceId || displayIds.includes(deviceId))
      .map((review) => reviewOf(world, review))
      .filter(({ state }) => SETTLED.includes(state) === wantsSettled)
      .sort((a, b) => b.updatedAt.localeCompare(a.updatedAt))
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
}
