/*
 * Covers the way from a work to a display: the notes and the order of stores, the return to a task
 * that waits for the work, and the choice among displays. The functions on plain data are called
 * directly. The other two run against a replaced `get` of the HTTP client, where a thrown ApiError
 * stands for a display or store that cannot be read.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import type { Device } from '@/core/api/devices'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { loadCreationFlow, saveCreationFlow } from '@/core/navigation/creationFlow'
import { displayNotes, storesFor, withConnection } from './displays'
import { returnToTask } from './returnToTask'
import { useDisplayChoice } from './useDisplayChoice'

/**
 * Online, in store 4 and landscape, so a portrait work of store 4 has only the orientation against
 * it.
 */
const display = (changes: Partial<Device> = {}): Device => ({
  id: 1,
  name: 'Window',
  uniqueCode: 'SV-1',
  storeId: 4,
  status: 'online',
  orientation: 'landscape',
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
  const work = { storeId: 4, orientation: 'portrait' } as const
  expect(displayNotes(display(changes), work)).toEqual(notes.map((note) => `creatorFlow.${note}`))
  // The same display once online: a work without store and orientation finds nothing to note, not
  // even in store 9.
  expect(displayNotes(display({ ...changes, status: 'online' }), { storeId: 0, orientation: '' })).toEqual([])
})

it("begins with the work's own store, and counts every display as online or offline", () => {
  const stores = [1, 2, 3].map((id) => ({ id }) as Store)
  expect(storesFor({ storeId: 2 }, stores).map(({ id }) => id)).toEqual([2, 1, 3])
  // A status that is neither online nor offline is counted with the offline ones, so the two
  // filters add up to all 3.
  const displays = ['online', 'offline', 'unknown'].map((status) => display({ status }))
  const counts = (['all', 'online', 'offline'] as const).map(
    (filter) => withConnection(displays, filter).length,
  )
  expect(counts).toEqual([3, 1, 2])
})

const flow = { returnTo: '/devices/1/new-task', deviceId: 1, storeId: 4 }

it.each<[string, Partial<Device> | ApiError, unknown, number | undefined]>([
  ['takes the work', display(), { path: '/devices/1/new-task?flow=f' }, 5],
  ['has moved to another store', display({ storeId: 9 }), 'expired', undefined],
  ['was unbound', new ApiError('', { code: 404 }), 'expired', undefined],
  ['cannot be asked just now', new ApiError('', { isTransportError: true }), 'unreachable', undefined],
  ['is asked too often', new ApiError('Slow down', { code: 429 }), 'unreachable', undefined],
])('returns to the task of a display that %s', async (_, answer, outcome, resultId) => {
  vi.spyOn(apiClient, 'get').mockImplementation(async () => {
    if (answer instanceof ApiError) throw answer
    return { code: 0, message: '', data: answer } as never
  })
  saveCreationFlow(7, flow, 'f')
  expect(await returnToTask({ userId: 7, flowId: 'f', adId: 5, isCurrent: () => true })).toEqual(outcome)
  // The flow is kept whatever the outcome, so the merchant can try again; after a success it also
  // holds the id of the work, 5.
  expect(loadCreationFlow(7, 'f')).toMatchObject({ ...flow, ...(resultId && { resultId }) })
})

/**
 * The keys are the ids of the stores. An empty list stands for a store whose displays cannot be
 * read.
 */
function chooseAmong(displays: Record<number, Device[]>) {
  vi.spyOn(apiClient, 'get').mockImplementation(async (path, options) => {
    const { storeId } = (options?.params ?? {}) as { storeId?: number }
    const list =
      path === '/stores' ? Object.keys(displays).map((id) => ({ id: +id })) : displays[storeId ?? 0]
    if (!list?.length) throw new ApiError('', { isTransportError: true })
    return { code: 0, message: '', data: { list, total: list.length } } as never
  })
  // The scope holds the computed values, as there is no component here. Store 4 is the work's own
  // and comes first.
  const choice = effectScope().run(() => useDisplayChoice(() => ({ storeId: 4, orientation: '' })))
  if (!choice) throw new Error('no scope')
  return choice
}

it('chooses the only display by itself, and forgets one that is gone', async () => {
  const only = chooseAmong({ 4: [display()] })
  await only.load()
  expect(only.chosen.value?.id).toBe(1)
  // No display has this id. The only one there is does not take its place: the choice falls back
  // to 0, and the merchant chooses again.
  only.deviceId.value = 8
  await only.load()
  expect(only.deviceId.value).toBe(0)

  const several = chooseAmong({ 3: [display({ id: 3, storeId: 3 })], 4: [display()] })
  several.deviceId.value = 8
  await several.load()
  // Display 1 comes before 3 because its store 4 is the work's own, though store 3 is listed
  // first.
  expect([several.displays.value.map(({ id }) => id), several.deviceId.value]).toEqual([[1, 3], 0])
  several.deviceId.value = 3
  // Hides display 3, which is online, from `shown`; it stays chosen because that is looked up
  // among all displays.
  several.filter.value = 'offline'
  expect([several.shown.value, several.chosen.value?.id]).toEqual([[], 3])
  several.chooseStore(4)
  // Looked at before the displays of store 4 have loaded: the choice is cleared at once, and not
  // only with the answer.
  expect(several.deviceId.value).toBe(0)
})

it('says so when the displays of one store cannot be read', async () => {
  // One store that fails is enough for `hasFailed`, although the other answers, and loading must
  // still come to its end.
  const choice = chooseAmong({ 3: [], 4: [display()] })
  await choice.load()
  expect([choice.isLoading.value, choice.hasFailed.value]).toEqual([false, true])
})
