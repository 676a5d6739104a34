/*
 * Serves the merchant's list of notices, the unread counts, the marks and the preferences. Each
 * request takes the events from eventsOf and lays the merchant's NoticeBox over them, so only the
 * box is ever changed. Two times in the box cover everything up to a moment, marks cover single
 * notices, and a log of choices tells which subjects were on at which time. Reading goes through
 * noticesOf, so lists, counts and single notices agree on what is visible.
 */
import type { Hono } from 'hono'
import type { Notification, NotificationPreferences, NotificationPrefKey } from '@/notices/notification'
import type { NotificationUnreadCount } from '@/notices/unread'
import { NOTIFICATION_PREF_KEYS, resolveNotificationCategory } from '../../src/notices/notification'
import { done, donePage, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { flag, oneOf, record } from '../core/checks'
import { mine } from '../core/owner'
import { readQuery } from '../core/query'
import { isoTime } from '../core/time'
import { now } from '../core/world'
import { eventsOf } from './events'
import type { NoticeBox } from './records'

/**
 * Makes the box on first use, even for a mere read. It returns the object held in the state, so
 * callers change it in place and save nothing.
 */
function boxOf(c: Call): NoticeBox {
  const { noticeBoxes } = c.get('world').state
  const [known] = mine(c, noticeBoxes)
  if (known) return known
  const box = { accountId: c.get('account').id, readUntil: 0, deletedUntil: 0, marks: [], choices: [] }
  noticeBoxes.push(box)
  return box
}

/**
 * The last choice made up to `time` counts; without one the subject is on. Off at 100 and on at
 * 200 gives false for 150 and true for 200. It needs `choices` in order of time.
 */
function isOn({ choices }: NoticeBox, subject: NotificationPrefKey, time: number): boolean {
  return choices.findLast((choice) => choice.subject === subject && choice.at <= time)?.isOn ?? true
}

function preferencesOf(c: Call): NotificationPreferences {
  const box = boxOf(c)
  const time = now(c.get('world'))
  const preferences = NOTIFICATION_PREF_KEYS.map((subject) => [subject, isOn(box, subject, time)])
  return Object.fromEntries(preferences) as NotificationPreferences
}

function noticesOf(c: Call): Notification[] {
  const box = boxOf(c)
  const { readUntil, deletedUntil, marks } = box
  const markOf = (id: number) => marks.find(({ noticeId }) => noticeId === id)?.is
  return eventsOf(c)
    .filter(({ id, at }) => at > deletedUntil && markOf(id) !== 'deleted')
    .filter(({ subject, at }) => isOn(box, subject, at))
    .map(({ at, subject: _, ...notice }) => {
      const mark = markOf(notice.id)
      // A mark of its own beats readUntil, so a notice set to unread stays so although it lies
      // before that time.
      return { ...notice, isRead: mark ? mark === 'read' : at <= readUntil, createdAt: isoTime(at) }
    })
}

/**
 * Searches only what is visible, so a deleted notice, one turned off and one of another account
 * all give the same 404.
 */
function noticeOf(c: Call): Notification {
  const id = Number(c.req.param('id'))
  return noticesOf(c).find((notice) => notice.id === id) ?? refuse(404, 'notFound', { reason: 'not_found' })
}

/**
 * Looks the notice up first, so an unknown id is refused before the box changes. The old mark is
 * dropped, which leaves one at most for each notice.
 */
function mark(c: Call, is: NoticeBox['marks'][number]['is']): Response {
  const { id: noticeId } = noticeOf(c)
  const box = boxOf(c)
  box.marks = [...box.marks.filter((one) => one.noticeId !== noticeId), { noticeId, is }]
  return done(c)
}

export function noticeRoutes(api: Hono<ServiceEnv>): void {
  api.get('/notifications', (c) => {
    const known = { category: oneOf('system', 'inbox', 'activity') }
    const { category } = readQuery<{ category?: string }>(c, {}, known)
    const notices = noticesOf(c).filter(
      (notice) => !category || resolveNotificationCategory(notice) === category,
    )
    return donePage(c, notices, (notice) => notice)
  })

  api.get('/notifications/unread-count', (c) => {
    const unread = noticesOf(c).filter(({ isRead }) => !isRead)
    const categories = { system: 0, inbox: 0, activity: 0 }
    for (const notice of unread) categories[resolveNotificationCategory(notice)]++
    const answer: NotificationUnreadCount = { count: unread.length, categories }
    return done(c, answer)
  })

  api.put('/notifications/read-all', (c) => {
    const box = boxOf(c)
    box.readUntil = now(c.get('world'))
    // Marks of 'unread' would outlast the new time and have to go; those of 'deleted' stay, or the
    // deleted notices would come back.
    box.marks = box.marks.filter(({ is }) => is === 'deleted')
    return done(c)
  })

  api.delete('/notifications', (c) => {
    const box = boxOf(c)
    box.deletedUntil = now(c.get('world'))
    // No mark is needed any more, as deletedUntil now hides everything up to this moment.
    box.marks = []
    return done(c)
  })

  api.get('/notifications/preferences', (c) => done(c, preferencesOf(c)))

  api.put('/notifications/preferences', async (c) => {
    const subjects = Object.fromEntries(NOTIFICATION_PREF_KEYS.map((subject) => [subject, flag]))
    const sent = (await readBody(c)).as<Partial<NotificationPreferences>>(record({}, subjects))
    const at = now(c.get('world'))
    // Only subjects that were sent are logged; false is a choice, undefined is none. The old
    // choices stay, since earlier notices are judged by them.
    const changes = NOTIFICATION_PREF_KEYS.flatMap((subject) => {
      const isOn = sent[subject]
      return isOn === undefined ? [] : { subject, isOn, at }
    })
    boxOf(c).choices.push(...changes)
    return done(c, preferencesOf(c))
  })

  // The pattern takes digits only, so 'unread-count' and 'preferences' cannot be taken for an id.
  api.get('/notifications/:id{[0-9]+}', (c) => done(c, noticeOf(c)))
  api.put('/notifications/:id{[0-9]+}/read', (c) => mark(c, 'read'))
  api.put('/notifications/:id{[0-9]+}/unread', (c) => mark(c, 'unread'))
  api.delete('/notifications/:id{[0-9]+}', (c) => mark(c, 'deleted'))
}
