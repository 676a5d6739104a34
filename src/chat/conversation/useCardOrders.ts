import { computed, watch } from 'vue'
import { showToast } from 'vant'
import { inWindowTurn } from '@/core/async/inWindowTurn'
import { latestWins } from '@/core/async/latestWins'
import { links } from '@/core/http/links'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { draftOutputCount } from '@/creation/engine/draft/outputs'
import { generationInputKey } from '@/creation/engine/request/generationInputKey'
import { creationProblemText, firstCreationProblem } from '@/creation/engine/rules/creationRules'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { settleOrder } from './cardOrder'
import {
  isFinal,
  isOpen,
  nextOrderId,
  readCardStatus,
  taskCardDraft,
  type CreatorTaskEntry,
} from './taskCard'
import { useTaskCardsStore } from './taskCards'
import { useAwaitedBatch } from './useAwaitedBatch'
import type { CloudConversation } from './useCloudConversation'

/** What a card is before anything has come of its order. */
const ordered = () =>
  ({
    status: 'submitting',
    stage: '',
    errorMsg: '',
    uncertain: false,
    notSubmitted: false,
    taskId: 0,
    media: [],
  }) satisfies Partial<CreatorTaskEntry>

/** Orders several versions at once, and looks after each. */
export function useCardOrders(
  { work, generation, plan, versions }: Creator,
  conversation: CloudConversation,
) {
  const { tasks, ensureConversationId, findCards, keep, save } = conversation
  const store = useTaskCardsStore()

  const batch = useAwaitedBatch(tasks)
  const { activeWaitBatchId } = batch
  const isHere = latestWins()()

  /** Batches that the merchant knows of here: whoever confirms the same brief once more wants others. */
  const seen = new Set<string>()
  const see = (cards: readonly CreatorTaskEntry[]) => cards.forEach(({ batchId }) => seen.add(batchId))
  watch(conversation.stage, () => see(tasks.value), { immediate: true })
  watch(generation.accepted, (is) => is && see(tasks.value.filter(isFinal)))

  function inspectBatch(batchId: string): Promise<void> {
    seen.add(batchId)
    return batch.inspectBatch(batchId)
  }

  function cardFor(
    draft: CreationDraft,
    names: Pick<CreatorTaskEntry, 'batchId' | 'batchIndex' | 'batchTotal'>,
  ) {
    const localId = `msg-${newRequestId()}`
    const now = new Date().toISOString()
    const { name: title, outputType, ratio, storeId } = draft
    const card: CreatorTaskEntry = {
      localId,
      messageId: localId,
      conversationId: ensureConversationId(),
      ...names,
      requestId: newRequestId(),
      adId: 0,
      title,
      outputType,
      ratio,
      storeId,
      ...ordered(),
      draftSnapshot: draft,
      createdAt: now,
      updatedAt: now,
    }
    return card
  }

  function add(cards: CreatorTaskEntry[]): void {
    see(cards)
    store.put(ensureConversationId(), [...tasks.value, ...cards])
  }

  /** Orders the versions, unless another window has just done so. */
  async function order(confirmed: CreationDraft): Promise<void> {
    const [batchId, batchTotal] = [newRequestId(), draftOutputCount(confirmed)]
    const drafts = Array.from({ length: batchTotal }, (_, index) =>
      taskCardDraft(confirmed, index, batchTotal),
    )
    const inputs = drafts.map(generationInputKey)
    await findCards()
    const known = tasks.value.find(
      (card) =>
        !seen.has(card.batchId) &&
        card.status !== 'failed' &&
        card.batchTotal === batchTotal &&
        card.draftSnapshot &&
        generationInputKey(card.draftSnapshot) === inputs[card.batchIndex - 1],
    )
    if (!isHere()) return
    generation.accepted.value = false
    if (known) return inspectBatch(known.batchId)
    const cards = drafts.map((draft, index) => cardFor(draft, { batchId, batchIndex: index + 1, batchTotal }))
    add(cards)
    activeWaitBatchId.value = batchId
    // The merchant may leave at once: the cards have the whole brief.
    work.markSynced()
    await keep()
    void save()
    void store.sendAll(cards).then(save)
  }

  /** True once the versions are ordered that the merchant has confirmed. */
  async function dispatchBatch(): Promise<boolean> {
    if (work.isLocked.value || !generation.accepted.value) return false
    const confirmed = work.plain.value
    const wrong = firstCreationProblem(confirmed)
    if (wrong) {
      work.problem.value = creationProblemText(wrong)
      return false
    }
    const isOrdered = await work.run('starting', async () => {
      await plan.load()
      if (!plan.terms.value) return false
      const { blockReason } = plan.terms.value
      if (blockReason) {
        links.showBillingBlock(blockReason)
        return false
      }
      await inWindowTurn(ensureConversationId(), () => order(confirmed))
      return true
    })
    return isOrdered ?? false
  }

  /** Leaves what is being generated to a card, so that the talk can go on. */
  function returnToChat(): void {
    activeWaitBatchId.value = ''
    const brief = work.plain.value
    const released = versions.releaseToChat()
    const isKnown = ({ adId, taskId, requestId }: CreatorTaskEntry) =>
      released &&
      (adId === released.adId ||
        (taskId > 0 && taskId === released.taskId) ||
        (requestId !== '' && requestId === released.requestId))
    if (released && released.adId > 0 && !tasks.value.some(isKnown)) {
      const card = cardFor(taskCardDraft(brief, 0, 1), {
        batchId: newRequestId(),
        batchIndex: 1,
        batchTotal: 1,
      })
      const { adId, taskId, status, stage, errorMsg, requestId = '', adName } = released
      add([
        {
          ...card,
          adId,
          taskId,
          stage,
          errorMsg,
          requestId,
          title: adName || card.title,
          status: readCardStatus(status),
          uncertain: status === 'unknown',
        },
      ])
    }
    void save()
  }

  /** Orders a failed card once more. True when its products have changed: the merchant is to see its brief first. */
  async function retryCard(localId: string): Promise<boolean> {
    const card = store.cardNamed(localId)
    if (card?.status !== 'failed' || store.isSending(localId)) return false
    const failed = { ...card }
    settleOrder(failed)
    // Before anything is waited for: a second tap finds nothing to order.
    store.change(localId, { ...ordered(), requestId: nextOrderId(card.requestId) })
    function giveUp(): false {
      store.change(localId, failed)
      return false
    }
    await plan.load()
    if (!plan.terms.value) {
      showToast(t('aic.billingFailed'))
      return giveUp()
    }
    const { blockReason } = plan.terms.value
    // What else the plan allows, the service says: it knows what this card takes.
    if (blockReason === 'no_subscription' || blockReason === 'subscription_inactive') {
      links.showBillingBlock(blockReason)
      return giveUp()
    }
    await keep()
    try {
      const isOutdated = (await store.sendAgain(localId, true)) === 'outdated'
      if (isOutdated) store.change(localId, failed)
      return isOutdated
    } catch {
      showToast(t('aic.taskReadFailed'))
      return giveUp()
    }
  }

  watch(
    () => tasks.value.filter(({ status }) => status === 'done' || status === 'failed').length,
    () => plan.load(),
  )

  const hasActiveTasks = computed(() => tasks.value.some(isOpen))
  return { ...batch, inspectBatch, hasActiveTasks, dispatchBatch, returnToChat, retryCard }
}
