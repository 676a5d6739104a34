import { expect, it, vi } from 'vitest'
import { createBatchDraft, loadBatchDraft, removeBatchDraft, saveBatchDraft } from './batchDraft'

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

it('begins no batch that a reload would lose', () => {
  vi.stubGlobal('sessionStorage', undefined)
  expect(createBatchDraft(1, '', targets)).toBeNull()
})
