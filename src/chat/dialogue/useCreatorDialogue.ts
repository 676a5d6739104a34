import { computed } from 'vue'
import { t } from '@/core/messages/catalog'
import { priced } from '@/core/text/joined'
import { linesOf } from '@/creation/engine/dialogue/textLines'
import { isValidReferenceLink } from '@/creation/engine/dialogue/referenceLink'
import { dialogueStepsFor, isPromotion } from '@/creation/engine/dialogue/steps'
import { itemPriceLabel } from '@/creation/engine/draft/itemPrices'
import { isTypedMenu } from '@/creation/engine/prices/pastedItems'
import { isPriceList, sayPrices } from '@/creation/engine/prices/saidPrices'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { requirementProblem, withRequirement } from './answers'
import type { DialogueOption } from './dialogueOptions'
import { followSources } from './filledWords'
import { plainReply, readTypedReply } from './typedReply'
import { useAnswers } from './useAnswers'
import { useQuestions } from './useQuestions'
import { messageText, useTranscript } from './useTranscript'

/** Before these, a dish with its price may be what the ad is about. */
const PRICES_AND_LATER: readonly string[] = ['price', 'timing', 'style']

/**
 * Asks for the brief of an ad, question by question. Answers are tapped or typed, and all that was said stays in the draft,
 * with what is typed and not yet sent.
 */
