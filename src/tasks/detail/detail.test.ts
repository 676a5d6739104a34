/*
 * Tests the texts and decisions of the task detail as plain functions, without mounting a
 * component. Two fixed items, a picture and a film, and a fixed start time feed small builders,
 * and each test overrides only the fields that matter to it. Tables of cases sit on the limits,
 * one value inside and one outside, so a moved limit shows up at once. The texts are compared in
 * English, so a changed message in the catalog can fail a test here too.
 */
import { expect, it } from 'vitest'
import type { Delivery } from '@/playback/delivery/delivery'
import type { TaskItem } from '@/playback/delivery/taskItem'
import { itemEdit, itemProblem } from './items/itemEdit'
import { rowSwipe } from './items/rowSwipe'
import { deletionChoices, expectedAssets, groupSize } from './items/taskItems'
import {
  deliveryDescription,
  deliveryStateText,
  deliverySteps,
  pendingVersionText,
  stageSteps,
} from './receipts/receiptTexts'
import { stopMessage } from './stopMessage'
import { taskMenu } from './taskMenus'
import { insertTexts, taskBadge, taskFailureText, taskItemsText, taskTimeText } from './taskTexts'
import type { KnownTask } from './useTaskDetail'

const picture: TaskItem = { index: 1, type: 'image', url: 'p', assetIds: [7], title: 'Tea' }
const film: TaskItem = { index: 2, type: 'video', url: 'f', assetIds: [8, 9], title: 'Wok' }
const start = '2026-12-23T04:00:00Z'
/**
 * Counts from the fixed start, so after(60) is 05:00 UTC on the same day and a negative number
 * lies before the start.
 */
const after = (minutes: number) => new Date(Date.parse(start) + minutes * 60_000).toISOString()
/**
 * Fields of the task are merged into the default task, while a change replaces whole fields of the
 * detail, such as all of its items.
 */
const detail = (change: object = {}, task: object = {}): KnownTask => ({
  task: { id: 1, status: 'active', startTime: start, endTime: after(60), ...task },
  items: [picture, film],
  editable: true,
  group: 'running',
  ...change,
})

// Minutes are told up to 119 and hours from 120 on. An end before the start reads as 0 minutes,
// not as a negative time.
it.each([
  [119, '2 ads · Loop in order · Up to 119 minutes'],
  [120, '2 ads · Loop in order · Up to 2 h 0 min'],
  [-5, '2 ads · Loop in order · Up to 0 minutes'],
])('tells a task of %i minutes', (minutes, text) => {
  expect(taskItemsText(detail({}, { endTime: after(minutes) }))).toBe(text)
})

it('names no end for a task that goes on until it is stopped', () => {
  // An end in 2099 stands for an open one, so the text gives no length and no end.
  const open = detail({ items: [picture] }, { endTime: '2099-12-29T00:00:00Z' })
  expect(taskItemsText(open)).toBe('1 ad · Single item playback · Until stopped or replaced')
  expect(taskTimeText(open)).not.toContain('Ends')
})

it('has a state, a reason and an insert to tell', () => {
  expect(taskBadge(detail({ group: 'history' })).label).toContain('No playback receipt')
  expect(taskBadge(detail({ group: 'upcoming' })).label).toBe('Upcoming')
  const ended = { ended: true, deviceStages: 'reported', stage: 'failed' }
  // The same stages are used twice: their reason is told while the delivery stands at "failed",
  // and nothing is told once it stands at "playing".
  const stages = [{ type: 'failed', reason: 'storage_insufficient' }]
  expect(taskFailureText(detail({}, { delivery: { ...ended, stages } }))).toBe('Not enough storage')
  expect(taskFailureText(detail({}, { delivery: { ...ended, stage: 'playing', stages } }))).toBe('')

  const suspendedBy = { name: 'Sale', endTime: after(5) }
  // The optional chaining turns a null result into undefined, which fails the expectation instead
  // of throwing.
  expect(insertTexts(detail({ suspendedBy }))?.lines[1]).toContain('Insert “Sale” runs until')
  expect(insertTexts(detail({ suspendedBy }, { temporary: true }))?.title).toBe('Temporary insert')
  expect(insertTexts(detail({ suspendedBy, group: 'history' }))).toBeNull()
})

// Deleting needs more than one item, so the upcoming task with a single picture lacks it, and it
// is cancelled where a running one is stopped. A task that cannot be edited keeps only its
// preview.
it.each([
  [detail(), ['preview', 'add', 'replace', 'delete', 'stop']],
  [detail({ group: 'upcoming', items: [picture] }), ['preview', 'add', 'replace', 'cancel']],
  [detail({ editable: false }), ['preview']],
])('offers what can be done with task %#', (task, keys) => {
  expect(taskMenu(task).map(({ key }) => key)).toEqual(keys)
})

it('counts assets in the order of the display, and a group as one thing to delete', () => {
  // Asset 12 has no sortOrder and counts as 0, so it comes first; 9 and 8 tie at 1 and are put in
  // order by id.
  const assets = [{ id: 9, sortOrder: 1 }, { id: 8, sortOrder: 1 }, { id: 12 }]
  expect(expectedAssets(detail({}, { ad: { assets } }))).toEqual([12, 8, 9])
  // The first two items share a group, so only the first of them is offered and deleting it takes
  // two. The last has no group and counts as one.
  const items = [{ ...picture, group: 'a' }, { ...film, group: 'a' }, picture]
  expect(deletionChoices(items)).toEqual([items[0], items[2]])
  expect(items.map((item) => groupSize(items, item))).toEqual([2, 2, 1])
})

