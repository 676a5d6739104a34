import { ref, watch } from 'vue'
import { adOnCanvasBefore } from '@/ads/canvas/canvasBefore'
import { versionChoice } from '@/ads/newer/versionChoice'
import type { Ad } from '@/core/api/adRecord'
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
import { path } from '@/core/http/path'
import { flowInAddress } from '@/core/navigation/creationFlow'
import { useContextStore } from '@/core/stores/context'
import { joinedSentences } from '@/core/text/joined'
import { getActiveGeneration } from '@/generation/api'
import { draftBrandStore } from '../draft/brand'
import type { CreationDraft } from '../draft/creationDraft'
import { needsFork } from '../draft/derivation'
import { syncItemPrices } from '../prices/storePrices'
import { generationInputKey } from '../request/generationInputKey'
import { buildGenerationRequest } from '../request/generationRequest'
import { creationProblemText, firstCreationProblem } from '../rules/creationRules'
import { ORDER_LOST } from '../rules/generationError'
import { sharedName } from './adCreation'
import { orderId, type FoundTask, type GenerationOrder } from './generationOrder'
import { readPriceConflict } from './priceConflict'
import type { CreatorState } from './useCreatorState'
import type { Following } from './useFollowing'
import type { Leaving } from './useLeaving'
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
  leaving: Leaving
}

/** Orders a generation: paid once, whatever becomes of the answers. */
export function useOrdering(state: CreatorState, { plan, saving, following, leaving }: Parts) {
  const { draft, draftId, plain, adId, order, accepted, step, problem, taskId, isHere } = state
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
    await following.follow(outcome.answer, outcome.sent.flow)
  }

  /** It asks for what the merchant has before them now. */
  const isStanding = ({ body, afterTaskId }: GenerationOrder) =>
    body.requestId.startsWith(orderId(adId.value, afterTaskId, state.input.value))

  function orderOf(confirmed: CreationDraft, afterTaskId: number): GenerationOrder {
    const { name, method, template } = confirmed
    const isLayout = method === 'template' && template?.kind === 'layout'
    const request = isLayout
      ? { overridePrompt: '' }
      : buildGenerationRequest(confirmed, draftBrandStore(confirmed, context.stores))
    const id = orderId(adId.value, afterTaskId, generationInputKey(confirmed))
    const body = { ...request, requestId: `${id}-${order.value?.refused() ?? 0}` }
    return {
      kind: isLayout ? 'layout' : 'generate',
      body,
      afterTaskId,
      adName: name,
      templateKey: template?.key,
      flow: flowInAddress() ?? '',
    }
  }

  const choose = versionChoice({ knownId: adOnCanvasBefore() ?? undefined, hasChanges: true })
  /** Of a finished ad that this one is to follow, somebody may have made a newer version meanwhile. */
  const chosenVersion = async ({ parentAdId }: CreationDraft) =>
    parentAdId && !needsFork(draft.value) ? choose(parentAdId, adId.value) : 'own'

  /** The result is the version that the merchant would rather go on with. */
  async function begin(): Promise<Ad | null> {
    const confirmed = plain.value
    unavailableProducts.value = []
    following.failure.value = ''
    await plan.load()
    // The pages say by themselves that the plan could not be read.
    if (!isHere() || !plan.terms.value) return null
    const { blockReason } = plan.terms.value
    if (blockReason) {
      // Nothing waits for this dialog: its way to the support leads through a page that must not be busy.
      links.showBillingBlock(blockReason)
      return null
    }

    if (order.value?.takeUpOther(isStanding)) return null
    const chosen = await chosenVersion(confirmed)
    if (chosen !== 'own') return chosen
    // Of two windows with different briefs, the second finds what the first has ordered.
    const name = adId.value ? `ad-${adId.value}` : sharedName(draftId.value, confirmed)
    await inWindowTurn(name, () => place(confirmed))
    return null
  }

  /** Saves the brief and has its ad generated, unless somebody else was faster. */
  async function place(confirmed: CreationDraft): Promise<void> {
    if (!isHere()) return
    const stored = await saving.storeOrTell(true)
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
    if (wrong) return void (problem.value = creationProblemText(wrong))
    const newer = await state.run('starting', begin)
    // The draft is kept for the way back.
    if (newer && isHere()) await leaving.visit(path`/ad/${newer.id}`)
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