export function useCreatorDialogue(creator: Creator) {
  const { work, editing, versions } = creator
  const { draft, step, media, isEmpty, isLocked } = work
  const transcript = useTranscript(creator)
  const questions = useQuestions(creator, transcript)
  const answers = useAnswers(creator, questions, transcript)
  followSources(draft)
  const { record, say, commitMaterials, sendMaterials } = transcript
  const { state, question, issue, reply, dialogue, advance } = questions
  const { options, copy, questionText, refuse, answer, pick } = answers

  const text = computed({
    get: () => state.value.composer,
    set: (typed) => void (dialogue().composer = typed),
  })
  /** Picked and not sent. */
  const pending = computed({
    get: () => state.value.pending,
    set: (picked) => void (dialogue().pending = picked),
  })
  const title = computed(() => messageText(questionText.value))
  /** What the store asks, beside the question about prices. */
  const extra = computed(() => {
    const isAsked = question.value === 'price' && !state.value.pricedTwice
    const products = isAsked ? draft.value.items.filter(({ productId }) => productId) : []
    const prices = products.map((item) => priced(item.name, itemPriceLabel(item, draft.value.currency)))
    if (prices.length === 0) return ''
    return t('creatorFlow.currentPrices', { prices: prices.join(t('creatorFlow.listSeparator')) })
  })

  /** Takes a typed choice as if it had been tapped, in the words that were typed. */
  function choose(option: DialogueOption, typed: string): void {
    const isLabel = plainReply(option.label) === plainReply(typed)
    const alias = isLabel ? undefined : option.aliases?.find((name) => plainReply(name) === plainReply(typed))
    const isTaken = pick(alias ? { ...option, label: alias, variant: undefined } : option)
    if (isTaken || option.prefill) text.value = ''
  }

  /** Dishes and their prices need no one else to understand them, whatever was asked. */
  function takePrices(): boolean {
    const typed = text.value.trim()
    // Also of what was picked for this very message.
    const { items } = answers.effectiveMaterials.value
    if (isLocked.value || !isPriceList({ ...draft.value, items }, state.value, typed)) return false
    if (question.value === 'price') {
      if (answer(typed)) text.value = ''
      return true
    }
    const asked = question.value
    beginChange()
    record(typed, commitMaterials() ?? {})
    sayPrices(draft.value, dialogue(), typed)
    text.value = ''
    advance()
    if (asked && question.value === asked) questions.notice.value = t('creatorChat.stillOpen')
    return true
  }

  function takeMenu(): boolean {
    const typed = text.value.trim()
    if (isLocked.value || !isTypedMenu(draft.value, typed)) return false
    if (answer(typed)) text.value = ''
    return true
  }

  /** What is said to a finished ad begins its next version. */
  function beginChange(): void {
    editing.backToBrief()
    if (media.value.length > 0 && versions.adjust()) dialogue().current = ''
  }

  /** What the phone understands by itself: greetings, choices, and "as you say". */
  function readReply(): boolean {
    const isAsking = media.value.length === 0 && !isEmpty.value && step.value !== 'review'
    const read = readTypedReply(text.value, isAsking ? question.value : '', options.value)
    if (!read) {
      if (isAsking && question.value === 'content') return takeMenu()
      return (!isAsking || PRICES_AND_LATER.includes(question.value)) && takePrices()
    }
    issue.value = ''
    reply.value = ''
    if (read.kind === 'greeting') {
      reply.value = t('creatorChat.greeting')
      // Where nothing is asked, it would only keep the ad from being made or published.
      if (!isAsking) text.value = ''
    } else if (read.kind === 'reject') refuse({ key: `creatorChat.${read.reason}` })
    else {
      const option = options.value[read.index]
      if (option) choose(option, text.value)
    }
    return true
  }

  /** A link to what the ad is to look like, words about it, or a link and then words. */
  function takeReference(): boolean {
    const typed = text.value.trim()
    const [, link = '', words = ''] = /^([^\s，、。；]+)[\s，、。；]*(.*)$/s.exec(typed) ?? []
    const isLink = isValidReferenceLink(link)
    const notes = isLink ? words : typed
    if (!isLink && !draft.value.reference && !state.value.referenceLink)
      return refuse({ key: 'creatorFlow.referenceInvalid' })
    const own = dialogue()
    if (isLink) {
      own.referenceLink = link
      draft.value.reference = ''
    }
    // Another link with words of its own begins anew.
    own.referenceNotes = withRequirement(isLink && notes ? '' : own.referenceNotes, notes)
    record(typed, commitMaterials() ?? {})
    text.value = ''
    issue.value = ''
    return true
  }

  function referenceNext(): void {
    if (isLocked.value || (text.value.trim() && !takeReference())) return
    const { referenceLink, referenceNotes } = state.value
    if (!draft.value.reference) {
      if (!isValidReferenceLink(referenceLink)) return void refuse({ key: 'creatorFlow.referenceInvalid' })
      if (!referenceNotes.trim()) return void refuse({ key: 'creatorFlow.referenceNotesRequired' })
    }
    advance()
  }

  /** What answers no question is a wish of its own. */
  function addRequirement(typed: string): boolean {
    const { requirements } = draft.value
    const problem = requirementProblem(requirements, typed)
    if (problem) return refuse(problem)
    record(typed, commitMaterials() ?? {})
    draft.value.requirements = withRequirement(requirements, typed)
    text.value = ''
    return true
  }

  /** The first thing that is said begins the talk. */
  function open(typed: string): void {
    if (typed ? !addRequirement(typed) : !sendMaterials()) return
    if (editing.chooseMode(draft.value.outputType)) advance()
  }

  function send(): void {
    const typed = text.value.trim()
    if (isLocked.value || !(typed || state.value.pending)) return
    reply.value = ''
    if (typed) issue.value = ''
    if (typed && readReply()) return

    beginChange()
    if (step.value === 'intent' && questions.canResume.value) questions.resume()
    if (step.value === 'intent') return open(typed)
    if (typed && question.value === 'reference') return void takeReference()
    if (typed && question.value) {
      if (answer(typed)) text.value = ''
      return
    }
    if (typed ? addRequirement(typed) : sendMaterials() && !question.value) advance()
    if (typed && !text.value) dialogue().laterWishes = [...(state.value.laterWishes ?? []), ...linesOf(typed)]
  }

  return {
    state,
    text,
    pending,
    question,
    options,
    copy,
    questionText,
    title,
    extra,
    issue,
    reply,
    notice: questions.notice,
    canResume: questions.canResume,
    promotion: computed(() => isPromotion(draft.value)),
    priceDraft: answers.priceDraft,
    effectiveMaterials: answers.effectiveMaterials,
    steps: computed(() => dialogueStepsFor(draft.value)),
    messageText,
    record,
    say,
    commitMaterials,
    sendMaterials,
    start: questions.start,
    resume: questions.resume,
    edit: questions.edit,
    back: questions.back,
    advance,
    answer,
    pick,
    readReply,
    send,
    referenceNext,
    selectPriceMode: answers.selectPriceMode,
    fillPrice: answers.fillPrice,
    updatePriceDraftText: answers.updatePriceDraftText,
    submitPrice: answers.submitPrice,
  }
}

export type CreatorDialogue = ReturnType<typeof useCreatorDialogue>
