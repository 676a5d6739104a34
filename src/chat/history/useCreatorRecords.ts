import { computed, shallowRef } from 'vue'
import { listAds } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import { usePagedList } from '@/core/async/usePagedList'
import { useUserStore } from '@/core/stores/user'
import { listConversations, type ConversationSummary } from '../conversation/conversation'
import { readLocalConversations, type ConversationCopy } from '../conversation/localCopies'
import { recordOfAd, recordOfConversation, type CreatorRecord } from './records'

/** What the merchant is in just now. */
export interface CurrentTalk {
  title: string
  conversationId: string
  /** Its own ad and those of its cards. */
  adIds: readonly number[]
}

function summaryOf({ conversationId, title, tasks, updatedAt }: ConversationCopy): ConversationSummary {
  const known = { conversationId, title, updatedAt, coverUrl: '', adIds: [] }
  return { ...known, status: 'draft', taskCount: tasks.length }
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
  const copies = shallowRef<ReadonlyMap<string, ConversationCopy>>(new Map())
  const begin = latestWins()
  async function readCopies(): Promise<void> {
    const isCurrent = begin()
    const found = await readLocalConversations(useUserStore().userInfo?.id)
    if (isCurrent()) copies.value = new Map(found.map((copy) => [copy.conversationId, copy]))
  }

  /** The app may have been closed before the service heard of a conversation. */
  const unheard = computed(() => {
    const listed = new Set(conversations.rows.value.map((row) => row.conversationId))
    const isOfStore = (copy: ConversationCopy) => [0, copy.storeId].includes(storeId()) || !copy.storeId
    return [...copies.value.values()]
      .filter((copy) => copy.revision === 0 && !listed.has(copy.conversationId) && isOfStore(copy))
      .map(summaryOf)
  })

  const rows = computed((): CreatorRecord[] => {
    const { conversationId, adIds } = current()
    const all = [...unheard.value, ...conversations.rows.value]
    const others = all.filter((row) => row.conversationId !== conversationId)
    const adIdOf = (row: ConversationSummary) => copies.value.get(row.conversationId)?.adId
    const talks = others.map((row) =>
      recordOfConversation(
        row,
        ads.rows.value.find(({ id }) => id === adIdOf(row)),
      ),
    )
    // Which ads have no conversation is known once all of those are there.
    if (conversations.hasMore.value) return talks
    const known = new Set([...adIds, ...others.flatMap((row) => [...row.adIds, adIdOf(row)])])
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
    open() {
      void readCopies()
      lists.forEach((list) => void list.reload(0))
    },
    clear: () => lists.forEach((list) => list.clear()),
  }
}
