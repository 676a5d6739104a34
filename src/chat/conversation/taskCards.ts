import { ref, watch } from 'vue'
import { defineStore } from 'pinia'
import { listGeneratedMedia } from '@/ads/adContent'
import { getAd } from '@/core/api/ads'
import { sameUser } from '@/core/async/sameUser'
import { isRecordMissing } from '@/core/http/errors'
import { flowInAddress } from '@/core/navigation/creationFlow'
import { newRequestId } from '@/core/requestId'
import { useUserStore } from '@/core/stores/user'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { savedDraft } from '@/creation/engine/session/adCreation'
import { findChangedProducts } from '@/creation/engine/session/changedProducts'
import type { FoundTask } from '@/creation/engine/session/generationOrder'
import { getActiveGeneration, getGenerationTask, normalizeGenStage } from '@/generation/api'
import { useGenTasksStore } from '@/generation/genTasks'
import { lookupAiTask } from './aiTaskLookup'
import { orderCard, settleOrder, type Ordered } from './cardOrder'
import { isRunning, type CreatorTaskEntry } from './taskCard'

const silent = { silent: true }
/** Between one look for a signal and the next. */
const PAUSE = 5000

/**
 * The cards of all conversations that were opened since the app started. What the merchant has ordered is sent to its end,
 * on whatever page they are by then.
 */
