import { useCreatorConversation, type CreatorConversation } from '@/chat/conversation/useCreatorConversation'
import { useCreatorDialogue } from '@/chat/dialogue/useCreatorDialogue'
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
  }
}

export type TalkPhone = Awaited<ReturnType<typeof startTalkPhone>>
