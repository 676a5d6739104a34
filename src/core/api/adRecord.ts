import { asRecord, fromJson, hasId, readAsIs, readEach } from '@/core/records'
import { trimmed } from '@/core/text/trimmed'

/** How many characters the name of a work may have. */
export const AD_NAME_MAX = 100

/** One medium that the service keeps for a work. */
export interface AdAsset {
  id: number
  adId: number
  type: 'image' | 'video' | (string & {})
  url: string
  /** Seconds, of a video. */
  duration?: number
  sortOrder?: number
}

/** One version of a work, as the service sends it. */
export interface Ad {
  id: number
  name: string
  code?: string
  status?: string
  adType?: 'classic' | 'template_image' | 'upload' | 'character' | 'task_copy' | (string & {})
  /** 0 or absent for a work without a store. */
  storeId?: number
  /** Width, a colon, height: "9:16", and pixels for an upload. */
  aspectRatio?: string
  templateId?: number
  templateKey?: string
  templateRevision?: number
  /** A record or the JSON text of one: read it with `adTemplateData`. */
  templateData?: unknown
  /** A record or the JSON text of one: read it with `parseContentData`. */
  contentData?: unknown
  assets?: readonly AdAsset[]
  coverUrl?: string
  createdAt?: string
  updatedAt?: string
  publishedAt?: string
  deletedAt?: string
  versionNo?: number
  versionCount?: number
  liveScheduleCount?: number
  editVersion?: number
  /** "pending" and "processing" while a generation runs. */
  latestGenStatus?: 'pending' | 'processing' | 'failed' | (string & {})
  /** Which displays use it: read it with `adPlayback`. */
  playback?: unknown
  /** The same in an older form: read it with `adSchedules`. */
  schedules?: unknown
}

export function readAdRecord(value: unknown): Ad | null {
  return hasId(value) ? tidyAd(value as Ad) : null
}

/** The work without assets that do not read, and without a name that nobody can see. */
export function tidyAd(ad: Ad): Ad {
  const name = trimmed(ad.name ?? '') && ad.name
  return { ...ad, name, ...(ad.assets && { assets: readEach(ad.assets, readAsIs<AdAsset>) }) }
}

/** What a work was made of. It arrives as a record or as the JSON text of one; anything else reads as empty. */
export function parseContentData(work: Pick<Ad, 'contentData'> | null | undefined): Record<string, unknown> {
  return asRecord(fromJson(work?.contentData))
}
