import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { showToast } from 'vant'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { sameUser } from '@/core/async/sameUser'
import { whenTypingRests } from '@/core/async/whenTypingRests'
import { errorCode } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { plainCopy } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { needsFork } from '@/creation/engine/draft/derivation'
import { generationInputKey } from '@/creation/engine/request/generationInputKey'
import { catchUp, isSame } from '@/creation/engine/session/catchUp'
import { isBlank } from '@/creation/engine/session/unsavedWork'
import type { Creator } from '@/creation/engine/session/useCreatorDraft'
import { lineageOf } from '@/creation/engine/session/useSaving'
import {
  getConversation,
  isCloudMissing,
  saveConversation,
  type ConversationRecord,
  type ConversationSnapshot,
} from './conversation'
import { parseConversationConflict, type ConflictNotice } from './conversationConflict'
import { mergeCards, mergeConversationJobs } from './conversationJob'
import { conversationTitle } from './conversationTitle'
import { readLocalConversation, writeLocalConversation } from './localCopies'
import { createRevisions, isSaidAlike } from './revisions'
import { withUnsentOf, type CreatorTaskEntry } from './taskCard'
import { useTaskCardsStore } from './taskCards'
import { useConversationName } from './useConversationName'

const SAVE_AFTER = 800

