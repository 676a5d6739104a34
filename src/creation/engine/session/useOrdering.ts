import { ref, watch } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import type { Outcome } from '@/core/async/sendOnce'
import {
  isAIConsentRequiredError,
  isBillingBlockError,
  isNonRetryableError,
  serviceErrorText,
} from '@/core/http/errors'
import { links } from '@/core/http/links'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import { useContextStore } from '@/core/stores/context'
import { joinedSentences } from '@/core/text/joined'
import { getActiveGeneration } from '@/generation/api'
import { draftBrandStore } from '../draft/brand'
import type { CreationDraft } from '../draft/creationDraft'
import { syncItemPrices } from '../draft/storePrices'
import { generationInputKey } from '../request/generationInputKey'
import { buildGenerationRequest } from '../request/generationRequest'
import { creationProblemText, firstCreationProblem } from '../rules/creationRules'
import type { FoundTask, GenerationOrder } from './generationOrder'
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
  let mayArrive = true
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
      mayArrive = true
      return void ask()
    }
    void plan.load()
    await following.follow(outcome.answer)
  }

  function orderOf(confirmed: CreationDraft, afterTaskId: number): GenerationOrder {
    const { name, method, template } = confirmed
    const isLayout = method === 'template' && template?.kind === 'layout'
    const request = isLayout
      ? { overridePrompt: '' }
      : buildGenerationRequest(confirmed, draftBrandStore(confirmed, context.stores))
    const body = { ...request, requestId: newRequestId() }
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

  async function lookUp(): Promise<void> {
    const once = order.value
    if (once?.open.value) {
      const found = await once.ask()
      await take(found.kind === 'done' ? found : await once.submit(once.open.value))
      if (once.open.value) problem.value = t('aic.taskReadFailed')
      return
    }
    try {
      const { data } = await getActiveGeneration(adId.value, silent)
      if (!isHere()) return
      if (data) await following.follow(data)
      else taskId.value = 0
    } catch {
      problem.value = t('aic.taskReadFailed')
    }
  }

  /** Looks the generation up. An order that the service does not know is sent again as it was, and paid once. */
  async function refreshTask(): Promise<void> {
    if (adId.value) await state.run('checking', lookUp)
  }

  const ask = pollWhileSeen(
    async () => {
      const once = order.value
      if (!once?.open.value || state.isBusy.value) return
      const isLate = once.mayBeLate()
      const outcome = await once.ask()
      if (outcome.kind === 'done') await take(outcome)
      if (outcome.kind === 'refused' && refusal) {
        once.settle()
        refuse(refusal)
      }
      mayArrive = isLate
    },
    5_000,
    () => mayArrive && Boolean(order.value?.open.value),
  )

  watch(taskId, (id) => !id && plan.load())
  if (order.value?.open.value) void refreshTask()

  return { unavailableProducts, generate, refreshTask }
}