export const useTaskCardsStore = defineStore('taskCards', () => {
  const user = useUserStore()
  const tasks = useGenTasksStore()
  const lists = ref<Record<string, CreatorTaskEntry[]>>({})
  /** Those whose order is on its way, by `localId`. */
  const sending = ref<ReadonlySet<string>>(new Set())

  /** Those that were sent since the app started and found no signal, each with the display's task that it is for. */
  const cutOff = new Map<string, string>()
  let isWaiting = false

  /** Names the app from its start to its end. */
  const writer = newRequestId()
  /** The page that has a conversation open, by its id: one that was left may still be waiting for an answer. */
  const pages = new Map<string, symbol>()

  const cardsOf = (conversationId: string) => lists.value[conversationId] ?? []
  const cardNamed = (localId: string) =>
    Object.values(lists.value)
      .flat()
      .find((card) => card.localId === localId)

  function put(conversationId: string, cards: CreatorTaskEntry[]): void {
    lists.value[conversationId] = cards
  }

  function change(localId: string, changes: Partial<CreatorTaskEntry>): void {
    const card = cardNamed(localId)
    if (card) Object.assign(card, changes, { updatedAt: new Date().toISOString() })
  }

  const isSending = (localId: string) => sending.value.has(localId)
  function mark(localIds: readonly string[], are: boolean): void {
    const others = [...sending.value].filter((localId) => !localIds.includes(localId))
    sending.value = new Set(are ? [...others, ...localIds] : others)
  }

  /** What came of a card, once it is done. */
  async function readResult(localId: string): Promise<void> {
    const adId = cardNamed(localId)?.adId
    if (!adId) return
    const isSameUser = sameUser()
    // Without its pictures the card says so, and is read again with the next check.
    const found = await getAd(adId, silent).catch(() => null)
    const media = listGeneratedMedia(found?.data)
    if (isSameUser() && found && media.length > 0) {
      change(localId, { media, ...(found.data.name && { title: found.data.name }) })
    }
  }

  /** Takes over what is known of a card's generation, and follows it to its end. */
  async function follow(localId: string, task: FoundTask, flow?: string): Promise<void> {
    const { id, status, errorMsg = '', createdAt } = task
    const stage = normalizeGenStage(task.stage)
    change(localId, { taskId: id, status, stage, errorMsg, uncertain: false, notSubmitted: false })
    const card = cardNamed(localId)
    if (!card) return
    if (isRunning(card)) {
      const { adId, title: adName } = card
      tasks.track({ taskId: id, adId, adName, flow, status, stage, startedAt: createdAt })
      return
    }
    if (status === 'done' || status === 'failed') tasks.settle(id, status, errorMsg)
    if (status === 'done') await readResult(localId)
  }

  async function send(
    localId: string,
    draft: CreationDraft,
    flow: string,
    afterTaskId = 0,
  ): Promise<Ordered['kind']> {
    const card = cardNamed(localId)
    if (!card) return 'unknown'
    const note = (changes: Partial<CreatorTaskEntry>) => change(localId, changes)
    const ordered = await orderCard({ ...card }, draft, { afterTaskId, flow }, note)
    // Its pictures need not be there before the next one is ordered.
    if (ordered.kind === 'done') void follow(localId, ordered.task)
    if (ordered.kind === 'cutOff') cutOff.set(localId, flow)
    else cutOff.delete(localId)
    void waitForSignal()
    return ordered.kind
  }

  /** The merchant has confirmed them, and each is paid once: they go out again as soon as the service answers. */
  async function waitForSignal(): Promise<void> {
    if (isWaiting) return
    isWaiting = true
    while (cutOff.size > 0) {
      await new Promise((resolve) => setTimeout(resolve, PAUSE))
      if (document.visibilityState === 'visible') await sendCutOff().catch(() => {})
    }
    isWaiting = false
  }

  async function sendCutOff(): Promise<void> {
    for (const localId of [...cutOff.keys()]) {
      if (await ask(localId)) cutOff.delete(localId)
      if (!cutOff.has(localId) || isSending(localId)) continue
      // Whatever the service has against one, the merchant sees to that before the others follow.
      if (!['done', 'cutOff'].includes(await sendAgain(localId))) return cutOff.clear()
    }
  }

  /** One after the other. Once the account allows no more, the rest is not even asked for. */
  async function sendAll(cards: readonly CreatorTaskEntry[]): Promise<void> {
    const isSameUser = sameUser()
    const flow = flowInAddress() ?? ''
    let isBlocked = false
    mark(
      cards.map(({ localId }) => localId),
      true,
    )
    for (const { localId, draftSnapshot } of cards) {
      if (!isSameUser()) return
      if (isBlocked || !draftSnapshot) change(localId, { status: 'failed', notSubmitted: true })
      else isBlocked = (await send(localId, draftSnapshot, flow)) === 'blocked'
      if (isSameUser()) mark([localId], false)
    }
  }

  /**
   * The ad's latest generation, unless it failed, is what the card waits for: whoever ordered it, nobody pays for another. A
   * new order is "outdated", and not sent, where the shop has changed the card's products since.
   */
  async function sendAgain(localId: string, isNewOrder = false): Promise<Ordered['kind'] | 'outdated'> {
    const card = cardNamed(localId)
    if (!card || isSending(localId)) return 'unknown'
    const isSameUser = sameUser()
    const before = { ...card }
    const flow = cutOff.get(localId) ?? flowInAddress() ?? ''
    mark([localId], true)
    try {
      const latest = before.adId ? await latestOf(before.adId) : null
      if (!isSameUser()) return 'unknown'
      if (latest === 'gone') change(localId, { adId: 0 })
      else if (latest && latest.status !== 'failed') {
        void follow(localId, latest, flow)
        return 'done'
      }
      const draft = await briefOf(before)
      if (isNewOrder && (await findChangedProducts(draft)).changed.length > 0) {
        if (isSameUser()) change(localId, { draftSnapshot: draft })
        return 'outdated'
      }
      return isSameUser() ? await send(localId, draft, flow, latest === 'gone' ? 0 : latest?.id) : 'unknown'
    } finally {
      if (isSameUser()) mark([localId], false)
    }
  }

  async function latestOf(adId: number): Promise<FoundTask | 'gone' | null> {
    try {
      return (await getActiveGeneration(adId, silent)).data
    } catch (error) {
      if (isRecordMissing(error)) return 'gone'
      throw error
    }
  }

  /** The brief of a card that only the service knew of: its ad has it. */
  async function briefOf({ adId, draftSnapshot }: CreatorTaskEntry): Promise<CreationDraft> {
    const draft = draftSnapshot ?? savedDraft((await getAd(adId, silent)).data)
    if (!draft) throw new Error('an ad without a brief')
    return draft
  }

  /** Only asks. False when the service knows of no such order; rejects when it does not answer. */
  async function ask(localId: string): Promise<boolean> {
    const card = cardNamed(localId)
    if (!card) return true
    const isSameUser = sameUser()
    const { taskId, requestId } = card
    /** It may have been ordered again meanwhile. */
    const isCurrent = () => isSameUser() && cardNamed(localId)?.requestId === requestId
    if (taskId > 0) {
      try {
        const { data } = await getGenerationTask(taskId, silent)
        if (isCurrent()) await follow(localId, { ...data, id: taskId })
      } catch (error) {
        if (!isRecordMissing(error)) throw error
        // Deleted with its ad.
        if (isCurrent()) change(localId, { status: 'failed', errorMsg: '' })
      }
      return true
    }
    if (!requestId) return false
    const { task, adId, adName, media } = (await lookupAiTask(requestId)).data
    if (!isCurrent()) return true
    if (!task) return false
    change(localId, {
      ...(adId && { adId }),
      ...(adName && { title: adName }),
      ...(media.length && { media }),
    })
    const flow = settleOrder({ ...card, adId: adId || card.adId })
    await follow(localId, task, flow)
    return true
  }

  // Somebody else has conversations of their own.
  watch(
    () => user.userInfo?.id,
    () => {
      cutOff.clear()
      lists.value = {}
      sending.value = new Set()
    },
    { flush: 'sync' },
  )

  return {
    writer,
    pages,
    cardsOf,
    cardNamed,
    put,
    change,
    isSending,
    sendAll,
    sendAgain,
    ask,
    follow,
  }
})
