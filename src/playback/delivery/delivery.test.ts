/*
 * Checks the texts and tones that deliveries, end reasons, reported stages and task items turn
 * into. The functions are called directly with small objects that name just the fields a case
 * depends on. The expected labels are the English messages, so a changed wording fails here as
 * well as changed logic.
 */
import { expect, it } from 'vitest'
import { taskEndedAt, type Delivery } from './delivery'
import {
  deliveryBadge,
  deliveryStageDescription,
  endReasonText,
  failureReasonText,
  historyEndBadge,
} from './deliveryTexts'
import { taskItemRuleText, taskItemTitle, type TaskItem } from './taskItem'

const reported = { state: 'dispatching', deviceStages: 'reported' } as const

// Rows that set several fields show which one wins: an unconfirmed stop over the end reason, an
// end or an insert over `playing`. "unpacking" is not a known stage and "preparing" without
// `deviceStages` does not count, so both read "Sending". A failed stage keeps the tone of
// "dispatching".
it.each<[Delivery, string, string]>([
  [{ ended: true, stopPending: true, endReason: 'replaced' }, 'Stop not confirmed yet', 'warning'],
  [{ ended: true, endReason: 'replaced', playing: true }, 'Replaced', 'neutral'],
  [{ suspendedById: 7, playing: true }, 'Paused for an insert · Schedule kept', 'neutral'],
  [{ ...reported, playing: true }, 'Playing', 'success'],
  [{ ...reported, stage: 'preparing' }, 'Preparing media', 'brand'],
  [{ ...reported, stage: 'failed' }, 'Failed', 'brand'],
  [{ ...reported, stage: 'unpacking' }, 'Sending', 'brand'],
  [{ state: 'dispatching', stage: 'preparing' }, 'Sending', 'brand'],
  [{ state: 'pending_dispatch' }, 'Awaiting release', 'neutral'],
  [{ state: 'played' }, 'Playback confirmed', 'success'],
  [{ state: 'recovering', reason: 'device_failed' }, 'Failed · Awaiting recovery', 'warning'],
  [{ state: 'recovering', reason: 'device_offline' }, 'Awaiting recovery', 'warning'],
])('%j reads "%s"', (delivery, label, tone) => {
  expect(deliveryBadge({ delivery }, { live: true })).toEqual({ label, tone })
})

it('lets the delivery speak for itself where nobody looks at the screen now', () => {
  // Without `live` the badge passes over `playing`, and no stage is given, hence "Sending".
  expect(deliveryBadge({ delivery: { ...reported, playing: true } })?.label).toBe('Sending')
  expect(deliveryBadge({})).toBeNull()
})

it('describes every reported stage in words', () => {
  const describe = (stage: string) => deliveryStageDescription({ ...reported, stage })
  expect(describe('verified')).toContain('Media verified.')
  expect(describe('unpacking')).toContain('waiting for the device')
  // With no `failureReason` on the delivery, the reason comes from the last receipt of type
  // "failed".
  const stages = [{ type: 'failed', reason: 'storage_insufficient' }]
  expect(deliveryStageDescription({ ...reported, stage: 'failed', stages })).toContain('Not enough storage')
})

it('tells an end without a receipt from one with, except in the history', () => {
  // "expired" is not among the known end reasons, so `lastPlaybackAt` decides the text.
  expect(endReasonText('expired', { lastPlaybackAt: '2026-03-10T12:00:00Z' })).toBe('Ended')
  expect(endReasonText(undefined)).toBe('Schedule ended · No playback receipt')
  expect(historyEndBadge({ group: 'history', kind: 'task' }).label).toBe('Ended')
  expect(failureReasonText('out_of_paper')).toBe('Other reason')
  // An empty `endedAt` counts as missing, so the search goes on to `endTime`.
  expect(taskEndedAt({ delivery: {}, endedAt: '', endTime: '2026-03-10' })).toBe('2026-03-10')
})

it('names the items of a task and how long they stay', () => {
  const film: TaskItem = { index: 3, type: 'video', url: '', assetIds: [1], title: '', plays: 2 }
  expect([taskItemTitle(film), taskItemRuleText(film)]).toEqual(['Video 3', 'Switch after 2 plays'])
  // A duration of 0 falls back to 10 seconds, and a picture ignores `plays`.
  expect(taskItemRuleText({ ...film, type: 'image', duration: 0 })).toBe('10 s')
})
