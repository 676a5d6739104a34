import { computed } from 'vue'
import { listAds } from '@/core/api/ads'
import { usePagedList } from '@/core/async/usePagedList'
import { listConversations } from '../conversation/conversation'
import { recordOfAd, recordOfConversation, type CreatorRecord } from './records'

/** What the merchant is in just now. */
export interface CurrentTalk {
  title: string
  conversationId: string
  /** Its own ad and those of its cards. */
  adIds: readonly number[]
}

/** All earlier creations of a store, the conversations first. */
export function useCreatorRecords(storeId: () => number, current: () => CurrentTalk) {
  const ofStore = () => (storeId() ? { storeId: storeId() } : {})
  const conversations = usePagedList(async (page) => {
    const { data } = await listConversations({ ...page, ...ofStore() })
    return { data: { ...data, list: data.list.map((row) => ({ ...row, id: row.conversationId })) } }
  })
  const ads = usePagedList((page) => listAds({ ...page, ...ofStore(), source: 'ai' }, { silent: true }))
  const lists = [conversations, ads]

  const rows = computed((): CreatorRecord[] => {
    const { conversationId, adIds } = current()
    const others = conversations.rows.value.filter((row) => row.conversationId !== conversationId)
    const talks = others.map(recordOfConversation)
    // Which ads have no conversation is known once all of those are there.
    if (conversations.hasMore.value) return talks
    const known = new Set([...adIds, ...others.flatMap((row) => row.adIds)])
    const own = ads.rows.value.filter(({ id }) => !known.has(id)).map(recordOfAd)
    return [...talks, ...own.filter((row) => row !== null)]
  })

  const hasFailed = ({ state }: (typeof lists)[number]) => state.value === 'failed'
  async function loadMore(): Promise<void> {
    const failed = lists.filter(hasFailed)
    const next = conversations.hasMore.value ? conversations : ads
    await Promise.all((failed.length > 0 ? failed : [next]).map((list) => list.loadMore()))
  }

  return {
    rows,
    hasMore: computed(() => lists.some(({ hasMore }) => hasMore.value)),
    isLoading: computed(() => lists.some(({ isLoading }) => isLoading.value)),
    state: computed(() => (lists.some(hasFailed) ? 'failed' : ads.state.value)),
    /** Nobody knows of any conversation, whatever else is listed. */
    isUnread: computed(() => hasFailed(conversations) && conversations.rows.value.length === 0),
    loadMore,
    open: () => lists.forEach((list) => void list.reload(0)),
    clear: () => lists.forEach((list) => list.clear()),
  }
}
