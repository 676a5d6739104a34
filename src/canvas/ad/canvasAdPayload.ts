import { CANVAS_SIZES, type CanvasDoc } from '@/ads/canvas/canvasDoc'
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

export interface SaveLineage {
  /** 0 for a work that begins anew. */
  parentAdId: number
  revision: number
  isCrossStoreCopy: boolean
}

/** A work that moves to another store begins anew there; the first store keeps its own. */
export function resolveSaveLineage(
  openedStoreId: number,
  storeId: number,
  parentAdId: number,
  revision: number,
): SaveLineage {
  const isCrossStoreCopy = parentAdId > 0 && openedStoreId > 0 && storeId > 0 && openedStoreId !== storeId
  return isCrossStoreCopy
    ? { parentAdId: 0, revision: 1, isCrossStoreCopy }
    : { parentAdId, revision, isCrossStoreCopy }
}

/** The pictures that only this phone has: a document with one can't be saved. */
export function listLocalImageSources({ backgroundImage, layers }: CanvasDoc): string[] {
  const pictures = layers.filter((layer) => layer.type === 'image')
  const sources = [...(backgroundImage ? [backgroundImage] : []), ...pictures].map(({ src }) => src)
  return sources.filter((src) => /^\s*(blob|data):/i.test(src))
}
