import type { RouteLocationRaw } from 'vue-router'
import type { ContextQuery } from '@/core/navigation/contextQuery'
import type { TemplateCatalogItem } from './item'

/** Where an ad is made of a template: by hand on the canvas, or by AI in its form. */
export function creationRoute(
  item: TemplateCatalogItem,
  ratio: string,
  context: ContextQuery,
): RouteLocationRaw {
  const query = { ...context, ratio }
  return item.kind === 'canvas'
    ? { path: '/create/canvas', query: { ...query, templateId: String(item.canvasId) } }
    : { path: '/create/template', query: { ...query, key: item.key } }
}
