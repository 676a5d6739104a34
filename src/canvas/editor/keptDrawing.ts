import type { CanvasDoc } from '@/ads/canvas/canvasDoc'
import { normalizeCanvasDoc } from '@/ads/canvas/readCanvasDoc'
import { asNumber, asText, isRecord } from '@/core/records'
import { stableStringify } from '@/core/stableStringify'
import { storedRecord, type StoredRecord } from '@/core/storage/storedRecord'
import { keptNames } from '@/core/storage/workStorage'
import type { CanvasWorkSource } from '../ad/canvasWorkSource'

/** What was drawn and is nowhere saved. */
export interface Drawing {
  /** What it began with; 0 for none. */
  adId: number
  templateId: number
  /** How many versions the ad had then. With more of them, it was saved elsewhere since. */
  versionCount: number
  doc: CanvasDoc
  /** Empty while the work has its own. */
  name: string
  storeId: number
  /** When it was written last. */
  keptAt?: number
}

export type KeptDrawing = Drawing & { id: string; keptAt: number }

function readDrawing(value: unknown): Drawing | null {
  const doc = isRecord(value) && normalizeCanvasDoc(value.doc)
  if (!doc) return null
  const { adId, templateId, versionCount, name, storeId, keptAt } = value
  return {
    adId: asNumber(adId),
    templateId: asNumber(templateId),
    versionCount: asNumber(versionCount),
    doc,
    name: asText(name),
    storeId: asNumber(storeId),
    keptAt: asNumber(keptAt),
  }
}

const keysOf = (userId: number | undefined) => `canvas-drawing:${userId ?? 0}:`

export function drawingRecord(userId: number | undefined, id: string): StoredRecord<Drawing> {
  const record = storedRecord({ key: keysOf(userId) + id, read: readDrawing, storage: 'work' })
  return { ...record, write: (drawing) => record.write({ ...drawing, keptAt: Date.now() }) }
}

/** The newest one first. */
export function keptDrawings(userId: number | undefined): KeptDrawing[] {
  return keptNames(keysOf(userId))
    .flatMap((id) => {
      const drawing = drawingRecord(userId, id).read()
      return drawing ? [{ ...drawing, id, keptAt: drawing.keptAt ?? 0 }] : []
    })
    .sort((a, b) => b.keptAt - a.keptAt)
}

/** Whether the work that opens has all of it: the answer to a save may have been lost. */
export function isSaved({ doc, name, storeId }: Drawing, work: CanvasWorkSource): boolean {
  const drawn = [doc, name || work.workName, storeId]
  const opened = [normalizeCanvasDoc(work.doc), work.workName, work.storeId || storeId]
  return stableStringify(drawn) === stableStringify(opened)
}
