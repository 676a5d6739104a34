/*
 * Checks in which tasks a work, always ad 9 here, is to take the place of something: an earlier
 * version of itself, or ad 7 that it was made of. Each row changes the work and names the ids of
 * the tasks expected. The service is mocked, so ad 7 is the only origin that can be read.
 */
import { expect, it, vi } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import { createBlankCanvasDoc } from './canvas/newCanvasDoc'
import { tasksWithEarlier } from './tasksWithEarlier'

vi.mock('@/core/api/ads')

/** Each task by its id, with the ad that it plays. */
const playing = (tasks: Record<number, number>) => ({
  tasks: Object.entries(tasks).map(([id, adId]) => ({ scheduleId: Number(id), adId })),
})
/**
 * Leads to ad 7 by its creativeId, while a drawn picture leads there by its sourceAdId.
 */
const ordered = (more: object) => ({ creation: { schemaVersion: 2, creativeId: 7, ...more } })
const drawn = { canvasEditor: { version: 1, doc: createBlankCanvasDoc(), sourceAdId: 7 } }
/**
 * An origin with this id cannot be read, which must end in no tasks and not in an error.
 */
const gone = 13

it.each<[string, Partial<Ad>, number[]]>([
  ['its earlier version', { playback: playing({ 41: 3, 42: 9 }) }, [41]],
  ['the ad that it was ordered of with others', { contentData: ordered({}) }, [51, 52]],
  ['the ad that it is a single picture of', { contentData: drawn }, [51, 52]],
  [
    'that ad, but not where it has come in already',
    { contentData: drawn, playback: playing({ 51: 9 }) },
    [52],
  ],
  ['nothing: it has another shape', { contentData: drawn, aspectRatio: '16:9' }, []],
  ['nothing: it is the film of that ad', { contentData: ordered({ derivedFrom: { id: 7 } }) }, []],
  ['nothing: that ad is gone', { contentData: ordered({ creativeId: gone }) }, []],
])('a work is to replace %s', async (_, work, tasks) => {
  // Plays in tasks 51 and 52 and stands upright, so a work of 16:9 gets neither of them.
  const origin = { id: 7, name: '', aspectRatio: '9:16', playback: playing({ 51: 7, 52: 7 }) }
  vi.mocked(getAd).mockImplementation((id) =>
    id === gone ? Promise.reject(new Error()) : Promise.resolve({ code: 0, message: '', data: origin }),
  )
  const found = await tasksWithEarlier({ id: 9, name: '', aspectRatio: '9:16', ...work })
  expect(found.map(({ scheduleId }) => scheduleId)).toEqual(tasks)
})