/** Keeps the talk with its cards on the phone and in the cloud, and brings both together. */
export function useCloudConversation({ work, versions, leaving }: Creator) {
  const store = useTaskCardsStore()
  const userId = useUserStore().userInfo?.id
  const isSameUser = sameUser()
  const isHere = latestWins()()
  const { conversationId, ensureConversationId, isAnswered, isNewestPage } = useConversationName(work)
  /** Found in the history: where it was begun, it may have an ad that this phone does not know. */
  const isFromElsewhere = conversationId.value !== '' && isBlank(work.plain.value)

  const stage = ref<'loading' | 'open' | 'failed'>('open')
  const tasks = computed(() => store.cardsOf(conversationId.value))
  const conflictNotice = shallowRef<ConflictNotice | null>(null)
  const syncing = ref(false)
  /** The service may be one that keeps no conversations. */
  let isOffered = true
  const revisions = createRevisions()
  let turn = 0
  /** Something is not on the phone yet. What another window has kept since must not give way to what is older. */
  let hasNews = false

  const isOwn = () => isSameUser() && isNewestPage()
  const isEmpty = () => isBlank(work.plain.value) && tasks.value.length === 0
  const hasUnsaved = () => revisions.hasUnsaved(work.plain.value)

  function snapshot(): ConversationSnapshot {
    const draft = work.plain.value
    return {
      conversationId: conversationId.value,
      storeId: draft.storeId,
      title: conversationTitle(work.ad.value?.name || draft.name, draft),
      step: work.step.value,
      draft,
      tasks: plainCopy(tasks.value),
      revision: revisions.latest(),
      updatedAt: new Date().toISOString(),
    }
  }

  /** On the phone. */
  async function keep(): Promise<void> {
    if (!conversationId.value || !isOwn() || stage.value !== 'open' || isEmpty()) return
    const note = {
      ...revisions.noteFor(work.plain.value),
      ...work.standing.value,
      draftId: work.draftId.value,
    }
    hasNews = false
    await writeLocalConversation(userId, { ...snapshot(), ...note, turn: ++turn })
  }

  let latest: Promise<unknown> = Promise.resolve()
  /** One after the other: each meets the cloud with what the one before has learnt. */
  function inTurn<T>(act: () => Promise<T>): Promise<T> {
    const result = latest.then(async () => {
      syncing.value = true
      return act().finally(() => (syncing.value = false))
    })
    latest = result.catch(() => {})
    return result
  }

  async function put(): Promise<boolean> {
    if (!conversationId.value || !isOwn() || stage.value !== 'open') return false
    if (isEmpty() || revisions.hasAll(work.plain.value, tasks.value)) return true
    if (!isOffered || conflictNotice.value || !navigator.onLine) return false
    const sent = snapshot()
    revisions.send(sent.updatedAt)
    void keep()
    try {
      const { title, storeId } = sent
      const { data } = await saveConversation(sent.conversationId, {
        title,
        storeId: storeId || null,
        snapshot: sent,
        expectedRevision: sent.revision,
        syncWriter: store.writer,
      })
      if (!isOwn()) return false
      confirm(data.revision || sent.revision, sent)
      return true
    } catch (error) {
      return isOwn() && (await whyNot(error))
    }
  }

  function confirm(next: number, standing: Pick<ConversationRecord, 'draft' | 'tasks'>): void {
    revisions.confirm(next, standing)
    conflictNotice.value = null
    if (standing.draft) work.markSynced(standing.draft)
    void keep()
  }

  async function whyNot(error: unknown): Promise<boolean> {
    const conflict = parseConversationConflict(error)
    if (!conflict) {
      if (isCloudMissing(error)) isOffered = false
      return false
    }
    // An earlier save got through, and its answer did not.
    if (conflict.syncWriter === store.writer && conflict.latestRevision > revisions.latest()) {
      revisions.skipTo(conflict.latestRevision)
      return put()
    }
    // The same may have been said there.
    const isSettled = await meet().then(
      () => !conflictNotice.value,
      () => false,
    )
    if (isSettled) return put()
    if (hasUnsaved()) conflictNotice.value = conflict
    return false
  }

  const isFinished = () => work.media.value.length > 0

  /** A finished ad stays as it is: only where the same was asked for, it is the one that a draft is about. */
  function isOfAd(draft: CreationDraft): boolean {
    const own = work.plain.value
    if (!work.adId.value || !isSame(lineageOf(own), lineageOf(draft)) || needsFork(draft)) return false
    return !isFinished() || generationInputKey(draft) === generationInputKey(own)
  }

  /** Says what was said elsewhere, in place of what was said here. False while that has to wait. */
  function say(draft: CreationDraft): boolean {
    const next = withUnsentOf(work.plain.value, draft)
    if (!isOfAd(draft)) return versions.restart(next)
    if (work.isLocked.value) return false
    work.draft.value = next
    return true
  }

  /** Goes on from what was said in another window or on another phone. False while that has to wait. */
  function goOnFrom(draft: CreationDraft): boolean {
    if (work.adId.value) return isSaidAlike(work.plain.value, draft) || say(draft)
    work.takeKept(draft)
    return true
  }

  /** Only what nobody has changed here gives way to what was saved elsewhere, and no finished ad does. */
  function take(record: ConversationRecord): void {
    const { draft } = record
    const isKnown = revisions.isKnown(record, work.plain.value)
    store.put(conversationId.value, cardsWith(record))
    const stays = hasUnsaved() || (draft && isFinished() && !isOfAd(draft))
    if (!isKnown && (stays || (draft && !goOnFrom(draft)))) {
      conflictNotice.value = { latestRevision: record.revision, syncWriter: '' }
      return
    }
    confirm(record.revision, record)
  }

  /** An order that is on its way from here knows its own state best. */
  function cardsWith(record: ConversationRecord): CreatorTaskEntry[] {
    const merged = mergeConversationJobs(mergeCards(tasks.value, record.tasks), record.jobs)
    return merged.map(
      (card) => (store.isSending(card.localId) && store.cardNamed(card.localId)) || asFound(card),
    )
  }

  /** Reads what the cloud has. Rejects when nobody can say. */
  async function meet(): Promise<void> {
    try {
      const { data } = await getConversation(conversationId.value)
      if (isOwn()) take(data)
    } catch (error) {
      if (!isOwn()) return
      const code = errorCode(error)
      if (code === 405) isOffered = false
      // Nothing is saved yet.
      else if (code === 404) revisions.reset()
      else throw error
    }
  }

  /** Nobody knows whether an order arrived that was being sent when the app was closed. */
  function asFound(card: CreatorTaskEntry): CreatorTaskEntry {
    const isLost = card.status === 'submitting' && !store.isSending(card.localId)
    return { ...card, ...(isLost && { status: 'unknown', uncertain: true }) }
  }

  async function load(): Promise<void> {
    const id = conversationId.value
    stage.value = 'loading'
    const copy = await readLocalConversation(userId, id)
    if (!isOwn() || !isHere()) return
    if (copy) {
      turn = copy.turn
      revisions.goOn(copy)
      const known = tasks.value.length > 0 ? tasks.value : copy.tasks
      store.put(id, known.map(asFound))
      if (!work.adId.value || copy.adId !== work.adId.value) goOnFrom(copy.draft)
      // The ad has the rest, and what was changed in it since.
      else if (copy.baseline) catchUp(work.draft.value, copy.baseline, copy.draft)
      open()
    } else revisions.begin(work.plain.value)
    try {
      await meet()
      open()
    } catch {
      if (!copy) stage.value = 'failed'
    }
  }

  function open(): void {
    stage.value = 'open'
    if (work.step.value === 'intent' && !isEmpty()) work.step.value = 'brief'
    void keep()
  }

  /** Takes what was saved elsewhere in place of what was said here. What is not sent yet stays. */
  async function resolveConflict(): Promise<boolean> {
    if (!conflictNotice.value) return false
    return inTurn(async () => {
      try {
        const { data } = await getConversation(conversationId.value)
        if (!isOwn() || !isHere()) return false
        if (data.draft && !say(data.draft)) throw new Error('something is being made or saved')
        store.put(conversationId.value, cardsWith(data))
        confirm(data.revision, data)
        showToast(t('creatorSession.syncSuccess'))
        return true
      } catch {
        if (isHere()) showToast(t('creatorSession.syncFailed'))
        return false
      }
    })
  }

  const save = () => {
    clearTimeout(timer)
    return inTurn(put)
  }
  const typing = whenTypingRests(keep)
  let timer: ReturnType<typeof setTimeout> | undefined
  function touch(): void {
    if (!conversationId.value) return
    hasNews = true
    typing.typed()
    clearTimeout(timer)
    timer = setTimeout(save, SAVE_AFTER)
  }
  watch([work.plain, work.standing], touch)
  watch(tasks, touch, { deep: true })

  /** Another window may have saved the talk as an ad since. */
  async function findAd(): Promise<void> {
    const copy = await readLocalConversation(userId, conversationId.value)
    const isFree = !work.adId.value && !work.isBusy.value && tasks.value.length === 0
    if (copy && isFree && isHere() && isSame(lineageOf(copy.draft), lineageOf(work.plain.value)))
      work.adId.value = copy.adId
  }

  /** Brings the cards here that another window has ordered since. */
  async function findCards(): Promise<void> {
    const copy = await readLocalConversation(userId, conversationId.value)
    const found = copy?.tasks.filter(({ localId }) => !store.cardNamed(localId)) ?? []
    if (found.length === 0 || !isOwn()) return
    store.put(conversationId.value, [...tasks.value, ...found.map(asFound)])
    for (const { localId } of found) void store.ask(localId).catch(() => {})
  }

  async function catchUpWithOthers(): Promise<void> {
    await findAd()
    await meet().catch(() => {})
  }

  /** The page asks for it, too. */
  async function loadAgain(): Promise<void> {
    if (stage.value === 'failed') await load()
  }

  function comeBack(): Promise<unknown> {
    if (!conversationId.value || stage.value === 'loading') return Promise.resolve()
    return stage.value === 'failed' ? inTurn(loadAgain) : inTurn(catchUpWithOthers).then(save)
  }
  watch(comebacks, comeBack)

  const keepNow = () => void (hasNews && keep())
  document.addEventListener('visibilitychange', keepNow)
  window.addEventListener('pagehide', keepNow)
  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', keepNow)
    window.removeEventListener('pagehide', keepNow)
    keepNow()
    void save()
  })

  leaving.keepBy(save, () => isAnswered() && !isFromElsewhere && !work.adId.value && tasks.value.length === 0)

  if (conversationId.value) void inTurn(load).then(save)

  return {
    conversationId,
    stage,
    tasks,
    conflictNotice,
    syncing,
    reload: comeBack,
    ensureConversationId,
    findCards,
    keep,
    save,
    resolveConflict,
  }
}

export type CloudConversation = ReturnType<typeof useCloudConversation>
