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
  const taskCount = tasks.length
  return { conversationId, title, status: 'draft', taskCount, updatedAt, coverUrl: '', adIds: [] }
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
  const hasFailed = ({ state }: (typeof lists)[number]) => state.value === 'failed'

  const copies = shallowRef<readonly ConversationCopy[]>([])
  const begin = latestWins()
  async function readCopies(): Promise<void> {
    const isCurrent = begin()
    const found = await readLocalConversations(useUserStore().userInfo?.id)
    if (isCurrent()) copies.value = found
  }

  /** With what only this phone knows: as which ad a conversation is saved, and those that the service has not heard of. */
  const others = computed(() => {
    const listed = conversations.rows.value
    const isListed = ({ conversationId: id }: ConversationCopy) => listed.some((row) => row.id === id)
    const isOfStore = (copy: ConversationCopy) => !storeId() || !copy.storeId || copy.storeId === storeId()
    const isUnheard = (copy: ConversationCopy) => copy.revision === 0 || hasFailed(conversations)
    const missing = copies.value.filter((copy) => isUnheard(copy) && !isListed(copy) && isOfStore(copy))
    return [...missing.map(summaryOf), ...listed]
      .filter(({ conversationId }) => conversationId !== current().conversationId)
      .map((row) => {
        const { adId = 0 } = copies.value.find((copy) => copy.conversationId === row.conversationId) ?? {}
        return { ...row, adIds: [...row.adIds, adId] }
      })
  })

  const rows = computed((): CreatorRecord[] => {
    const talks = others.value.map((row) => {
      const ad = ads.rows.value.find(({ id }) => row.adIds.includes(id))
      return recordOfConversation(row, row.taskCount > 0 ? undefined : ad)
    })
    // Which ads have no conversation is known once all of those are there.
    if (conversations.hasMore.value) return talks
    const known = new Set([...current().adIds, ...others.value.flatMap((row) => row.adIds)])
    const own = ads.rows.value.filter(({ id }) => !known.has(id)).map(recordOfAd)
    return [...talks, ...own.filter((row) => row !== null)]
  })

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
