import { expect, it } from 'vitest'
import type { TaskItem } from '@/playback/delivery/taskItem'
import { stopMessage } from './stopMessage'
import { taskMenu } from './taskMenus'
import { insertTexts, taskBadge, taskFailureText, taskItemsText, taskTimeText } from './taskTexts'
import type { KnownTask } from './useTaskDetail'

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

it.each([
  [119, '2 ads · Loop in order · Up to 119 minutes'],
  [120, '2 ads · Loop in order · Up to 2 h 0 min'],
  [-5, '2 ads · Loop in order · Up to 0 minutes'],
])('tells a task of %i minutes', (minutes, text) => {
  expect(taskItemsText(detail({}, { endTime: after(minutes) }))).toBe(text)
})

it('names no end for a task that goes on until it is stopped', () => {
  const open = detail({ items: [picture] }, { endTime: '2099-12-29T00:00:00Z' })
  expect(taskItemsText(open)).toBe('1 ad · Single item playback · Until stopped or replaced')
  expect(taskTimeText(open)).not.toContain('Ends')
})

it('has a state, a reason and an insert to tell', () => {
  expect(taskBadge(detail({ group: 'history' })).label).toContain('No playback receipt')
  expect(taskBadge(detail({ group: 'upcoming' })).label).toBe('Upcoming')
  const ended = { ended: true, deviceStages: 'reported', stage: 'failed' }
  const stages = [{ type: 'failed', reason: 'storage_insufficient' }]
  expect(taskFailureText(detail({}, { delivery: { ...ended, stages } }))).toBe('Not enough storage')
  expect(taskFailureText(detail({}, { delivery: { ...ended, stage: 'playing', stages } }))).toBe('')

  const suspendedBy = { name: 'Sale', endTime: after(5) }
  expect(insertTexts(detail({ suspendedBy }))?.lines[1]).toContain('Insert “Sale” runs until')
  expect(insertTexts(detail({ suspendedBy }, { temporary: true }))?.title).toBe('Temporary insert')
  expect(insertTexts(detail({ suspendedBy, group: 'history' }))).toBeNull()
})

it.each([
  [detail(), ['preview', 'add', 'replace', 'delete', 'stop']],
  [detail({ group: 'upcoming', items: [picture] }), ['preview', 'add', 'replace', 'cancel']],
  [detail({ editable: false }), ['preview']],
])('offers what can be done with task %#', (task, keys) => {
  expect(taskMenu(task).map(({ key }) => key)).toEqual(keys)
})

it('says what stopping does, with what is known of the display', () => {
  const message = stopMessage(detail({ suspendedBy: { name: 'Sale', endTime: '' } }), null)
  expect(message).toMatch(/won’t resume after the insert ends\. .* The device is offline\./)
})
