import { computed, ref, watch } from 'vue'
import { showToast } from 'vant'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { nextDialogueStep } from '@/creation/engine/dialogue/steps'
import type { CreationDraft, DraftMessage } from '@/creation/engine/draft/creationDraft'
import { derivationKind } from '@/creation/engine/draft/derivation'
import { draftOutputCount } from '@/creation/engine/draft/outputs'
import { useCreatorDraft } from '@/creation/engine/session/useCreatorDraft'
import type { DraftOnPage } from '@/creation/engine/session/useOpenedDraft'
import { useTemplateCreation } from '@/creation/template/useTemplateCreation'
import type { CreatorTaskEntry } from '../conversation/taskCard'
import { useCreatorConversation } from '../conversation/useCreatorConversation'
import { sentMaterials } from '../dialogue/messageMaterials'
import { useCreatorDialogue } from '../dialogue/useCreatorDialogue'
import { useUnderstanding } from '../semantic/useUnderstanding'
import { useReferenceImage } from './useReferenceImage'

/** An ad that is made by talking, from the first question to the result. */
export function useStudio(opened: DraftOnPage) {
  const reference = useReferenceImage()
  const isUploadingMaterials = ref(false)
  const creator = useCreatorDraft(opened, {
    isWorking: () => reference.isReading.value || isUploadingMaterials.value,
  })
  const { work, generation, versions } = creator
  const { draft } = work
  const dialogue = useCreatorDialogue(creator)
  const { semantic, send } = useUnderstanding(creator, dialogue)
  const conversation = useCreatorConversation(creator)
  const { tasks, activeWaitBatchId } = conversation

  const view = computed(() => {
    if (conversation.stage.value !== 'open') return conversation.stage.value
    if (generation.isGenerating.value || activeWaitBatchId.value) return 'generating'
    if (semantic.active.value) return 'understanding'
    if (work.media.value.length > 0) return 'result'
    if (work.isEmpty.value) return 'empty'
    if (work.step.value === 'intent' && tasks.value.length === 0) return 'start'
    if (dialogue.question.value === 'reference') return 'reference'
    return dialogue.question.value ? 'question' : 'review'
  })

  /** Also while something is being understood, which every change would end. */
  const isPageLocked = computed(() => work.isLocked.value || semantic.active.value)
  /** All that was said, with what is being understood. */
  const messages = computed<readonly DraftMessage[]>(() => {
    if (!semantic.active.value) return draft.value.messages
    const { pending } = dialogue.state.value
    const said = { role: 'user', text: semantic.message.value, at: '' } as const
    return [...draft.value.messages, { ...said, ...(pending && sentMaterials(pending)) }]
  })

  const begun = { adId: opened.adId, view: view.value, count: opened.draft.messages.length }
  /** An earlier creation, to which nothing was added yet. */
  const isRestored = computed(
    () =>
      begun.adId > 0 &&
      begun.adId === work.adId.value &&
      begun.view === view.value &&
      begun.count === draft.value.messages.length,
  )

  const template = useTemplateCreation(creator, {
    touched: () => true,
    checkProducts: () =>
      view.value === 'review' || (view.value === 'question' && dialogue.question.value === 'price'),
    afterDerive: dialogue.advance,
  })

  async function generate(): Promise<void> {
    // Something that was answered may be open again, such as the price of a product that has none any more.
    if (nextDialogueStep(draft.value)) dialogue.advance()
    // What comes after a card stands below it as the next one.
    else if (draftOutputCount(draft.value) === 1 && tasks.value.length === 0) await template.generate()
    else if (template.canGenerate.value) await conversation.dispatchBatch()
  }

  /** Begins the next version of a result, from an earlier one's brief if there is one. */
  function startRevision(earlier?: CreationDraft): boolean {
    if (!versions.adjust(earlier)) return false
    dialogue.advance()
    return true
  }

  if (opened.isToChange && !conversation.conversationId.value) startRevision()
  else if (opened.isToChange) {
    // The talk about the ad comes first.
    const stopWaiting = watch(conversation.stage, (stage) => {
      if (stage === 'loading') return
      stopWaiting()
      startRevision()
    })
  }

  function backToBrief(): void {
    if (creator.editing.backToBrief()) dialogue.advance()
  }

  /** Goes on from the brief of a card. */
  function loadTaskBrief(card: CreatorTaskEntry): boolean {
    if (work.media.value.length > 0) versions.adjust()
    else creator.editing.backToBrief()
    if (!conversation.loadTaskBrief(card)) return false
    dialogue.advance()
    showToast(t('creatorFlow.taskCardAppliedDraft'))
    return true
  }

  const beginRetry = latestWins()
  /** Orders a failed card once more. True when its brief is there in place of that, as its products have changed. */
  async function retryCard(card: CreatorTaskEntry): Promise<boolean> {
    const isCurrent = beginRetry()
    return (await conversation.retryCard(card.localId)) && isCurrent() && loadTaskBrief(card)
  }

  async function keepPrevious(): Promise<void> {
    const isOriginal = derivationKind(draft.value) !== null
    const hasCarried = await versions.returnToParent()
    if (hasCarried) showToast(t(isOriginal ? 'creatorFlow.keptOriginal' : 'creatorFlow.keptPrevious'))
  }

  async function takeReference(file: File): Promise<void> {
    if (work.isLocked.value) return
    const asked = draft.value
    dialogue.issue.value = ''
    const read = await reference.read(file, () => draft.value === asked)
    if (read.problem) dialogue.issue.value = read.problem
    if (!read.file) return
    await creator.editing.upload([read.file], true)
    if (!work.problem.value && asked.dialogue) asked.dialogue.referenceLink = ''
  }

  return {
    creator,
    dialogue,
    semantic,
    conversation,
    template,
    view,
    isPageLocked,
    messages,
    isRestored,
    isReadingReference: reference.isReading,
    isUploadingMaterials,
    send,
    generate,
    startRevision,
    backToBrief,
    loadTaskBrief,
    retryCard,
    keepPrevious,
    takeReference,
  }
}

export type Studio = ReturnType<typeof useStudio>
