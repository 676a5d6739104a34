import { t } from '@/core/messages/catalog'
import type { DialogueState } from '@/creation/engine/dialogue/dialogueState'

export interface ComposerPlace {
  question: DialogueState['current']
  /** Of the question. */
  title: string
  hasStarted: boolean
  /** A finished ad is on the page. */
  hasResult: boolean
}

/** What the merchant's next words will be: the field's name, and an example in it. */
export function composerTexts({ question, title, hasStarted, hasResult }: ComposerPlace): {
  label: string
  example: string
} {
  if (hasResult) return { label: t('creatorFlow.reviseComposer'), example: t('creatorFlow.p_revise') }
  if (!hasStarted) return { label: t('creator.describeIdea'), example: t('creator.idea') }
  if (question === 'reference')
    return { label: t('creatorFlow.answeringReference'), example: t('creatorFlow.p_reference') }
  if (question)
    return { label: t('creatorFlow.answering', { question: title }), example: t(`creatorFlow.p_${question}`) }
  return { label: t('creatorFlow.reviewComposer'), example: t('creatorFlow.p_review') }
}
