import { t } from '@/core/messages/catalog'
import type { DialogueAdvice, DialogueStep } from '@/creation/engine/dialogue/dialogueState'
import { dropSentMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import { nextDialogueStep } from '@/creation/engine/dialogue/steps'
import { saysTerms } from '@/creation/engine/prices/priceWords'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { materialName, sentMaterials } from '../dialogue/messageMaterials'
import { plainReply } from '../dialogue/typedReply'
import type { CreatorDialogue } from '../dialogue/useCreatorDialogue'
import { calledOff, type SemanticProposal } from './semanticPatch'
import type { SemanticContext, SemanticStep } from './semanticRequest'
import { filterSemanticSuggestions, type SemanticAnswer } from './understanding'
import { useSemanticAssist } from './useSemanticAssist'

const STYLE_IDEAS = [1, 2, 3, 4, 5, 6, 7, 8]
const MAX_STYLES = 4

/** The questions as the proposal names them. */
const fieldNames: Readonly<Record<DialogueStep, string>> = {
  scene: 'creatorSemantic.fields.scene',
  theme: 'creatorSemantic.fields.theme',
  holidayMode: 'creatorSemantic.fields.holidayMode',
  content: 'creatorSemantic.fields.content',
  price: 'creatorSemantic.fields.priceText',
  timing: 'creatorSemantic.fields.timing',
  style: 'creatorSemantic.fields.style',
  assets: 'creatorSemantic.fields.assetsChoice',
}

/** Lets the merchant say in the talk whatever they like, in their own words. */
export function useUnderstanding(creator: Creator, talk: CreatorDialogue) {
  const { work, editing, generation, versions } = creator
  const { draft, media, isLocked } = work
  const { text, question, options, state, messageText } = talk
  const isResult = () => media.value.length > 0
  const isBeginning = () =>
    !isResult() && work.step.value === 'intent' && !question.value && !state.value.sceneConfirmed
  /** Nothing is asked: the words change a finished ad, or a whole brief. */
  const isAdjusting = () => isResult() || (work.step.value === 'review' && !question.value)
  /** A wish changes no price and no date and takes out no dish, so words that do are none unless the merchant wants it. */
  const mayBeDirect = () =>
    !isAdjusting() || !(saysTerms(text.value) || calledOff(draft.value, text.value).length > 0)
  const step = (): SemanticStep =>
    isResult() || question.value === '' || question.value === 'reference' ? 'welcome' : question.value

  function eligible(): boolean {
    if (draft.value.method !== 'ai' || isLocked.value) return false
    return step() !== 'welcome' || isBeginning() || isAdjusting()
  }

  function context(asked: SemanticStep): SemanticContext {
    const { items, messages, currency } = draft.value
    const { advice, pending } = state.value
    const choices = options.value.filter(({ obstacle }) => !obstacle)
    return {
      ...(asked !== 'welcome' && {
        currentQuestion: {
          step: asked,
          question: talk.title.value,
          choices: choices.map(({ value, label, fromTemplate }) => ({
            value: fromTemplate ? label : value,
            label,
          })),
          ...(advice?.step === asked && { intent: advice.intent }),
        },
      }),
      dialogueHistory: messages.map(({ role, materials = [], ...message }) => {
        const list = materials.map(materialName).join(t('creatorFlow.listSeparator'))
        const brought = list && t('creatorChat.historyMaterials', { names: list })
        return { role, content: [messageText(message), brought].filter(Boolean).join('\n') }
      }),
      productIds: [...items, ...(pending?.items ?? [])].flatMap(({ productId }) => productId ?? []),
      currency,
    }
  }

  /** The service's ideas of a style, with some of our own where it has few. */
  function withOwnStyles(styles: readonly string[]): string[] {
    const known = new Set(
      [...styles, ...options.value.flatMap(({ value, label }) => [value, label])].map(plainReply),
    )
    const own = STYLE_IDEAS.map((n) => t(`creatorChat.styleIdea${n}`)).filter(
      (idea) => !known.has(plainReply(idea)),
    )
    return [...styles, ...own].slice(0, MAX_STYLES)
  }

  function sayAdvice({ intent, clarifyField }: DialogueAdvice): void {
    if (intent === 'clarify') {
      if (!clarifyField || clarifyField === 'general') return talk.say({ key: 'creatorChat.clarifyGeneral' })
      return talk.say({ key: 'creatorChat.clarifyField', params: { field: t(fieldNames[clarifyField]) } })
    }
    const ideas = options.value.filter(({ suggestion }) => suggestion)
    if (ideas.length === 0) return talk.say({ key: 'creatorChat.adviceOptions' })
    const list = ideas
      .map(({ label }, index) => `${index + 1}. ${label}`)
      .join(t('creatorFlow.listSeparator'))
    talk.say({ key: 'creatorChat.adviceMessage', params: { list } })
  }

  function takeWish(): boolean {
    if (!isAdjusting() || !mayBeDirect()) return false
    talk.send()
    return true
  }

  function advise(answer: SemanticAnswer, said: string, asked: SemanticStep): boolean {
    if (isLocked.value) return false
    if (isAdjusting()) return takeWish()
    const about = asked === 'welcome' ? nextDialogueStep(draft.value) || 'scene' : asked
    if (asked === 'welcome') {
      if (!editing.chooseMode(draft.value.outputType)) return false
      talk.edit(about)
    } else if (work.step.value === 'intent') talk.resume()
    const { dialogue } = draft.value
    if (!dialogue) return false

    const isQuestion = answer.intent === 'clarify'
    const { suggestions, styles } = filterSemanticSuggestions(about, answer)
    const advice: DialogueAdvice = isQuestion
      ? { step: about, intent: 'clarify', suggestions: [], styles: [], clarifyField: answer.clarifyField }
      : {
          step: about,
          intent: 'consult',
          suggestions,
          styles: about === 'style' ? withOwnStyles(styles) : styles,
        }
    dialogue.advice = advice
    talk.record(said)
    sayAdvice(advice)
    hush()
    return true
  }

  function hush(): void {
    text.value = ''
    for (const word of [talk.issue, talk.notice, talk.reply]) word.value = ''
  }

  /** What the merchant has accepted, as if it had been answered question by question. */
  function commit(proposal: SemanticProposal, said: string, asked: SemanticStep): void {
    const { pending = null } = draft.value.dialogue ?? {}
    const isFirst = isBeginning()
    if (isFirst && !editing.chooseMode(draft.value.outputType)) return
    const openQuestion = asked === 'welcome' ? {} : talk.questionText.value
    editing.backToBrief()
    if (!isResult()) draft.value = proposal.draft
    // What is said to a finished ad begins its next version.
    else if (!versions.adjust(proposal.draft)) return

    const { dialogue } = draft.value
    if (dialogue) {
      const tokens = pending?.mode === 'message' ? Object.values(pending.tokens) : []
      dialogue.pending = dropSentMaterials(pending, new Set(tokens), draft.value)
      if (asked !== 'welcome') dialogue.trail.push(asked)
      delete dialogue.advice
    }
    if (openQuestion.key) talk.say(openQuestion)
    talk.record(said, pending ? sentMaterials(pending) : {})
    if (isFirst) draft.value.mode = draft.value.outputType
    generation.accepted.value = false
    hush()
    talk.advance()
    const isNewQuestion = Boolean(state.value.pricedTwice)
    if (question.value === asked && !isNewQuestion) talk.notice.value = t('creatorChat.stillOpen')
  }

  const semantic = useSemanticAssist(creator, {
    text: () => text.value,
    eligible,
    step,
    direct: talk.send,
    mayBeDirect,
    context,
    advise,
    takeWish,
    commit,
  })

  /** What the phone reads by itself needs no help, nor do materials without words. */
  async function send(): Promise<void> {
    if (semantic.active.value || isLocked.value) return
    if (!text.value.trim()) return talk.send()
    talk.issue.value = ''
    talk.reply.value = ''
    if (!talk.readReply()) await semantic.send()
  }

  return { semantic, send }
}

export type Understanding = ReturnType<typeof useUnderstanding>
