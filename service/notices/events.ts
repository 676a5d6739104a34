/*
 * Works out a merchant's notices afresh on each call from the records of the shop, instead of
 * storing them. Five passes over the caller's generations, reviews, displays, feedback and
 * subscriptions each build notices through the inner `notice` function, which adds the id, subject
 * and words in the caller's locale. The results are joined, cut off at the world's present time
 * and sorted. What the merchant read, deleted or turned off is applied later, by noticesOf, which
 * relies on ids that stay the same from call to call.
 */
import type { Notification, NotificationPrefKey } from '@/notices/notification'
import { generationEnd } from '../ads/progress'
import { localeOf, type Call } from '../core/answers'
import { mine } from '../core/owner'
import { DAY } from '../core/time'
import { now } from '../core/world'
import { offlineSince } from '../displays/playback'
import { repliedAt } from '../support/feedback'
import { noticeTexts } from './texts'

/**
 * Leaves out isRead and createdAt, because both are settled in noticesOf: the first from the
 * merchant's box, the second from `at`.
 */
export interface NoticeEvent extends Omit<Notification, 'isRead' | 'createdAt'> {
  at: number
  /** What the merchant turns off to hear no more of its kind. */
  subject: NotificationPrefKey
}

/**
 * The part that each source supplies itself; `notice` works out the other four fields.
 */
type Told = Omit<NoticeEvent, 'id' | 'subject' | 'title' | 'content'>

/** By the last digit of a notice's id. */
const SUBJECTS = {
  1: 'creation',
  2: 'publishing',
  3: 'device',
  4: 'service',
  5: 'service',
  6: 'service',
} as const satisfies Record<number, NotificationPrefKey>

/**
 * Actions that are not listed here give no notice.
 */
const REVIEW_TEXTS: Readonly<Record<string, keyof typeof noticeTexts>> = {
  route_manual: 'reviewTakesLonger',
  approve: 'reviewApproved',
  reject: 'reviewRejected',
}

/**
 * Feedback 7 with kind 4 gives 74. The kinds have to stay single digits, or ids of different
 * records could meet.
 */
const noticeId = (recordId: number, kind: keyof typeof SUBJECTS) => recordId * 10 + kind
export const replyNoticeId = (feedbackId: number) => noticeId(feedbackId, 4)

/** Everything that happened to the merchant who asks and is worth a notice, the newest first. */
export function eventsOf(c: Call): NoticeEvent[] {
  const world = c.get('world')
  const { state } = world
  const locale = localeOf(c)

  /** The same event has the same id whenever somebody asks: its record's, with a last digit for its kind. */
  function notice(
    id: number,
    kind: keyof typeof SUBJECTS,
    text: keyof typeof noticeTexts,
    told: Told,
    name = '',
    reason = '',
  ) {
    // The replacements are functions so that a "$&" in a merchant's own text is inserted as it is,
    // not read as a replacement pattern.
    const words = noticeTexts[text][locale].map((line) =>
      line.replace('{name}', () => name).replace('{reason}', () => reason),
    )
    const subject = SUBJECTS[kind]
    // Without a reason, the content of a rejection would begin with two line breaks; trim removes
    // them.
    return { id: noticeId(id, kind), subject, title: words[0] ?? '', content: words[1]?.trim(), ...told }
  }

  const generations = mine(c, state.generations).flatMap((generation) => {
    const ad = state.ads.find(({ id }) => id === generation.adId)
    const end = generationEnd(world, generation)
    // No notice while the generation has no end, when its ad is gone, or for ads of type
    // 'character'.
    if (!ad || ad.adType === 'character' || !end) return []
    const told = { at: end.at, type: 'ad', refType: 'ad', refId: ad.id }
    return notice(generation.id, 1, end.hasFailed ? 'adFailed' : 'adDone', told, ad.name)
  })

  const reviews = mine(c, state.publishReviews).flatMap(({ id, name, events }) =>
    events.flatMap(({ action, at, reason }, index) => {
      const text = REVIEW_TEXTS[action]
      if (!text) return []
      const told = { at, category: 'inbox', type: 'review', action: 'publish_review', refId: id }
      // The place of the event takes two digits: event 3 of review 12 gives 1203, and with the
      // kind 12032. It holds for up to 100 events in a review, whose order must not change.
      return notice(id * 100 + index, 2, text, told, name, reason)
    }),
  )

  const displays = mine(c, state.displays).flatMap((display) => {
    const at = offlineSince(world, display)
    if (at === null) return []
    const told = { at, type: 'device', action: 'devices' }
    // The day goes into the id, so a display that drops out again on another day gets a new
    // notice, which an old mark does not touch.
    const day = Math.floor(at / DAY)
    return notice(display.id * 100_000 + day, 3, 'displayOffline', told, display.name || display.uniqueCode)
  })

  const replies = mine(c, state.feedback).map((feedback) => {
    const told = { at: repliedAt(feedback), category: 'system', action: 'feedback', refId: feedback.id }
    // A report needs no words of its own.
    const { content } = feedback.submission
    return notice(feedback.id, 4, content ? 'feedbackReplied' : 'reportReplied', told, content)
  })

  const plans = mine(c, state.subscriptions).flatMap(({ accountId, endsAt, termMonths }) => {
    const told = { category: 'system', action: 'subscription' }
    return [
      notice(accountId, 5, 'planStarted', { ...told, at: endsAt - termMonths * 30 * DAY }),
      notice(accountId, 6, 'planEnded', { ...told, at: endsAt }),
    ]
  })

  // Replies and plan ends can lie ahead of the world's clock; they stay hidden until it reaches
  // them. Events of the same time keep the order of this list.
  return [...generations, ...reviews, ...displays, ...replies, ...plans]
    .filter(({ at }) => at <= now(world))
    .sort((a, b) => b.at - a.at)
}
