/*
 * Tests the rules behind the list of items: which assets and groups belong together, how a
 * finger's path is read, and what an edit may contain and sends. All of them are pure functions,
 * so two fixed items and a detail built from overrides are enough.
 */
import { expect, it } from 'vitest'
import type { TaskItem } from '@/playback/delivery/taskItem'
import type { KnownTask } from '../useTaskDetail'
import { itemEdit, itemProblem } from './itemEdit'
import { rowSwipe } from './rowSwipe'
import { deletionChoices, expectedAssets, groupSize } from './taskItems'

const picture: TaskItem = { index: 1, type: 'image', url: 'p', assetIds: [7], title: 'Tea' }
const film: TaskItem = { index: 2, type: 'video', url: 'f', assetIds: [8, 9], title: 'Wok' }
const start = '2026-12-23T04:00:00Z'
const after = (minutes: number) => new Date(Date.parse(start) + minutes * 60_000).toISOString()
const detail = (change: object = {}, task: object = {}): KnownTask => ({
  task: { id: 1, status: 'active', startTime: start, endTime: after(60), ...task },
  items: [picture, film],
  editable: true,
  group: 'running',
  ...change,
})

it('counts assets in the order of the display, and a group as one thing to delete', () => {
  // Expected as 12, 8, 9: a missing sortOrder counts as 0, and equal ones fall back to the lower
  // id.
  const assets = [{ id: 9, sortOrder: 1 }, { id: 8, sortOrder: 1 }, { id: 12 }]
  expect(expectedAssets(detail({}, { ad: { assets } }))).toEqual([12, 8, 9])
  const items = [{ ...picture, group: 'a' }, { ...film, group: 'a' }, picture]
  expect(deletionChoices(items)).toEqual([items[0], items[2]])
  expect(items.map((item) => groupSize(items, item))).toEqual([2, 2, 1])
})

// Both limits are tried: 47 is too short and 48 enough, while 60 across fails against 50 down,
// which asks for at least 65.
it.each([
  [-47, 0, null],
  [-48, 0, 'reveal'],
  [-60, 50, null],
  [48, 10, 'hide'],
])('reads a finger that goes %i across and %i down', (clientX, clientY, swipe) => {
  expect(rowSwipe({ clientX: 0, clientY: 0 }, { clientX, clientY })).toBe(swipe)
})

// Every edit starts from valid fields and spoils one or two, so the problem found comes from the
// override. Zero plays pass for a picture and zero seconds for a film.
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
  const named = { expectAssetIds: [7, 8, 9], title: 'New' }
  expect(itemEdit(picture, fields, [7, 8, 9])).toEqual({ ...named, assetIds: [7], imageSeconds: 15 })
  // A film must carry no imageSeconds, and a picture no videoPlays; toEqual fails on such an extra
  // value.
  expect(itemEdit(film, fields, [7, 8, 9])).toEqual({ ...named, assetIds: [8, 9], videoPlays: 3 })
})
