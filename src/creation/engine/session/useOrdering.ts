import { ref, watch } from 'vue'
import { inWindowTurn } from '@/core/async/inWindowTurn'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import type { Outcome } from '@/core/async/sendOnce'
import {
  isAIConsentRequiredError,
  isBillingBlockError,
  isNonRetryableError,
  isRecordMissing,
  serviceErrorText,
} from '@/core/http/errors'
import { links } from '@/core/http/links'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { joinedSentences } from '@/core/text/joined'
import { getActiveGeneration } from '@/generation/api'
import { draftBrandStore } from '../draft/brand'
import type { CreationDraft } from '../draft/creationDraft'
import { syncItemPrices } from '../draft/storePrices'
import { generationInputKey } from '../request/generationInputKey'
import { buildGenerationRequest } from '../request/generationRequest'
import { creationProblemText, firstCreationProblem } from '../rules/creationRules'
import { ORDER_LOST } from '../rules/generationError'
import { orderId, type FoundTask, type GenerationOrder } from './generationOrder'
import { readPriceConflict } from './priceConflict'
import type { CreatorState } from './useCreatorState'
import type { Following } from './useFollowing'
import type { Plan } from './usePlan'
import { lineageOf, type Saving } from './useSaving'

const silent = { silent: true }

/** The same wishes, whichever ad they have grown out of: a first save may settle that. */
const isSameBrief = (a: CreationDraft, b: CreationDraft) =>
  generationInputKey({ ...a, ...lineageOf(b) }) === generationInputKey(b)

interface Parts {
  plan: Plan
  saving: Saving
  following: Following
}

