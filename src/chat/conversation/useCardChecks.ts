import { computed, ref, watch } from 'vue'
import { showToast } from 'vant'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { t } from '@/core/messages/catalog'
import { useGenTasksStore } from '@/generation/genTasks'
import { isFinal, isOpen, isRunning, type CreatorTaskEntry } from './taskCard'
import { useTaskCardsStore } from './taskCards'
import type { CloudConversation } from './useCloudConversation'

const isUnfinished = (card: CreatorTaskEntry) =>
  isRunning(card) || card.status === 'unknown' || (card.status === 'done' && card.media.length === 0)

/** Finds out what has become of the cards. */
export function useCardChecks({ tasks, stage }: CloudConversation) {
  const store = useTaskCardsStore()
  const genTasks = useGenTasksStore()
  const checkingCardIds = ref<ReadonlySet<string>>(new Set())

  /** For the merchant, who wants to see the card made: what the service does not know is sent again, and paid once. */
  async function queryCard(localId: string): Promise<void> {
    if (checkingCardIds.value.has(localId) || store.isSending(localId)) return
    checkingCardIds.value = new Set([...checkingCardIds.value, localId])
    try {
      const isKnown = await store.ask(localId)
      if (!isKnown && store.cardNamed(localId)?.status === 'unknown') await store.sendAgain(localId)
    } catch {
      showToast(t('aic.taskReadFailed'))
    }
    checkingCardIds.value = new Set([...checkingCardIds.value].filter((id) => id !== localId))
  }

  /** The same for all that the merchant waits for. */
  async function queryCards(cards: readonly CreatorTaskEntry[]): Promise<void> {
    for (const { localId } of cards.filter(isOpen)) await queryCard(localId)
  }

  /** Only asks: nobody is charged for a look. */
  async function reconcileTasks(): Promise<void> {
    for (const { localId } of tasks.value.filter(isUnfinished))
      if (!store.isSending(localId)) await store.ask(localId).catch(() => {})
  }

  // Generations are followed for the whole app.
  const followed = computed(() =>
    tasks.value
      .filter((card) => isRunning(card) || card.status === 'timedOut')
      .map((card) => ({ card, task: genTasks.getTask(card.taskId) })),
  )
  watch(followed, (pairs) => {
    for (const { card, task } of pairs) {
      if (!task || (task.status === card.status && task.stage === card.stage)) continue
      const { taskId: id, status, stage: progress, errorMsg } = task
      if (status === 'timedOut') store.change(card.localId, { status, stage: progress })
      else void store.follow(card.localId, { id, status, stage: progress, errorMsg })
    }
  })
  // Whoever sees here what came of a card needs no notice that leads to it.
  watch(
    () => tasks.value.filter((card) => isFinal(card) && genTasks.getTask(card.taskId)),
    (cards) => cards.forEach(({ taskId }) => genTasks.dismiss(taskId)),
  )
  /** Nobody follows what another phone has ordered. */
  const isInDoubt = () =>
    tasks.value.some(
      (card) => card.status === 'unknown' || (isRunning(card) && !genTasks.getTask(card.taskId)),
    )
  const look = pollWhileSeen(reconcileTasks, 5_000, isInDoubt)
  // An old card is asked about before anybody follows it: its ten minutes may long be over.
  watch([stage, isInDoubt], () => stage.value === 'open' && look())

  return { checkingCardIds, queryCard, queryCards, reconcileTasks }
}