// A swipe starts at 48 across, hence null at 47. Going 60 across and 50 down is too steep, because
// 1.3 times 50 is 65.
it.each([
  [-47, 0, null],
  [-48, 0, 'reveal'],
  [-60, 50, null],
  [48, 10, 'hide'],
])('reads a finger that goes %i across and %i down', (clientX, clientY, swipe) => {
  expect(rowSwipe({ clientX: 0, clientY: 0 }, { clientX, clientY })).toBe(swipe)
})

// 601 seconds and 21 plays are one past their limits, and NaN is what an empty input gives. The
// two cases that expect null carry a bad number in the field that their type does not show, which
// must not count.
it.each([
  [picture, { name: ' ' }, 'td.errInput'],
  [picture, { seconds: 601 }, 'td.errInput'],
  [picture, { seconds: 2.5 }, 'td.errInput'],
  [picture, { seconds: NaN }, 'td.errInput'],
  [picture, { seconds: 600, plays: 0 }, null],
  [film, { plays: 21 }, 'td.errPlays'],
  [film, { plays: 20, seconds: 0 }, null],
])('checks what is shown of edit %#', (item, change, problem) => {
  expect(itemProblem(item, { name: 'Tea', seconds: 10, plays: 1, ...change })).toBe(problem)
})

it('sends a picture its seconds and a film its plays', () => {
  const fields = { name: ' New ', seconds: 15, plays: 3 }
  // The expected assets are those of the whole task, passed on untouched, while assetIds names
  // just the edited item.
  const named = { expectAssetIds: [7, 8, 9], title: 'New' }
  expect(itemEdit(picture, fields, [7, 8, 9])).toEqual({ ...named, assetIds: [7], imageSeconds: 15 })
  expect(itemEdit(film, fields, [7, 8, 9])).toEqual({ ...named, assetIds: [8, 9], videoPlays: 3 })
})

it('says what stopping does, with what is known of the display', () => {
  const message = stopMessage(detail({ suspendedBy: { name: 'Sale', endTime: '' } }), null)
  // The pattern also fixes the order: what happens to the suspended task comes before the state of
  // the display, which reads as offline when it is null.
  expect(message).toMatch(/won’t resume after the insert ends\. .* The device is offline\./)
})

const receipts = (delivery: Delivery) => ({ delivery, items: [picture, film], endTime: after(60) })
/**
 * The constant assertion keeps "reported" a literal type, so spreading it still fits Delivery.
 */
const reported = { deviceStages: 'reported', acceptedAt: start, dispatchedAt: start } as const

// Each row gives a delivery, the labels of its four steps and a part of its description. Item 5 is
// not among the two items, so it is told by number alone. A pending stop takes the place of the
// end reason, and an ended delivery without a dispatch time reads as unconfirmed rather than
// waiting.
it.each<[Delivery, string[], string]>([
  [
    { state: 'pending_dispatch' },
    ['Created', 'Waiting to send', 'Waiting to play', 'Not ended'],
    'Accepted by',
  ],
  [
    { ...reported, state: 'played', playing: true, lastPlaying: { itemIndex: 2, at: start } },
    ['Created', 'Sent', 'Playing', 'Not ended'],
    'reported item 2 “Wok” on screen',
  ],
  [
    { ...reported, state: 'played', playing: true, lastPlaying: { itemIndex: 5, at: start } },
    ['Created', 'Sent', 'Playing', 'Not ended'],
    'reported item 5 on screen',
  ],
  [
    { ...reported, ended: true, endReason: 'stopped', stopPending: true, retryable: true },
    ['Created', 'Sent', 'Playback unconfirmed', 'Stop pending'],
    'The stop request was sent.',
  ],
  [
    { ended: true, lastPlaybackAt: start, versionPlaybackAt: start },
    ['Created', 'Sending unconfirmed', 'Played', 'Ended'],
    'Past receipt',
  ],
  [
    { ...reported, state: 'recovering', reason: 'device_offline' },
    ['Created', 'Sent', 'Waiting to play', 'Not ended'],
    'The device is offline.',
  ],
])('follows delivery %#', (delivery, labels, description) => {
  expect(deliverySteps(receipts(delivery)).map(({ label }) => label)).toEqual(labels)
  expect(deliveryDescription(receipts(delivery))).toContain(description)
})

it('tells only what the display itself reported', () => {
  const stages = [
    { type: 'received', at: start, recordedAt: start },
    { type: 'failed', at: start, reason: 'apply_failed' },
  ]
  // A row that is not done has no state; the dash makes that visible in the lists below.
  const rows = (delivery: Delivery) =>
    stageSteps(receipts({ ...delivery, stages })).map(({ state = '-' }) => state)
  expect(rows(reported)).toEqual(['done', 'done', 'done', '-', '-', '-', '-', 'failed'])
  // The same stages are passed, but without "reported" they are ignored, so even the failure gets
  // no row.
  expect(rows({})).toEqual(['done', '-', '-', '-', '-', '-', '-'])
  const stopped = { ...reported, ended: true, endReason: 'stopped', stopConfirmedAt: start }
  expect(stageSteps(receipts(stopped)).at(-1)).toMatchObject({ label: 'Stop receipt', state: 'done' })
})

it('keeps the state of a delivery apart from inserts and versions', () => {
  const delivery: Delivery = { ...reported, state: 'played', suspendedById: 4, taskVersion: 4 }
  expect(deliveryStateText(delivery)).toBe('Playback receipt received')
  // Version 3 runs while 4 is wanted, so 3 is named; an applied version of 0 gives no text.
  expect(pendingVersionText({ ...delivery, appliedVersion: 3 })).toContain('version 3')
  expect(pendingVersionText({ ...delivery, appliedVersion: 0 })).toBe('')
})
