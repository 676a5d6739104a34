import type { Attempt } from '@/core/async/sendOnce'
import { asText, isId, isRecord } from '@/core/records'
import { storedRecord, type StoredRecord } from '@/core/storage/storedRecord'
import type { CanvasAdPayload } from '../ad/canvasAdPayload'
import type { Drawing } from './keptDrawing'

/** A save whose outcome is not certain: the same content is sent again as it was, with the same picture. */
export interface CanvasSavePending extends Attempt {
  docFingerprint: string
  /** Whoever goes on with this drawing goes on with its save, too. */
  drawingId?: string
  requestId: string
  /** The uploaded picture of the canvas. */
  renderedUrl: string
  payload: CanvasAdPayload
  /** The ad, once the service has named it. */
  createdAdId?: number
}

function readPendingSave(value: unknown): CanvasSavePending | null {
  if (!isRecord(value) || !isRecord(value.payload)) return null
  const { docFingerprint, drawingId, requestId, renderedUrl, payload, createdAdId, certainFrom } = value
  if (!asText(docFingerprint) || !asText(requestId) || !asText(renderedUrl)) return null
  return {
    docFingerprint: asText(docFingerprint),
    drawingId: asText(drawingId),
    requestId: asText(requestId),
    renderedUrl: asText(renderedUrl),
    payload: payload as unknown as CanvasAdPayload,
    createdAdId: isId(createdAdId) ? createdAdId : undefined,
    certainFrom: Number(certainFrom) || undefined,
  }
}

/** One for each work, template and the blank canvas: a page that is opened again finds it. */
export function pendingSave(
  userId: number | undefined,
  { adId, templateId }: Pick<Drawing, 'adId' | 'templateId'>,
): StoredRecord<CanvasSavePending> {
  const page = adId ? `ad:${adId}` : templateId ? `tpl:${templateId}` : 'blank'
  return storedRecord({
    key: `canvas-save-pending:${userId ?? 0}:${page}`,
    read: readPendingSave,
    storage: 'work',
  })
}

/** The same record as long as nobody knows whether the ad that was asked for stands. */
export function unansweredSave(pending: StoredRecord<CanvasSavePending>): StoredRecord<CanvasSavePending> {
  return {
    ...pending,
    read() {
      const kept = pending.read()
      return kept?.createdAdId ? null : kept
    },
  }
}
