import { listGeneratedMedia } from '@/ads/adContent'
import type { Ad } from '@/core/api/adRecord'
import { formatRelativeTime } from '@/core/format/time'
import { optimizedImageUrl } from '@/core/media/imageUrl'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { parseCreationDraft } from '@/creation/engine/draft/creationDraft'
import type { ConversationSummary } from '../conversation/conversation'
import { conversationTitle } from '../conversation/conversationTitle'

/** An earlier creation: a conversation, or an ad that was made before there were any. */
export interface CreatorRecord {
  key: string
  title: string
  /** How far it came, and when that was. */
  meta: string
  coverUrl: string
  conversationId: string
  /** Of an ad without a conversation. */
  ad?: Ad
}

const STATUSES = {
  generating: 'creatorSession.generating',
  generated: 'creatorSession.generated',
  failed: 'creatorFlow.taskCardStatusFailed',
  draft: 'creatorSession.draft',
} as const

function statusOfAd(ad: Ad): keyof typeof STATUSES {
  if (listGeneratedMedia(ad).length > 0) return 'generated'
  return ad.latestGenStatus === 'pending' || ad.latestGenStatus === 'processing' ? 'generating' : 'draft'
}

const coverOfAd = (ad: Ad) =>
  statusOfAd(ad) === 'generated' ? optimizedImageUrl(ad.coverUrl, 'thumb-sm') : ''

/** `ad` is what it is saved as: of that, only the phone knows that it belongs to the conversation. */
export function recordOfConversation(summary: ConversationSummary, ad?: Ad): CreatorRecord {
  const { conversationId, title, taskCount, updatedAt, coverUrl } = summary
  const status = ad && taskCount === 0 ? statusOfAd(ad) : summary.status
  return {
    key: `conv:${conversationId}`,
    conversationId,
    title: title || t('creatorSession.untitled'),
    meta: joined(
      t(STATUSES[status]),
      taskCount > 0 && t('creatorSession.taskSummary', { n: taskCount }, taskCount),
      formatRelativeTime(updatedAt),
    ),
    coverUrl: optimizedImageUrl(coverUrl, 'thumb-sm') || (ad ? coverOfAd(ad) : ''),
  }
}

/** Null for what was not made by talking. */
export function recordOfAd(ad: Ad): CreatorRecord | null {
  const draft = parseCreationDraft(ad)
  if (draft?.method !== 'ai') return null
  return {
    key: `ad:${ad.id}`,
    conversationId: '',
    ad,
    title: conversationTitle(ad.name ?? '', draft) || t('creatorSession.untitled'),
    meta: joined(t(STATUSES[statusOfAd(ad)]), formatRelativeTime(ad.updatedAt || ad.createdAt)),
    coverUrl: coverOfAd(ad),
  }
}
