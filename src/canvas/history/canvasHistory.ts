import type { CanvasDoc } from '@/ads/canvas/canvasDoc'
import { normalizeCanvasDoc } from '@/ads/canvas/readCanvasDoc'
import { stableStringify } from '@/core/stableStringify'

export const HISTORY_LIMIT = 40

/** As it would be read again: an outline put on and taken off leaves the same text. */
export const snapshot = (doc: CanvasDoc) => stableStringify(normalizeCanvasDoc(doc))
const readSnapshot = (text: string) => JSON.parse(text) as CanvasDoc

/** What undo and redo lead to, and whether the document differs from the saved one. */
export class CanvasHistory {
  private readonly limit: number
  private undoStack: string[] = []
  private redoStack: string[] = []
  private current = ''
  private baseline = ''

  constructor(doc: CanvasDoc, limit = HISTORY_LIMIT) {
    this.limit = Math.max(1, limit)
    this.reset(doc)
  }

  get undoCount(): number {
    return this.undoStack.length
  }

  get redoCount(): number {
    return this.redoStack.length
  }

  get canUndo(): boolean {
    return this.undoCount > 0
  }

  get canRedo(): boolean {
    return this.redoCount > 0
  }

  get isDirty(): boolean {
    return this.current !== this.baseline
  }

  /** Makes the document a step of its own; false when nothing has changed. */
  commit(doc: CanvasDoc): boolean {
    const next = snapshot(doc)
    if (next === this.current) return false
    this.keepStep()
    this.current = next
    this.redoStack = []
    return true
  }

  /** Takes the document for the current step, which undo then skips. */
  replaceCurrent(doc: CanvasDoc): void {
    this.current = snapshot(doc)
  }

  undo(): CanvasDoc | null {
    const previous = this.undoStack.pop()
    if (previous === undefined) return null
    this.redoStack.push(this.current)
    this.current = previous
    return readSnapshot(previous)
  }

  redo(): CanvasDoc | null {
    const next = this.redoStack.pop()
    if (next === undefined) return null
    this.keepStep()
    this.current = next
    return readSnapshot(next)
  }

  markSaved(doc?: CanvasDoc): void {
    if (doc) this.replaceCurrent(doc)
    this.baseline = this.current
  }

  reset(doc: CanvasDoc): void {
    this.undoStack = []
    this.redoStack = []
    this.markSaved(doc)
  }

  private keepStep(): void {
    this.undoStack = [...this.undoStack, this.current].slice(-this.limit)
  }
}
