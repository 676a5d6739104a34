import { parseContentData, type Ad } from '@/core/api/adRecord'
import type { MediaItem } from '@/core/media/mediaItem'
import { asRecord } from '@/core/records'

/** A picture or film that a merchant brought along. */
export interface UploadMedia {
  kind: 'image' | 'video'
  url: string
  /** Pixels. */
  width: number
  height: number
  /** Whole seconds; 0 for a picture. */
  duration: number
}

/** What an uploaded work was made of. */
export interface CreationUploadRecord {
  version: 2
  media: UploadMedia
  /** The work that it replaces; 0 for a first upload. */
  parentAdId: number
  revision: number
}

const numberOr = (value: unknown, fallback: number) => (Number.isFinite(value) ? Number(value) : fallback)

export function readUploadMedia(value: unknown): UploadMedia | null {
  const { kind, url, width, height, duration } = asRecord(value)
  if ((kind !== 'image' && kind !== 'video') || typeof url !== 'string' || !url) return null
  return {
    kind,
    url,
    width: numberOr(width, 0),
    height: numberOr(height, 0),
    duration: numberOr(duration, 0),
  }
}

/** Null for a work that came about otherwise, and for uploads of earlier releases. */
export function readUpload(work: Pick<Ad, 'adType' | 'contentData'>): CreationUploadRecord | null {
  const { version, media: stored, parentAdId, revision } = asRecord(parseContentData(work).creationUpload)
  const media = readUploadMedia(stored)
  if (work.adType !== 'upload' || version !== 2 || !media) return null
  return { version, media, parentAdId: numberOr(parentAdId, 0), revision: numberOr(revision, 1) }
}

export function asMediaItem({ kind, duration, ...medium }: UploadMedia): MediaItem {
  return { type: kind, ...medium, ...(kind === 'video' ? { duration } : {}) }
}
