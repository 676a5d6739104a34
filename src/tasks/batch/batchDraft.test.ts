import { expect, it, vi } from 'vitest'
import {
  createBatchDraft,
  loadBatchDraft,
  pendingBatch,
  removeBatchDraft,
  saveBatchDraft,
  unfinishedBatch,
  type BatchDraft,
} from './batchDraft'

const DAY = 86_400_000
const targets = [{ deviceId: 4, storeId: 2 }]

it('keeps a batch for its merchant, for a day after the last change', () => {
  vi.useFakeTimers({ now: 1_000_000 })
  const id = createBatchDraft(1, '/devices/schedule?status=empty', targets) ?? ''
  const draft = loadBatchDraft(1, id)
  expect(draft).toMatchObject({
    source: '/devices/schedule?status=empty',
    targets,
    stage: 'form',
    pending: null,
  })
  expect(loadBatchDraft(2, id)).toBeNull()

  vi.advanceTimersByTime(DAY)
  if (draft) saveBatchDraft(1, id, { ...draft, stage: 'review' })
  vi.advanceTimersByTime(DAY)
  expect(loadBatchDraft(1, id)?.stage).toBe('review')
  vi.advanceTimersByTime(1)
  expect(loadBatchDraft(1, id)).toBeNull()
  expect(sessionStorage).toHaveLength(0)
})

it('leaves out displays that are none', () => {
  const odd = [{ deviceId: 0, storeId: 2 }, { deviceId: 3, storeId: '5' }, ...targets, ...targets]
  const id = createBatchDraft(1, '', odd as typeof targets) ?? ''
  expect(loadBatchDraft(1, id)?.targets).toEqual(targets)
  removeBatchDraft(1, id)
  expect(loadBatchDraft(1, id)).toBeNull()
})

const FORM = {
  ...({ name: 'Tea', startMode: 'now', endMode: 'continuous', startAt: '', endAt: '' } as const),
  selectedIds: [5],
  seconds: {},
  plays: {},
}
const pending = { body: { batchId: 'b', name: '', items: [], targets: [], startNow: true, openEnded: true } }
it.each<[string, Partial<BatchDraft>, boolean]>([
  ['with works', { draft: FORM }, true],
  ['without any', {}, false],
  ['that was discarded', { draft: FORM, isDone: true }, false],
  ['that was published', { draft: FORM, stage: 'result' }, false],
  ['without an answer', { pending, stage: 'review', isDone: true }, true],
])('finds a batch %s for the same displays: %j', (_, changes, isFound) => {
  const others = [...targets, { deviceId: 9, storeId: 2 }]
  const id = createBatchDraft(1, '', others) ?? ''
  const draft = loadBatchDraft(1, id)
  if (draft) saveBatchDraft(1, id, { ...draft, ...changes })
  expect(unfinishedBatch(1, [...others].reverse())).toBe(isFound ? id : undefined)
  expect(unfinishedBatch(1, targets)).toBeUndefined()
  // Its outcome was found elsewhere.
  pendingBatch(1, id).remove()
  expect(unfinishedBatch(1, others)).toBeUndefined()
  removeBatchDraft(1, id)
})

it('begins no batch that a reload would lose', () => {
  vi.stubGlobal('sessionStorage', undefined)
  expect(createBatchDraft(1, '', targets)).toBeNull()
})
