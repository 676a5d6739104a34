import { expect, it, vi } from 'vitest'
import {
  clearDeletionCancelReceipt,
  readDeletionCancelReceipt,
  saveDeletionCancelReceipt,
  saveDeletionReceipt,
  takeDeletionReceipt,
} from './deletionNotice'

const SOON = '2026-12-30T08:00:00.000Z'

it('hands the receipt of a deletion over once', () => {
  saveDeletionReceipt(SOON)
  expect([takeDeletionReceipt(), takeDeletionReceipt()]).toEqual([{ scheduledAt: SOON }, null])
})

it('has no receipt without a date', () => {
  saveDeletionReceipt(undefined as unknown as string)
  expect(takeDeletionReceipt()).toBeNull()
})

it('keeps both receipts for this visit where storage is blocked', () => {
  vi.spyOn(globalThis, 'sessionStorage', 'get').mockImplementation(() => {
    throw new DOMException('blocked', 'SecurityError')
  })
  saveDeletionReceipt(SOON)
  saveDeletionCancelReceipt(7, SOON)
  expect(takeDeletionReceipt()).toEqual({ scheduledAt: SOON })
  expect(readDeletionCancelReceipt(7)).toEqual({ userId: 7, cancelledAt: SOON })
  clearDeletionCancelReceipt()
})

it('shows a cancellation to nobody else, until the next request', () => {
  saveDeletionCancelReceipt(7, SOON)
  expect([readDeletionCancelReceipt(8), readDeletionCancelReceipt(7)?.cancelledAt]).toEqual([null, SOON])
  clearDeletionCancelReceipt()
  expect(readDeletionCancelReceipt(7)).toBeNull()
})
