import { asRecord, asText } from '@/core/records'
import type { ShareMediaKind } from './target'

/** One medium of an ad that the service lets out. */
export interface ShareItem {
  /** Its place in the service's own list, by which the service knows it. */
  index: number
  type: ShareMediaKind
  url: string
  /** May be empty. */
  mime: string
  /** Bytes; -1 when the service does not say. */
  size: number
}

export interface ShareItems {
  /** Changes with the ad's media. */
  version: string
  attribution: 'ai' | 'app'
  items: ShareItem[]
}

export interface RenderedFile {
  url: string
  mime: string
  sha256: string
  width?: number
  height?: number
}

export interface ShareFile {
  file: RenderedFile | null
  /** It cannot be rendered now, or never from this medium. */
  reason?: 'share_unavailable' | 'source_unusable'
}

export interface SharePoster {
  link: string | null
  poster: Required<RenderedFile> | null
  /** The template has no cover, or the poster cannot be rendered now. */
  reason?: 'no_cover' | 'share_unavailable'
}

function asWebAddress(value: unknown): string {
  const text = asText(value).trim()
  return /^https?:\/\/\S+$/i.test(text) ? text : ''
}

const asPositive = (value: unknown) =>
  typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : undefined

const oneOf = <T extends string>(value: unknown, known: readonly T[]) => known.find((one) => one === value)

function readItem(value: unknown, index: number): ShareItem[] {
  const entry = asRecord(value)
  const type = oneOf(entry.type, ['image', 'video'])
  const url = asWebAddress(entry.url)
  if (!type || !url) return []
  const isSize = typeof entry.size === 'number' && Number.isFinite(entry.size) && entry.size >= 0
  return [
    {
      index,
      type,
      url,
      mime: asText(entry.mime).trim().toLowerCase(),
      size: isSize ? Number(entry.size) : -1,
    },
  ]
}

export function readShareItems(data: unknown): ShareItems {
  const { version, attribution, items } = asRecord(data)
  return {
    version: asText(version).trim(),
    attribution: attribution === 'ai' ? 'ai' : 'app',
    items: Array.isArray(items) ? items.flatMap(readItem) : [],
  }
}

export function readShareFile(data: unknown): ShareFile {
  const { file, reason } = asRecord(data)
  const { url, mime, sha256, width, height } = asRecord(file)
  const address = asWebAddress(url)
  if (!address) return { file: null, reason: oneOf(reason, ['share_unavailable', 'source_unusable']) }
  return {
    file: {
      url: address,
      mime: asText(mime).trim().toLowerCase() || 'image/png',
      sha256: asText(sha256).trim(),
      width: asPositive(width),
      height: asPositive(height),
    },
  }
}

export function readSharePoster(data: unknown): SharePoster {
  const { link, poster, reason } = asRecord(data)
  const { url, mime, sha256, width, height } = asRecord(poster)
  // The phone's own part loads whatever it is given, so nothing but a web address may get there.
  const address = asWebAddress(url)
  return {
    link: asWebAddress(link) || null,
    poster: address
      ? {
          url: address,
          mime: asText(mime).trim() || 'image/png',
          sha256: asText(sha256).trim(),
          width: asPositive(width) ?? 1080,
          height: asPositive(height) ?? 1350,
        }
      : null,
    reason: oneOf(reason, ['no_cover', 'share_unavailable']),
  }
}
