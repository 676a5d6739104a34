import { computed, ref, watch } from 'vue'
import { showToast } from 'vant'
import { comebacks } from '@/core/async/comebacks'
import { links } from '@/core/http/links'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { draftOutputCount } from '@/creation/engine/draft/outputs'
import { creationProblemText, firstCreationProblem } from '@/creation/engine/rules/creationRules'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { useGenTasksStore } from '@/generation/genTasks'
import { settleOrder } from './cardOrder'
import {
  isOpen,
  isRunning,
  nextOrderId,
  readCardStatus,
  taskCardDraft,
  type CreatorTaskEntry,
} from './taskCard'
import { useTaskCardsStore } from './taskCards'
import type { CloudConversation } from './useCloudConversation'

const idle = { taskId: 0, stage: '', errorMsg: '', media: [], uncertain: false, notSubmitted: false } as const

/** Orders several versions at once, and looks after each. */
export function useCardOrders(
  { work, generation, plan, versions }: Creator,
  conversation: CloudConversation,
) {
  const { tasks, ensureConversationId, keep, save } = conversation
  const store = useTaskCardsStore()
  const genTasks = useGenTasksStore()

  /** The cards that the merchant waits for; empty while the talk is on screen. */
  const activeWaitBatchId = ref('')
  const awaited = computed(() => tasks.value.filter(({ batchId }) => batchId === activeWaitBatchId.value))
  const activeBatchProgress = computed(() => {
    const count = (wanted: string) => awaited.value.filter(({ status }) => status === wanted).length
    return awaited.value.length > 0
      ? { total: awaited.value.length, done: count('done'), failed: count('failed') }
      : null
  })
  const waitingTaskStatus = computed(() => {
    const has = (...wanted: string[]) => awaited.value.some(({ status }) => wanted.includes(status))
    if (has('processing')) return 'processing'
    if (has('pending', 'submitting')) return 'pending'
    if (has('unknown')) return 'unknown'
    return has('timedOut') ? 'timedOut' : (awaited.value[0]?.status ?? '')
  })
  const waitingTaskStage = computed(() => awaited.value.find(isRunning)?.stage ?? '')
  const hasActiveTasks = computed(() => tasks.value.some(isOpen))
  watch(awaited, (cards) => !cards.some(isOpen) && (activeWaitBatchId.value = ''), { deep: true })

  function cardFor(
    draft: CreationDraft,
    names: Pick<CreatorTaskEntry, 'batchId' | 'batchIndex' | 'batchTotal'>,
  ) {
    const localId = `msg-${newRequestId()}`
    const now = new Date().toISOString()
    const { name: title, outputType, ratio, storeId } = draft
    const card: CreatorTaskEntry = {
      ...{ localId, messageId: localId, conversationId: ensureConversationId(), ...names },
      ...{ requestId: newRequestId(), adId: 0, title, outputType, ratio, storeId },
      ...{ ...idle, media: [], status: 'submitting', draftSnapshot: draft, createdAt: now, updatedAt: now },
    }
    return card
  }

  const add = (cards: CreatorTaskEntry[]) => store.put(ensureConversationId(), [...tasks.value, ...cards])

  async function order(confirmed: CreationDraft): Promise<void> {
    const [batchId, batchTotal] = [newRequestId(), draftOutputCount(confirmed)]
    const cards = Array.from({ length: batchTotal }, (_, index) =>
      cardFor(taskCardDraft(confirmed, index, batchTotal), { batchId, batchIndex: index + 1, batchTotal }),
    )
    add(cards)
    activeWaitBatchId.value = batchId
    generation.accepted.value = false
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
      if (!plan.terms.value) {
        work.problem.value = t('aic.billingFailed')
        return false
      }
      const { blockReason } = plan.terms.value
      if (blockReason) {
        links.showBillingBlock(blockReason)
        return false
      }
      await order(confirmed)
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
          ...{ adId, taskId, stage, errorMsg, requestId, title: adName || card.title },
          ...{ status: readCardStatus(status), uncertain: status === 'unknown' },
        },
      ])
    }
    void save()
  }

  const mayOrder = (card: CreatorTaskEntry | undefined): card is CreatorTaskEntry =>
    card !== undefined && !store.isSending(card.localId)

  /** Orders a failed card once more. True when the service has the order. */
  async function retryCard(localId: string): Promise<boolean> {
    const card = store.cardNamed(localId)
    if (!mayOrder(card) || card.status !== 'failed') return false
    const failed = { ...card }
    settleOrder(failed)
    // Before anything is waited for: a second tap finds nothing to order.
    store.change(localId, {
      ...idle,
      media: [],
      status: 'submitting',
      requestId: nextOrderId(card.requestId),
    })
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
      return (await store.sendAgain(localId, () => store.briefOf(failed))) === 'done'
    } catch {
      showToast(t('aic.taskReadFailed'))
      return giveUp()
    }
  }

  const checkingCardIds = ref<ReadonlySet<string>>(new Set())

  async function whileChecking(localId: string, act: () => Promise<unknown>): Promise<void> {
    if (checkingCardIds.value.has(localId) || store.isSending(localId)) return
    checkingCardIds.value = new Set([...checkingCardIds.value, localId])
    try {
      await act()
    } finally {
      checkingCardIds.value = new Set([...checkingCardIds.value].filter((id) => id !== localId))
    }
  }

  /** For the merchant, who wants to see the card made: what the service does not know is sent again, and paid once. */
  function queryCard(localId: string): Promise<void> {
    return whileChecking(localId, async () => {
      try {
        const card = store.cardNamed(localId)
        if (!card || (await store.ask(localId)) || card.status !== 'unknown') return
        await store.sendAgain(localId, () => store.briefOf(card))
      } catch {
        showToast(t('aic.taskReadFailed'))
      }
    })
  }

  /** The same for all cards that the merchant waits for. */
  async function queryBatch(): Promise<void> {
    for (const { localId } of awaited.value.filter(isOpen)) await queryCard(localId)
  }

  const isUnfinished = (card: CreatorTaskEntry) =>
    isRunning(card) || card.status === 'unknown' || (card.status === 'done' && card.media.length === 0)

  /** Only asks: nobody is charged for a look. */
  async function reconcileTasks(): Promise<void> {
    for (const { localId } of tasks.value.filter(isUnfinished))
      await whileChecking(localId, () => store.ask(localId).catch(() => {}))
  }

  /** Shows the progress of cards that are still being made. */
  function inspectBatch(batchId: string): void {
    if (tasks.value.some((card) => card.batchId === batchId && isOpen(card)))
      activeWaitBatchId.value = batchId
  }

  // Their generations are followed for the whole app.
  const followed = computed(() =>
    tasks.value
      .filter((card) => isRunning(card) || card.status === 'timedOut')
      .map(({ localId, taskId, status, stage }) => ({
        localId,
        status,
        stage,
        task: genTasks.getTask(taskId),
      })),
  )
  watch(followed, (cards) => {
    for (const { localId, status, stage, task } of cards) {
      if (!task || (task.status === status && task.stage === stage)) continue
      if (task.status === 'timedOut') store.change(localId, { status: 'timedOut', stage: task.stage })
      else void store.follow(localId, { ...task, id: task.taskId, status: task.status, createdAt: undefined })
    }
  })
  // An old card is asked about before anybody follows it: its ten minutes may long be over.
  watch([conversation.stage, comebacks], () => conversation.stage.value === 'open' && reconcileTasks())
  watch(
    () => tasks.value.filter(({ status }) => status === 'done' || status === 'failed').length,
    () => plan.load(),
  )

  return {
    activeWaitBatchId,
    activeBatchProgress,
    waitingTaskStatus,
    waitingTaskStage,
    hasActiveTasks,
    checkingCardIds,
    dispatchBatch,
    returnToChat,
    retryCard,
    queryCard,
    queryBatch,
    reconcileTasks,
    inspectBatch,
  }
}
