import { expect, it, vi } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import type { Device } from '@/core/api/devices'
import { ApiError } from '@/core/http/errors'
import { readWorks } from '@/playback/works/readWorks'
import { fitHint, missingWorkText } from '../display/workNotes'
import { firstWorkIds, readEntry } from './entry'
import { readTaskDraft } from './taskDraft'

vi.mock('@/core/api/ads')

it('reads from the address which works go where', () => {
  const entry = readEntry({ adIds: '3,3,x,-1,5', adId: '7', intent: 'auto', scheduleId: '9' }, 'New ad task')
  expect(entry).toMatchObject({ intent: 'existing', choosesTask: true, scheduleId: 9, name: 'New ad task' })
  expect(firstWorkIds(entry)).toEqual([3, 5, 7])
  expect(firstWorkIds(entry, { selectedIds: [5, 4], resultId: 8 })).toEqual([5, 4, 8])
})

it.each([
  ['  Lunch ', 'Lunch'],
  ['   ', 'New ad task'],
  [`${'a'.repeat(99)}👩‍🍳`, 'a'.repeat(99)],
])('takes the name %j as %j', (name, expected) => {
  expect(readEntry({ name }, 'New ad task').name).toBe(expected)
})

it('goes on with kept input, and not with half of it', () => {
  const kept = {
    name: 'Lunch',
    startMode: 'now',
    endMode: 'specified',
    startAt: '',
    endAt: '2027-01-01T10:00',
    selectedIds: [3, 'x'],
    seconds: { 3: 20, 4: null },
    plays: {},
    intent: 'existing',
    scheduleId: 9,
    position: 0,
    planToken: 'a',
    filter: 'music',
  }
  expect(readTaskDraft(kept)).toMatchObject({
    selectedIds: [3],
    seconds: { 3: 20 },
    filter: 'all',
    keyword: '',
    scheduleId: 9,
    position: 0,
    planToken: 'a',
  })
  expect(readTaskDraft({ ...kept, endMode: 'later' })).toBeNull()
})

it('plays the works that are there, and says why others are not', async () => {
  const work = (id: number): Ad => ({ id, name: `Ad ${id}`, coverUrl: 'a.png' })
  const failures: Record<number, ApiError> = {
    2: new ApiError('gone', { code: 404 }),
    3: new ApiError('busy', { code: 429 }),
  }
  vi.mocked(getAd).mockImplementation(async (id) => {
    if (failures[id]) throw failures[id]
    const made = { 4: { latestGenStatus: 'processing' }, 6: { latestGenStatus: 'failed', coverUrl: '' } }[id]
    return { code: 0, message: '', data: { ...work(id), ...made } }
  })
  const { works, missing } = await readWorks([5, 2, 3, 4, 6, 1])
  expect(works.map(({ id }) => id)).toEqual([5, 1])
  expect(missing.map(missingWorkText)).toEqual([
    'A chosen ad has been deleted. Choose another one.',
    'Unable to load. Try again.',
    '“Ad 4” is still being created. Add it once it’s ready.',
    '“Ad 6” couldn’t be created, so there’s nothing to play. Choose another ad.',
  ])
})

it('says how a work looks on a display that hangs another way', () => {
  const hint = (aspectRatio: string | undefined, device: Partial<Device>) =>
    fitHint({ id: 1, name: '', aspectRatio }, device as Device)
  expect(hint('9:16', { orientation: 'landscape' })).toContain('portrait')
  expect(hint('1920:1080', { screenResolution: '1080x1920' })).toContain('landscape')
  expect([hint('9:16', { orientation: 'portrait' }), hint(undefined, {}), hint('1:1', {})]).toEqual([
    '',
    '',
    '',
  ])
})
