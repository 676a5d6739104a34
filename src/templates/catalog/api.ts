import { getCurrency } from '@/core/format/money'
import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { asTexts, readAsIs, readEach } from '@/core/records'
import { templateRequestParams } from './region'
import {
  readLayoutTemplate,
  type BackdropItem,
  type CanvasTemplate,
  type LayoutTemplate,
  type StyleTemplate,
  type TemplateScene,
  type VideoScriptTemplate,
} from './rows'

type Params = ApiRequestOptions['params']

/** The rows that are records, as they came: each catalogue looks at what it shows. */
async function rows<Row>(address: string, options?: ApiRequestOptions): Promise<Row[]> {
  const { data } = await apiClient.get(address, options)
  return readEach(data, readAsIs<Row>)
}

/** A list for the merchant's region and currency; the service picks the language by the request's headers. */
function list<Row>(address: string, options?: ApiRequestOptions): Promise<Row[]> {
  return rows(address, { ...options, params: { ...templateRequestParams(), ...options?.params } })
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
  return rows<TemplateScene>('/template-scenes', options)
}

export function getLayoutTemplate(id: number) {
  return readAnswer(apiClient.get(path`/ad-templates/${id}`), readLayoutTemplate)
}

/** Its sample prices come in the merchant's currency, as in the list. */
export function getCanvasTemplate(id: number, options?: ApiRequestOptions) {
  const params = { currency: getCurrency(), ...options?.params }
  return readAnswer(
    apiClient.get(path`/canvas-templates/${id}`, { ...options, params }),
    readAsIs<CanvasTemplate>,
  )
}

/** The templates' keys, the newest heart first. */
export async function listTemplateFavorites(): Promise<string[]> {
  const favorites = await rows<{ key: unknown }>('/template-favorites', { silent: true })
  return asTexts(favorites.map(({ key }) => key))
}

export function addTemplateFavorite(key: string) {
  return apiClient.put(path`/template-favorites/${key}`, undefined, { silent: true })
}

export function removeTemplateFavorite(key: string) {
  return apiClient.delete(path`/template-favorites/${key}`, { silent: true })
}
