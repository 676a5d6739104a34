/*
 * Tests how a delivery is put into words: the merchant's four steps, the description, the detailed
 * stages and the note on an older version. Each delivery holds just the fields that decide its
 * case, since the functions must cope with the rest being absent.
 */
import { expect, it } from 'vitest'
import type { Delivery } from '@/playback/delivery/delivery'
import type { TaskItem } from '@/playback/delivery/taskItem'
import {
  deliveryDescription,
  deliveryStateText,
  deliverySteps,
  pendingVersionText,
  stageSteps,
} from './receiptTexts'

const picture: TaskItem = { index: 1, type: 'image', url: 'p', assetIds: [7], title: 'Tea' }
const film: TaskItem = { index: 2, type: 'video', url: 'f', assetIds: [8, 9], title: 'Wok' }
const start = '2026-12-23T04:00:00Z'
const after = (minutes: number) => new Date(Date.parse(start) + minutes * 60_000).toISOString()
/**
 * Wraps a delivery with the same two items and an end 60 minutes after the start, so differences
 * come from the delivery alone.
 */
const receipts = (delivery: Delivery) => ({ delivery, items: [picture, film], endTime: after(60) })
const reported = { deviceStages: 'reported', acceptedAt: start, dispatchedAt: start } as const

// The first case has no dispatch time and still waits; the fifth has none either but is over, so
// its sending stays unconfirmed. In the fourth nothing was played before the end, and the pending
// stop decides the last label.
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
  // Takes the state of each row in order, with a dash for a row that is not done.
  const rows = (delivery: Delivery) =>
    stageSteps(receipts({ ...delivery, stages })).map(({ state = '-' }) => state)
  // Accepted, dispatched and received are done, four rows are open, and the failure is added as an
  // eighth.
  expect(rows(reported)).toEqual(['done', 'done', 'done', '-', '-', '-', '-', 'failed'])
  expect(rows({})).toEqual(['done', '-', '-', '-', '-', '-', '-'])
  const stopped = { ...reported, ended: true, endReason: 'stopped', stopConfirmedAt: start }
  // The stop row comes last and needs a reporting display, the end reason "stopped" and here the
  // confirmation time.
  expect(stageSteps(receipts(stopped)).at(-1)).toMatchObject({ label: 'Stop receipt', state: 'done' })
})

it('keeps the state of a delivery apart from inserts and versions', () => {
  const delivery: Delivery = { ...reported, state: 'played', suspendedById: 4, taskVersion: 4 }
  expect(deliveryStateText(delivery)).toBe('Playback confirmed')
  expect(pendingVersionText({ ...delivery, appliedVersion: 3 })).toContain('version 3')
  expect(pendingVersionText({ ...delivery, appliedVersion: 0 })).toBe('')
})
