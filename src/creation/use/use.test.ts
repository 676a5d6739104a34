/*
 * Checks how a finished work gets to a display: which notes a display deserves, how stores and
 * displays are ordered and counted, and whether the work can go back to the task that asked for
 * it. The last part stores a flow first, then lets the faked service answer for its display.
 */
import { expect, it, vi } from 'vitest'
import type { Device } from '@/core/api/devices'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { loadCreationFlow, saveCreationFlow } from '@/core/navigation/creationFlow'
import { displayNotes, storesFor, withConnection } from './displays'
import { returnToTask } from './returnToTask'

const display = (changes: Partial<Device> = {}): Device => ({
  ...{ id: 1, name: 'Window', uniqueCode: 'SV-1', storeId: 4, status: 'online', orientation: 'landscape' },
  ...changes,
})

it.each<[string, Partial<Device>, string[]]>([
  ['that fits', { orientation: 'portrait' }, []],
  ['that says nothing of how it hangs', { orientation: '' }, []],
  [
    'that is away in every way',
    { status: 'binding', storeId: 9 },
    ['deviceOfflineNote', 'orientationNote', 'otherStoreNote'],
  ],
])('tells what matters about a display %s', (_, changes, notes) => {
  // In the last case all three differ: the status is not online, landscape meets portrait, and
  // store 9 meets store 4.
  const work = { storeId: 4, orientation: 'portrait' } as const
  expect(displayNotes(display(changes), work)).toEqual(notes.map((note) => `creatorFlow.${note}`))
  // A work without a store or an orientation has nothing to compare, so an online display gets no
  // notes.
  expect(displayNotes(display({ ...changes, status: 'online' }), { storeId: 0, orientation: '' })).toEqual([])
})

it("begins with the work's own store, and counts every display as online or offline", () => {
  const stores = [1, 2, 3].map((id) => ({ id }) as Store)
  expect(storesFor({ storeId: 2 }, stores).map(({ id }) => id)).toEqual([2, 1, 3])
  const displays = ['online', 'offline', 'unknown'].map((status) => display({ status }))
  const counts = (['all', 'online', 'offline'] as const).map(
    (filter) => withConnection(displays, filter).length,
  )
  // The status "unknown" counts as offline, so 1 and 2 add up to all 3.
  expect(counts).toEqual([3, 1, 2])
})

const flow = { returnTo: '/devices/1/new-task', deviceId: 1, storeId: 4 }

// The flow was begun for store 4, so a display now in store 9 ends it just as a missing one does.
// A lost connection settles nothing and gets its own outcome.
it.each<[string, Partial<Device> | ApiError, unknown, number | undefined]>([
  ['takes the work', display(), { path: '/devices/1/new-task?flow=f' }, 5],
  ['has moved to another store', display({ storeId: 9 }), 'expired', undefined],
  ['was unbound', new ApiError('', { code: 404 }), 'expired', undefined],
  ['cannot be asked just now', new ApiError('', { isTransportError: true }), 'unreachable', undefined],
])('returns to the task of a display that %s', async (_, answer, outcome, resultId) => {
  vi.spyOn(apiClient, 'get').mockImplementation(async () => {
    if (answer instanceof ApiError) throw answer
    return { code: 0, message: '', data: answer } as never
  })
  saveCreationFlow(7, flow, 'f')
  expect(await returnToTask({ userId: 7, flowId: 'f', adId: 5, isCurrent: () => true })).toEqual(outcome)
  // Without a result to expect, this still checks that the stored flow survived with its fields
  // unchanged.
  expect(loadCreationFlow(7, 'f')).toMatchObject({ ...flow, ...(resultId && { resultId }) })
})