/** Orders a generation: paid once, whatever becomes of the answers. */
export function useOrdering(state: CreatorState, { plan, saving, following }: Parts) {
  const { draft, plain, adId, order, accepted, step, problem, taskId, isHere } = state
  const context = useContextStore()
  /** Products that the service no longer makes ads of. */
  const unavailableProducts = ref<number[]>([])
  /** A repeat was refused. That counts once the first try can no longer arrive. */
  let refusal: unknown
  /** The last refusal, and the brief that it was about. */
  let told = { problem: '', input: '' }

  function whyRefused(error: unknown): string {
    const conflict = readPriceConflict(error)
    if (!conflict) return joinedSentences(t('aic.generateFailed'), serviceErrorText(error))
    if (conflict.kind === 'changed') {
      syncItemPrices(draft.value, conflict.amounts)
      return t('creatorFlow.priceChanged')
    }
    unavailableProducts.value = conflict.productIds
    return t('creatorFlow.productUnavailable')
  }

  function refuse(error: unknown): void {
    refusal = undefined
    problem.value = ''
    // These two have dialogs of their own, after which the merchant goes on from here.
    if (isBillingBlockError(error)) return void plan.load()
    if (isAIConsentRequiredError(error)) return
    problem.value = whyRefused(error)
    told = { problem: problem.value, input: state.input.value }
    accepted.value = false
    step.value = 'review'
  }
  // Whoever has changed the brief has read it.
  watch(state.input, (input) => {
    if (problem.value === told.problem && input !== told.input) problem.value = ''
  })

  async function take(outcome: Outcome<GenerationOrder, FoundTask>): Promise<void> {
    if (!isHere()) return
    if (outcome.kind === 'refused') return refuse(outcome.error)
    if (outcome.kind === 'unknown') {
      if (isNonRetryableError(outcome.error)) refusal = outcome.error
      return
    }
    refusal = undefined
    void plan.load()
    await following.follow(outcome.answer)
  }

  /** It asks for what the merchant has before them now. */
  const isStanding = ({ body, afterTaskId }: GenerationOrder) =>
    body.requestId === orderId(adId.value, afterTaskId, state.input.value)

  function orderOf(confirmed: CreationDraft, afterTaskId: number): GenerationOrder {
    const { name, method, template } = confirmed
    const isLayout = method === 'template' && template?.kind === 'layout'
    const request = isLayout
      ? { overridePrompt: '' }
      : buildGenerationRequest(confirmed, draftBrandStore(confirmed, context.stores))
    const body = { ...request, requestId: orderId(adId.value, afterTaskId, generationInputKey(confirmed)) }
    return {
      kind: isLayout ? 'layout' : 'generate',
      body,
      afterTaskId,
      adName: name,
      templateKey: template?.key,
    }
  }

  async function begin(): Promise<void> {
    const confirmed = plain.value
    unavailableProducts.value = []
    following.failure.value = ''
    await plan.load()
    if (!isHere()) return
    // The pages say by themselves that the plan could not be read.
    if (!plan.terms.value) return
    const { blockReason } = plan.terms.value
    if (blockReason) {
      // Nothing waits for this dialog: its way to the support leads through a page that must not be busy.
      links.showBillingBlock(blockReason)
      return
    }

    if (order.value?.isTaken(isStanding)) return
    // Of two windows with different briefs, the second finds what the first has ordered.
    await inWindowTurn(`ad-${adId.value}`, () => place(confirmed))
  }

  /** Saves the brief and has its ad generated, unless somebody else was faster. */
  async function place(confirmed: CreationDraft): Promise<void> {
    if (!isHere()) return
    const stored = await saving.storeOrTell()
    if (!stored || !isHere()) return
    // Nobody pays for a brief that somebody else has changed since they read it.
    if (!isSameBrief(confirmed, stored.draft)) return void (problem.value = t('aic.changedElsewhere'))
    const outcome = await order.value?.submit(orderOf(stored.draft, stored.latestTaskId))
    if (outcome) await take(outcome)
  }

  /** What the merchant has confirmed. */
  async function generate(): Promise<void> {
    if (state.isLocked.value || !accepted.value || state.media.value.length > 0) return
    const wrong = firstCreationProblem(plain.value)
    if (wrong) problem.value = creationProblemText(wrong)
    else await state.run('starting', begin)
  }

  /** What the service says of the open order. One that never arrived is left to the merchant, who may want another by now. */
  async function conclude(found: Outcome<GenerationOrder, FoundTask>): Promise<void> {
    if (!isHere()) return
    if (found.kind === 'done') await take(found)
    if (found.kind !== 'refused') return
    order.value?.settle()
    if (refusal) refuse(refusal)
    else following.fail(ORDER_LOST)
  }

  async function lookUp(): Promise<void> {
    const once = order.value
    const open = once?.open.value
    if (open) {
      const found = await once.ask()
      if (found.kind === 'done' || !isStanding(open)) await conclude(found)
      else if (isHere()) await take(await once.submit(open))
      if (once.open.value) problem.value = t('aic.taskReadFailed')
      return
    }
    try {
      const { data } = await getActiveGeneration(adId.value, silent)
      if (!isHere()) return
      if (data) await following.follow(data)
      else taskId.value = 0
    } catch (error) {
      if (!isHere()) return
      if (isRecordMissing(error)) following.miss(error)
      else problem.value = t('aic.taskReadFailed')
    }
  }

  /** For the merchant: an order that the service does not know is sent again as it was, and paid once. */
  async function refreshTask(): Promise<void> {
    if (adId.value) await state.run('checking', lookUp)
  }

  const ask = pollWhileSeen(
    async () => {
      const once = order.value
      if (!once?.open.value || state.isBusy.value) return
      const found = await once.ask()
      // The merchant may be having it sent again by now.
      if (found.kind === 'done' || !state.isBusy.value) await conclude(found)
    },
    5_000,
    () => Boolean(order.value?.open.value),
  )
  watch(
    () => Boolean(order.value?.open.value),
    (isOpen) => isOpen && ask(),
  )
  watch(taskId, (id) => !id && plan.load())

  return { unavailableProducts, generate, refreshTask }
}
