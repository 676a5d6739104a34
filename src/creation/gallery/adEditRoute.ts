import { readCanvasEditorRecord } from '@/ads/canvas/canvasRecord'
import { creationRoute } from '@/ads/detail/adWays'
import type { Ad } from '@/core/api/adRecord'
import { contextQuery } from '@/core/navigation/contextQuery'

/** The page on which a merchant goes on with a work. */
export function adEditRoute(work: Ad, query: Record<string, unknown>) {
  const context = contextQuery(query)
  if (readCanvasEditorRecord(work)) {
    return { path: '/create/canvas', query: { ...context, adId: String(work.id) } }
  }
  const creation = creationRoute(work)
  if (creation) return { path: creation.path, query: { ...context, ...creation.query } }
  return { path: work.adType === 'upload' ? `/ad/${work.id}/info` : `/ad/${work.id}`, query: context }
}
