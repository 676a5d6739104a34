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

type Progress = Pick<ConversationSummary, 'status' | 'coverUrl'>

function progressOf({ latestGenStatus, coverUrl = '', ...ad }: Ad): Progress {
  if (listGeneratedMedia(ad).length > 0) return { status: 'generated', coverUrl }
  const isRunning = latestGenStatus === 'pending' || latestGenStatus === 'processing'
  return { status: isRunning ? 'generating' : 'draft', coverUrl: '' }
}

/** `ad` is given where it is all that came of the conversation. */
export function recordOfConversation(summary: ConversationSummary, ad?: Ad): CreatorRecord {
  const { conversationId, title, taskCount, updatedAt } = summary
  const { status, coverUrl } = ad ? progressOf(ad) : summary
  return {
    key: `conv:${conversationId}`,
    conversationId,
    title: title || t('creatorSession.untitled'),
    meta: joined(
      t(STATUSES[status]),
      taskCount > 0 && t('creatorSession.taskSummary', { n: taskCount }, taskCount),
      formatRelativeTime(updatedAt),
    ),
    coverUrl: optimizedImageUrl(coverUrl, 'thumb-sm'),
  }
}

/** Null for what was not made by talking. */
export function recordOfAd(ad: Ad): CreatorRecord | null {
  const draft = parseCreationDraft(ad)
  if (draft?.method !== 'ai') return null
  const { status, coverUrl } = progressOf(ad)
  return {
    key: `ad:${ad.id}`,
    conversationId: '',
    ad,
    title: conversationTitle(ad.name ?? '', draft) || t('creatorSession.untitled'),
    meta: joined(t(STATUSES[status]), formatRelativeTime(ad.updatedAt || ad.createdAt)),
    coverUrl: optimizedImageUrl(coverUrl, 'thumb-sm'),
  }
}
