import { parseContentData, type Ad } from '@/core/api/adRecord'
import { asRecord, isRecord } from '@/core/records'

/** What the canvas editor saves with a work, so that it can be opened there again. */
export interface CanvasEditorRecord {
  version: 1
  doc: Record<string, unknown>
}

export function readCanvasEditorRecord(work: Pick<Ad, 'contentData'>): CanvasEditorRecord | null {
  const { version, doc } = asRecord(parseContentData(work).canvasEditor)
  return version === 1 && isRecord(doc) ? { version, doc } : null
}
