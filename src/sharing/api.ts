import { apiClient } from '@/core/http/client'
import { errorReason, isHttpNotFound } from '@/core/http/errors'
import { path } from '@/core/http/path'
import type { LocaleCode } from '@/core/messages/catalog'
import { readShareFile, readShareItems, readSharePoster } from './records'
import type { SharedTemplate } from './target'

// The service renders a file when it is first asked for.
const patient = { silent: true, timeout: 100_000 }

/** Which media of an ad may be shared, as the ad stands now. */
export async function getShareItems(adId: number) {
  const { data } = await apiClient.get(path`/ads/${adId}/share-items`, patient)
  return readShareItems(data)
}

export interface ShareFileQuery {
  version: string
  index: number
  /** The marked copy of an image, or a cover poster with words in `lang`. */
  kind: 'watermark' | 'poster'
  lang?: LocaleCode
}

export async function getShareFile(adId: number, query: ShareFileQuery) {
  const { data } = await apiClient.get(path`/ads/${adId}/share-file`, { ...patient, params: { ...query } })
  return readShareFile(data)
}

export async function getTemplateSharePoster({ templateKey, orientation }: SharedTemplate, lang: LocaleCode) {
  const params = { orientation, lang }
  const { data } = await apiClient.get(path`/template-share-posters/${templateKey}`, { ...patient, params })
  return readSharePoster(data)
}

const CHANGES = ['work_not_shareable', 'not_latest_version', 'no_media', 'version_changed']

/** Whether the ad has changed, sharing it is not offered at all, or the call just failed (the empty text). */
export function classifyShareError(error: unknown): 'version_changed' | 'unsupported' | '' {
  if (isHttpNotFound(error)) return 'unsupported'
  const { code } = Object(error) as { code?: unknown }
  const isChange = code === 404 || (code === 409 && CHANGES.includes(errorReason(error)))
  return isChange ? 'version_changed' : ''
}

export function posterErrorReason(error: unknown): 'template_unavailable' | 'share_unavailable' | '' {
  const reason = errorReason(error)
  return reason === 'template_unavailable' || reason === 'share_unavailable' ? reason : ''
}
