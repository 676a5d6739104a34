import { useCreatorConversation, type CreatorConversation } from '@/chat/conversation/useCreatorConversation'
import { useCreatorDialogue } from '@/chat/dialogue/useCreatorDialogue'
import { queryOfConversation } from '@/chat/conversation/localCopies'
import { useUserStore } from '@/core/stores/user'
import { startCreatorPhone } from '../creation/creatorPhone'

/** The same phone, with the talk open in which ads are ordered. */
export async function startTalkPhone() {
  let conversation: CreatorConversation | null = null
  const phone = await startCreatorPhone((creator) => {
    useCreatorDialogue(creator)
    conversation = useCreatorConversation(creator)
  })
  return {
    ...phone,
    conversation() {
      if (!conversation || phone.stage() !== 'open') throw new Error('no talk is open')
      return conversation
    },
    /** The app was closed, and the merchant finds a talk in the history of the next one. */
    async findAgain(id: string): Promise<void> {
      window.dispatchEvent(new Event('pagehide'))
      const query = await queryOfConversation(useUserStore().userInfo?.id, id)
      window.sessionStorage.clear()
      await phone.reload(`/create/ai?${new URLSearchParams(query).toString()}`)
    },
  }
}

export type TalkPhone = Awaited<ReturnType<typeof startTalkPhone>>
