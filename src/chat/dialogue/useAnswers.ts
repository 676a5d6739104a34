import { computed } from 'vue'
import { t } from '@/core/messages/catalog'
import type { PriceDraft } from '@/creation/engine/dialogue/dialogueState'
import { materialsSnapshot, mergePendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import { questionKeys } from '@/creation/engine/dialogue/questions'
import { otherLines } from '@/creation/engine/dialogue/textLines'
import { isPromotion } from '@/creation/engine/dialogue/steps'
import type { DraftMessage } from '@/creation/engine/draft/creationDraft'
import { checkPriceAnswer, type AnswerProblem } from '@/creation/engine/prices/priceAnswer'
import { offersIn, shownPrices } from '@/creation/engine/prices/priceTexts'
import { decidePrices, withOwnPrice, writePrices } from '@/creation/engine/prices/saidPrices'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { answerProblem, takeAnswer } from './answers'
import { dialogueOptions, type DialogueOption } from './dialogueOptions'
import { isGreeting } from './typedReply'
import type { Questions } from './useQuestions'
import type { Keyed, Transcript } from './useTranscript'

type Named = Pick<DraftMessage, 'key' | 'variant'>

/** Takes the merchant's answers, tapped or typed, and the price form, which is filled in first and then sent. */
export function useAnswers(
  { work }: Creator,
  questions: Questions,
  { record, say, commitMaterials }: Transcript,
) {
  const { draft, isLocked } = work
  const { state, question, issue, notice, dialogue, advance } = questions

  /** What the draft will have once the picked materials are sent. */
  const effectiveMaterials = computed(() => {
    const { pending } = state.value
    return pending ? mergePendingMaterials(draft.value, pending) : materialsSnapshot(draft.value)
  })
  const step = computed(() => (question.value === 'reference' ? '' : question.value))
  const options = computed(() =>
    step.value ? dialogueOptions(draft.value, step.value, effectiveMaterials.value) : [],
  )
  const copy = computed(() => (step.value ? questionKeys(draft.value, step.value) : null))
  /** The open question, as the transcript has it. */
  const questionText = computed((): Keyed => {
    const { title: key, params, variant } = copy.value ?? {}
    return { key, params, variant }
  })

  function refuse(problem: AnswerProblem): false {
    issue.value = t(problem.key, problem.params ?? {})
    return false
  }

  /** Writes down the open question with its answer, lets the draft have it, and asks the next one. */
  function settle(said: string, named: Named, take: () => string | void): true {
    const asked = questionText.value
    const sent = commitMaterials()
    say(asked)
    record(said, { ...named, ...sent })
    const changed = take()
    notice.value = changed ? t(changed) : ''
    const own = dialogue()
    if (step.value) own.trail.push(step.value)
    // Answered long ago, it must not keep the ad from being made.
    if (isGreeting(own.composer)) own.composer = ''
    advance()
    return true
  }

  /** False, with the reason in `issue`, when the answer will not do. */
  function answer(value: string, label = value, named: Named = {}): boolean {
    const asked = step.value
    if (!asked || isLocked.value) return false
    const problem = answerProblem(draft.value, asked, value, effectiveMaterials.value)
    if (problem) return refuse(problem)
    return settle(label, named, () => takeAnswer(draft.value, dialogue(), asked, value))
  }

  function nameOf({ key, variant }: DialogueOption): Named {
    return { ...(key && { key }), ...(variant && { variant }) }
  }

  /** False when the choice fills the price form in, which is still to be confirmed. */
  function pick(option: DialogueOption): boolean {
    if (option.obstacle || isLocked.value) return false
    const { prefill, fromTemplate, value, label } = option
    if (prefill) {
      fillPrice(prefill)
      return false
    }
    return answer(fromTemplate ? draft.value.style : value, label, nameOf(option))
  }

  const priceDraft = computed(() => state.value.priceDraft ?? null)

  function fillPrice(price: PriceDraft): void {
    if (isLocked.value || question.value !== 'price') return
    dialogue().priceDraft = { ...price }
    issue.value = ''
  }

  function selectPriceMode(mode: PriceDraft['mode']): void {
    const { priceText } = state.value
    const dishes = effectiveMaterials.value.items.map(withOwnPrice)
    // What is sent is the whole truth, so what is to stay must be in sight.
    const text =
      mode === 'custom'
        ? shownPrices({ ...draft.value, items: dishes }, priceText)
        : offersIn(draft.value, priceText, true)
    if (priceDraft.value?.mode !== mode) fillPrice({ mode, text, preset: '' })
    issue.value = ''
  }

  function updatePriceDraftText(text: string): void {
    if (priceDraft.value) fillPrice({ ...priceDraft.value, text, preset: '' })
  }

  function hidePrices(offer: string): true {
    const key = isPromotion(draft.value) ? 'creatorFlow.hideAmountKeepOffer' : 'creatorFlow.hidePrice'
    const said = [t(key), offer].filter(Boolean).join(t('creatorFlow.listSeparator'))
    return settle(said, offer ? {} : { key }, () => decidePrices(draft.value, dialogue(), 'hidden', offer))
  }

  function submitPrice(): boolean {
    if (question.value !== 'price' || isLocked.value) return false
    if (!priceDraft.value) return refuse({ key: 'creatorFlow.priceModeRequired' })
    const { mode, text, preset } = priceDraft.value
    if (preset) {
      const chosen = options.value.find(({ value }) => value === preset)
      return answer(preset, chosen?.label, chosen && nameOf(chosen))
    }
    const said = text.trim()
    const problem = checkPriceAnswer(mode, said, { ...draft.value, ...effectiveMaterials.value })
    if (problem) return refuse(problem)
    if (mode === 'hidden') return hidePrices(said)
    // Of a long menu, the talk tells what is new.
    const isNew = otherLines(said, shownPrices(draft.value, state.value.priceText))
    return settle(isNew || said, {}, () => writePrices(draft.value, dialogue(), said))
  }

  return {
    options,
    copy,
    questionText,
    effectiveMaterials,
    priceDraft,
    refuse,
    answer,
    pick,
    fillPrice,
    selectPriceMode,
    updatePriceDraftText,
    submitPrice,
  }
}
