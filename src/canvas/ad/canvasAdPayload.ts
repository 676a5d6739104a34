import { CANVAS_SIZES, type CanvasDoc, type CanvasOrientation } from '@/ads/canvas/canvasDoc'
import { picturesIn } from '@/ads/canvas/canvasPictures'
import { tidyOrigin, type CanvasEditorRecord, type CanvasOrigin } from '@/ads/canvas/canvasRecord'
import type { CreationUploadRecord, UploadMedia } from '@/creation/upload/uploadRecord'

export interface CanvasSaveInput extends CanvasOrigin {
  name: string
  storeId: number
  /** The picture of the canvas, uploaded. */
  renderedUrl: string
  doc: CanvasDoc
  parentAdId: number
  revision: number
  requestId?: string
}

/** The body that creates the ad: a picture that also knows how it was laid out. */
export function buildCanvasAdPayload(input: CanvasSaveInput) {
  const { name, storeId, renderedUrl, doc, parentAdId, revision, requestId } = input
  const { width, height, ratio } = CANVAS_SIZES[doc.orientation]
  const origin = tidyOrigin(input)
  const { templateKey, templateRevision } = origin
  const media: Omit<UploadMedia, 'duration'> = { kind: 'image', url: renderedUrl, width, height }
  const creationUpload: Omit<CreationUploadRecord, 'media'> = { version: 2, parentAdId, revision }
  const canvasEditor: CanvasEditorRecord = { version: 1, ...origin, doc }
  return {
    name: name.trim(),
    storeId,
    adType: 'upload',
    aspectRatio: ratio,
    coverUrl: renderedUrl,
    ...(templateKey && { templateKey }),
    ...(templateRevision && { templateRevision }),
    ...(parentAdId > 0 && { parentAdId }),
    ...(requestId && { requestId }),
    contentData: { images: [renderedUrl], creationUpload: { ...creationUpload, media }, canvasEditor },
  }
}

export type CanvasAdPayload = ReturnType<typeof buildCanvasAdPayload>

/** What the next save continues. */
export interface Predecessor {
  /** 0 for a work that begins anew. */
  parentAdId: number
  revision: number
  /** 0 for none. */
  storeId: number
  orientation: CanvasOrientation
}

/** A work that moves to another store, or is turned, begins anew; the first one stays as it is. */
export function resolveSaveLineage(before: Predecessor, storeId: number, orientation: CanvasOrientation) {
  const { parentAdId, revision } = before
  const isCrossStoreCopy = parentAdId > 0 && before.storeId > 0 && storeId > 0 && before.storeId !== storeId
  const isTurned = parentAdId > 0 && before.orientation !== orientation
  const lineage = isCrossStoreCopy || isTurned ? { parentAdId: 0, revision: 1 } : { parentAdId, revision }
  return { lineage, isCrossStoreCopy, isTurned }
}

/** The pictures that only this phone has: a document with one can't be saved. */
export function listLocalImageSources(doc: CanvasDoc): string[] {
  return picturesIn(doc).filter((src) => /^\s*(blob|data):/i.test(src))
}
