/*
 * Checks undo, redo and the unsaved state of CanvasHistory, mostly with blank pages that differ in
 * their background alone. A history starts on one page and commits the others in turn, so the
 * colour that undo or redo returns tells which step is current. The tests build their own
 * histories and share no state.
 */
import { expect, it } from 'vitest'
import type { CanvasDoc } from '@/ads/canvas/canvasDoc'
import { createBlankCanvasDoc, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import { CanvasHistory } from './canvasHistory'

const page = (background: string): CanvasDoc => createBlankCanvasDoc('vertical', background)

/**
 * White is the starting page and the saved one; the last colour given is the current step.
 */
function historyOf(...backgrounds: string[]) {
  const history = new CanvasHistory(page('white'))
  backgrounds.forEach((background) => history.commit(page(background)))
  return history
}

it('goes back and forth step by step', () => {
  const history = historyOf('red', 'blue')
  expect(history.undo()?.background).toBe('red')
  expect(history.undo()?.background).toBe('white')
  expect(history.undo()).toBeNull()
  expect(history.redo()?.background).toBe('red')
  expect(history).toMatchObject({ undoCount: 1, redoCount: 1, canUndo: true, canRedo: true })
})

// Only a commit that changes something clears the redo steps: red on red leaves blue to be redone,
// green drops it.
it('takes the same document for no step, and keeps what can be redone', () => {
  const history = historyOf('red', 'blue')
  history.undo()
  expect(history.commit(page('red'))).toBe(false)
  expect(history.canRedo).toBe(true)
  expect(history.commit(page('green'))).toBe(true)
  expect(history.canRedo).toBe(false)
})

it('finds a document unchanged whose outline came and went', () => {
  const doc = page('white')
  const text = createTextLayer(doc, 'decor', 'Tea')
  const history = new CanvasHistory({ ...doc, layers: [text] })
  expect(
    history.commit({ ...doc, layers: [{ ...text, stroke: '', strokeWidth: 0, highlightColor: '' }] }),
  ).toBe(false)
})

it('forgets the oldest steps', () => {
  const history = historyOf(...Array.from({ length: 45 }, (_, at) => `step ${at}`))
  expect(history.undoCount).toBe(40)
  while (history.canUndo) history.undo()
  // The 45 commits push white and steps 0 to 43; keeping the last 40 drops white and steps 0 to 3.
  // Undo therefore ends at step 4, and the first redo gives step 5.
  expect(history.redo()?.background).toBe('step 5')
  expect(new CanvasHistory(page('white'), 0).commit(page('red'))).toBe(true)
})

it('tells what is unsaved, also after going back to what was saved', () => {
  const history = historyOf('red')
  expect(history.isDirty).toBe(true)
  history.markSaved()
  history.commit(page('blue'))
  history.undo()
  // Dirtiness compares contents with the saved snapshot and counts no steps.
  expect(history.isDirty).toBe(false)
  history.redo()
  expect(history.isDirty).toBe(true)
})

it('replaces the current step', () => {
  const history = historyOf('red')
  history.replaceCurrent(page('pink'))
  expect(history.undo()?.background).toBe('white')
  expect(history.redo()?.background).toBe('pink')
})

it('hands out documents of their own', () => {
  const history = historyOf('red', 'blue')
  const doc = history.undo()
  // Undo parses a stored string into a new object, so this change cannot reach the history.
  if (doc) doc.background = 'black'
  history.redo()
  expect(history.undo()?.background).toBe('red')
})
