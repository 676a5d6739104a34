import { readCanvasEditorRecord } from '@/ads/canvas/canvasRecord'
import { creationRoute } from '@/ads/detail/adWays'
import type { Ad } from '@/core/api/adRecord'
import { contextQuery } from '@/core/navigation/contextQuery'

/** The page on which a merchant goes on with a work. */
export function adEditRoute(work: Ad, query: Record<string, unknown>) {
  const context = contextQuery(query)
  const ownPage = { path: `/ad/${work.id}`, query: context }
  // The canvas cannot open its works yet; the work's own page shows them.
  if (readCanvasEditorRecord(work)) return ownPage
  const creation = creationRoute(work)
  if (creation) return { path: creation.path, query: { ...context, ...creation.query } }
  return work.adType === 'upload' ? { path: `/ad/${work.id}/info`, query: context } : ownPage
}
