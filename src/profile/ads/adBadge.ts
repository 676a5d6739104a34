import { currentCreation, listGeneratedMedia } from '@/ads/adContent'
import { adPlayback } from '@/ads/adPlayback'
import { workStatusLabel } from '@/ads/playbackStatus'
import { parseContentData, type Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { asRecord } from '@/core/records'

const AD_STATUS_KEYS = new Map<string | undefined, string>([
  ['draft', 'ad.draft'],
  ['reviewing', 'ad.reviewing'],
  ['approved', 'ad.approved'],
  ['published', 'ad.published'],
  ['expired', 'ad.expired'],
  ['offline', 'me.workWithdrawn'],
  ['rejected', 'me.rejected'],
])

const GENERATION_KEYS = new Map<string | undefined, string>([
  ['pending', 'ad.generating'],
  ['processing', 'ad.generating'],
  ['failed', 'ad.generateFail'],
])

function adStatusKey(ad: Ad): string {
  if (ad.status === 'draft') {
    const generation = currentCreation(ad) && GENERATION_KEYS.get(ad.latestGenStatus)
    if (generation) return generation
    const { version, media } = asRecord(parseContentData(ad).creationUpload)
    const isUploaded = version === 2 && !!asRecord(media).url
    if (isUploaded || listGeneratedMedia(ad).length) return 'creatorFlow.notPublished'
  }
  return AD_STATUS_KEYS.get(ad.status) ?? 'me.unknownStatus'
}

export interface AdBadge {
  text: string
  /** It plays, or is about to. */
  live: boolean
  /** There is nothing to see of it yet. */
  generating: boolean
}

/** What a merchant wants to know of an ad at a glance. */
export function adStatusBadge(ad: Ad): AdBadge {
  const key = adStatusKey(ad)
  const playback = adPlayback(ad)
  const hasGeneration = key === 'ad.generating' || key === 'ad.generateFail'
  const playing = hasGeneration ? null : workStatusLabel(ad)
  return {
    text: playing?.label ?? t(key),
    live: playing ? playing.tone === 'success' : ad.status === 'published' && !playback,
    generating: key === 'ad.generating',
  }
}
