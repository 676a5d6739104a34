import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import type { ApiEnvelope } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { isRecord } from '@/core/records'
import { templateRequestParams } from './region'
import type {
  BackdropItem,
  CanvasTemplate,
  LayoutTemplate,
  StyleTemplate,
  TemplateScene,
  VideoScriptTemplate,
} from './rows'

type Params = ApiRequestOptions['params']

/** The records that a list brought; one that brought nothing is empty. */
export async function rowsOf<Row>(answer: Promise<ApiEnvelope<Row[] | null>>): Promise<Row[]> {
  const { data } = await answer
  return Array.isArray(data) ? data.filter((row) => isRecord(row)) : []
}

/** A list for the merchant's region and currency; the service picks the language by the request's headers. */
function list<Row>(address: string, options?: ApiRequestOptions) {
  const params = { ...templateRequestParams(), ...options?.params }
  return apiClient.get<Row[] | null>(address, { ...options, params })
}

export const listLayoutTemplates = (params?: Params) => list<LayoutTemplate>('/ad-templates', { params })

export const listVideoScriptTemplates = (options?: ApiRequestOptions) =>
  list<VideoScriptTemplate>('/video-script-templates', options)

/** A named style is part of the answer even when the region does not offer it. */
export const listStyleTemplates = (type: StyleTemplate['type'], styleKey = '') =>
  list<StyleTemplate>('/ad-style-templates', {
    params: { type, ...(styleKey ? { includeStyleKey: styleKey } : {}) },
  })

export const listTemplateBackdrops = (options?: ApiRequestOptions) =>
  list<BackdropItem>('/template-backdrops', options)

export const listCanvasTemplates = (options?: ApiRequestOptions) =>
  list<CanvasTemplate>('/canvas-templates', options)

export function listTemplateScenes(options?: ApiRequestOptions) {
  return apiClient.get<TemplateScene[] | null>('/template-scenes', options)
}

export function getLayoutTemplate(id: number) {
  return apiClient.get<LayoutTemplate>(path`/ad-templates/${id}`)
}

export function getCanvasTemplate(id: number, options?: ApiRequestOptions) {
  return apiClient.get<CanvasTemplate>(path`/canvas-templates/${id}`, options)
}

export function listTemplateFavorites() {
  return apiClient.get<{ key: unknown }[] | null>('/template-favorites', { silent: true })
}

export function addTemplateFavorite(key: string) {
  return apiClient.put(path`/template-favorites/${key}`, undefined, { silent: true })
}

export function removeTemplateFavorite(key: string) {
  return apiClient.delete(path`/template-favorites/${key}`, { silent: true })
}
