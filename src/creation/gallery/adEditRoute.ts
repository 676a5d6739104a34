import { currentCreation } from '@/ads/adContent'
import { readCanvasEditorRecord } from '@/ads/canvas/canvasRecord'
import type { Ad } from '@/core/api/adRecord'
import { contextQuery, type ContextQuery } from '@/core/navigation/contextQuery'

/** The page on which a merchant goes on with a work. */
export function adEditRoute(
  work: Pick<Ad, 'id' | 'adType' | 'contentData'>,
  query: Record<string, unknown>,
): { path: string; query: ContextQuery } {
  // The canvas and the creation pages cannot open their works yet; the work's own page shows them.
  const hasPageOfItsOwn = readCanvasEditorRecord(work) !== null || currentCreation(work) !== null
  const isUpload = work.adType === 'upload' && !hasPageOfItsOwn
  return { path: isUpload ? `/ad/${work.id}/info` : `/ad/${work.id}`, query: contextQuery(query) }
}
