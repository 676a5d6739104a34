import { computed, ref, watch } from 'vue'
import { showToast } from 'vant'
import { comebacks } from '@/core/async/comebacks'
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

  /** The same for all that the merchant waits for. */
  async function queryCards(cards: readonly CreatorTaskEntry[]): Promise<void> {
    for (const { localId } of cards.filter(isOpen)) await queryCard(localId)
  }

  /** Only asks: nobody is charged for a look. */
  async function reconcileTasks(): Promise<void> {
    for (const { localId } of tasks.value.filter(isUnfinished))
      await whileChecking(localId, () => store.ask(localId).catch(() => {}))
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
  // An old card is asked about before anybody follows it: its ten minutes may long be over.
  watch([stage, comebacks], () => stage.value === 'open' && reconcileTasks())

  return { checkingCardIds, queryCard, queryCards, reconcileTasks }
}
