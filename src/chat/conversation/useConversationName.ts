import { ref, watch } from 'vue'
import { useRoute, type LocationQuery } from 'vue-router'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { asText } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { workStorage } from '@/core/storage/workStorage'
import { useUserStore } from '@/core/stores/user'
import { draftIdOfAd } from '@/creation/engine/session/sessionCopy'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { isBlankMessage } from '@/creation/engine/session/unsavedWork'
import { draftIdIn } from '@/creation/engine/session/useOpenedDraft'
import { moveOthersToDatabase } from './localCopies'
import { useTaskCardsStore } from './taskCards'

/** Under which id a page's talk is kept. The address has it, too, so that another window finds the same talk. */
export function useConversationName({ draftId, draft, adId, lacksAd }: Creator['work']) {
  const route = useRoute()
  const writeQuery = usePageQuery({ staysInPlace: true })
  const userId = useUserStore().userInfo?.id
  const { pages } = useTaskCardsStore()
  const page = Symbol()
  /** Empty as long as nobody has said anything. */
  const conversationId = ref('')

  function name(id: string): void {
    conversationId.value = id
    pages.set(id, page)
    void moveOthersToDatabase(id)
  }

  function ensureConversationId(): string {
    if (!conversationId.value) name(`conv-${newRequestId()}`)
    return conversationId.value
  }

  const answeredId = ref(lacksAd.value ? draftId.value : '')
  // Whoever only looks at an earlier ad begins no conversation.
  watch(
    () => draft.value.messages.filter((message) => !isBlankMessage(message)).length,
    (count, before) => {
      if (count <= before) return
      ensureConversationId()
      answeredId.value = draftId.value
    },
  )

  /** The merchant may have begun another talk by then, and a new draft is not in the address at once. */
  const isNamedBy = (query: LocationQuery) => draftIdIn(query) === draftId.value
  watch(
    () => isNamedBy(route.query) && conversationId.value,
    (conv) => {
      if (conv) void writeQuery((query) => (isNamedBy(query) ? { ...query, conv } : null))
    },
  )
  // The address of a page that is being left can no longer be written.
  const boundTo = (id: string) => `creator-conv:${userId ?? 0}:${id}`
  const boundToAd = (id: number) => boundTo(draftIdOfAd(id))
  watch([conversationId, draftId], ([id, draft]) => void (id && workStorage().write(boundTo(draft), id)), {
    flush: 'sync',
  })
  // An ad leads to its talk from every window, as long as the talk is about that ad.
  watch(
    [conversationId, adId],
    ([id, ad], [, before]) => {
      if (before) phoneStorage.remove(boundToAd(before))
      if (id && ad) phoneStorage.write(boundToAd(ad), id)
    },
    { flush: 'sync' },
  )

  const bound = adId.value
    ? phoneStorage.read(boundToAd(adId.value))
    : workStorage().read(boundTo(draftId.value))
  const known = asText(route.query.conv) || bound
  if (known) name(known)

  return {
    conversationId,
    ensureConversationId,
    /** Something was said on this page, or before the phone closed it, to the draft that is open. */
    isAnswered: () => answeredId.value === draftId.value,
    /** No other page has opened the same talk since. */
    isNewestPage: () => pages.get(conversationId.value) === page,
  }
}
