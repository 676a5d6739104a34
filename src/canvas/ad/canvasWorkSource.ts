import { currentCreation } from '@/ads/adContent'
import type { CanvasDoc } from '@/ads/canvas/canvasDoc'
import { getCanvasImageSources } from '@/ads/canvas/canvasPictures'
import { readCanvasEditorRecord, tidyOrigin, type CanvasOrigin } from '@/ads/canvas/canvasRecord'
import { createArtworkDoc } from '@/ads/canvas/newCanvasDoc'
import { creationRoute } from '@/ads/detail/adWays'
import { parseContentData, type Ad } from '@/core/api/adRecord'
import { asNumber, asRecord, asText } from '@/core/records'

/** What the editor opens, and what its next save continues. */
export interface CanvasWorkSource extends CanvasOrigin {
  doc: CanvasDoc
  /** The next save becomes its new version; 0 for a work that begins anew. */
  parentAdId: number
  revision: number
  workName: string
  /** 0 for none. */
  storeId: number
}

/** Where a work can be generated anew, with its query. */
export function canvasRegeneratePath(work: Ad): string | undefined {
  const own = readCanvasEditorRecord(work)?.regeneratePath
  if (own) return own
  const creation = work.id ? creationRoute(work) : null
  return creation ? `${creation.path}?adId=${work.id}` : undefined
}

function pictureSource(work: Ad, place: number): (CanvasOrigin & { doc: CanvasDoc }) | null {
  const pictures = getCanvasImageSources(work)
  const src = pictures[Math.min(Math.max(0, place), pictures.length - 1)]
  if (!src) return null
  const creation = currentCreation(work)
  return {
    doc: createArtworkDoc({ src, ratio: work.aspectRatio?.trim() || asText(creation?.ratio) }),
    sourceKind: creation ? 'ai' : 'upload',
    regeneratePath: canvasRegeneratePath(work),
  }
}

/**
 * Opens a work: as it was laid out, or one of its pictures on a canvas of its own. One of several becomes an ad of its
 * own, as the others would be missing in a newer version.
 */
export function buildCanvasWorkSource(work: Ad, place = 0): CanvasWorkSource | null {
  const source = readCanvasEditorRecord(work) ?? pictureSource(work, place)
  if (!work.id || !source) return null
  const { revision } = asRecord(parseContentData(work).creationUpload)
  const isOneOfSeveral = getCanvasImageSources(work).length > 1
  return {
    ...tidyOrigin({ ...source, sourceAdId: source.sourceAdId ?? work.id }),
    doc: source.doc,
    parentAdId: isOneOfSeveral ? 0 : work.id,
    revision: isOneOfSeveral ? 1 : (asNumber(revision) || 1) + 1,
    workName: work.name.trim(),
    storeId: asNumber(work.storeId),
  }
}
