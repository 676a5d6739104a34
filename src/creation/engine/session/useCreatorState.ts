import { computed, onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'
import { listGeneratedMedia } from '@/ads/adContent'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { whenTypingRests } from '@/core/async/whenTypingRests'
import { isNativePlatform } from '@/core/platform/platform'
import { plainCopy } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { stableStringify } from '@/core/stableStringify'
import { useUserStore } from '@/core/stores/user'
import { useGenTasksStore } from '@/generation/genTasks'
import { ownName } from '../draft/adName'
import type { CreationDraft } from '../draft/creationDraft'
import { originIdOf } from '../draft/derivation'
import { followCurrency } from '../prices/followCurrency'
import { generationInputKey } from '../request/generationInputKey'
import { createAdOnce } from './adCreation'
import { catchUp } from './catchUp'
import { orderOnce } from './generationOrder'
import { draftIdOfAd, sessionCopy } from './sessionCopy'
import { isNothing } from './unsavedWork'
import type { DraftOnPage } from './useOpenedDraft'

/** What a closed page was saving gets this long to arrive before anything newer is sent. */
const ARRIVAL = 5000

type Activity = 'saving' | 'uploading' | 'starting' | 'checking'

export type CreatorState = ReturnType<typeof useCreatorState>

/** A draft, the ad that it is saved as and what is being made of it: what all parts of the creator share. */
export function useCreatorState(opened: DraftOnPage, isPageWorking: () => boolean) {
  const userId = useUserStore().userInfo?.id
  const tasks = useGenTasksStore()
  const isHere = latestWins()()

  const { draftId } = opened
  const draft = ref(opened.draft) as Ref<CreationDraft>
  // Read once after each change, for all that follows from it: a long menu has thousands of fields.
  const text = computed(() => stableStringify(draft.value))
  /** The draft as it stands, as plain values. */
  const plain = computed(() => JSON.parse(text.value) as CreationDraft)
  /** The draft without the merchant's unsaved changes; null where all of it is one. */
  const baseline = shallowRef(opened.baseline)
  /** What the service has, as far as is known. */
  const saved = shallowRef(opened.saved)
  const ad = shallowRef<Ad | null>(opened.ad)
  /** Known as soon as the service has named it. */
  const adId = ref(opened.adId)
  const step = ref(opened.step)
  /** What went wrong, for the merchant to read. */
  const problem = ref(opened.problem)

  const creation = computed(() => createAdOnce(userId, draftId.value))
  const order = computed(() => (adId.value > 0 ? orderOnce(userId, adId.value) : null))
  /** The generation that the page follows; 0 for none. */
  const taskId = ref(0)
  /** The last one came to its end without a picture or film. */
  const isEmpty = ref(opened.isEmpty)
  const hasGoneBack = ref(opened.hasGoneBack ?? false)
  const input = computed(() => generationInputKey(plain.value))
  const acceptedInput = ref('')
  /** The merchant has confirmed this very brief: what is changed in it takes that back. */
  const accepted = computed({
    get: () => acceptedInput.value === input.value,
    set: (is) => void (acceptedInput.value = is ? input.value : ''),
  })

  const activity = ref<Activity | ''>('')
  const isBusy = computed(() => activity.value !== '' || isPageWorking())

  /** Does one thing after the other. What is asked for meanwhile is not done. */
  async function run<T>(next: Activity, act: () => Promise<T>): Promise<T | undefined> {
    if (isBusy.value) return undefined
    activity.value = next
    problem.value = ''
    try {
      return await act()
    } finally {
      activity.value = ''
    }
  }

  const mayArrive = ref(opened.mayArrive)
  const arrival = mayArrive.value && new Promise((arrived) => setTimeout(arrived, ARRIVAL))
  if (arrival) void arrival.then(() => (mayArrive.value = false))

  const media = computed(() => listGeneratedMedia(ad.value))
  /** "unknown" while nobody can say whether the service has heard of what the merchant ordered. */
  const status = computed(() => {
    if (order.value?.open.value && activity.value !== 'starting') return 'unknown'
    return taskId.value ? (tasks.getTask(taskId.value)?.status ?? 'processing') : 'none'
  })
  const isGenerating = computed(() => status.value !== 'none')
  const isLocked = computed(() => isBusy.value || isGenerating.value)

  const baselineText = computed(() => stableStringify(baseline.value))
  const isDirty = computed(() => text.value !== baselineText.value)
  /** Something of the merchant's would be gone with this page. What is generated can no longer be saved, and is kept here. */
  const hasUnsaved = computed(() => {
    if (media.value.length > 0 || isGenerating.value) return false
    if (creation.value.open.value) return true
    return isDirty.value && (adId.value > 0 || !isNothing(plain.value, baseline.value))
  })

  /** It was answered in a talk, and only the talk has it. */
  const lacksAd = ref(opened.lacksAd)

  const copy = computed(() => sessionCopy(userId, draftId.value))
  /** The phone refuses to keep the draft beyond this visit. */
  const isCacheFull = ref(false)

  /** Something was typed and is not kept yet: a browser takes long to write a long draft, and would with each letter. */
  let hasNews = false
  /** Keeps the draft over a reload. Every change does that by itself. */
  function persist(): boolean {
    hasNews = false
    const isInAd = adId.value > 0 && !isDirty.value
    const unsaved = isInAd
      ? { draft: null, baseline: null }
      : { draft: plain.value, baseline: baseline.value }
    const isSaving = mayArrive.value || activity.value === 'saving' || activity.value === 'starting'
    const known = {
      adId: adId.value,
      step: step.value,
      isSaving,
      lacksAd: lacksAd.value,
      hasGoneBack: hasGoneBack.value,
    }
    isCacheFull.value = !copy.value.write({ ...known, ...unsaved })
    return !isCacheFull.value
  }
  const keepNews = () => void (hasNews && persist())
  const typing = whenTypingRests(keepNews)
  watch([draftId, adId, step, baseline, activity, mayArrive, lacksAd, hasGoneBack], persist)
  watch(text, persist, { once: true })
  watch(text, () => {
    // The phone's app writes beside the page, which need not wait; once the page closes, it would be too late.
    if (isNativePlatform() || !document.activeElement?.matches('input, textarea')) return void persist()
    hasNews = true
    typing.typed()
  })
  document.addEventListener('visibilitychange', keepNews)
  window.addEventListener('pagehide', keepNews)

  const discarded = ref('')
  /** The merchant gives the changes up. They go with the page, and stay where the next one does not come. */
  function discard(): void {
    discarded.value = text.value
  }
  const isGivenUp = () => discarded.value === text.value
  /**
   * What whoever comes back finds: the ad, and the draft without the changes that it lacks, null where there are none. With
   * the changes given up, it is the ad as it is saved, or the one that this was to be a version of.
   */
  const standing = computed(() => {
    if (isGivenUp()) return { adId: adId.value || originIdOf(draft.value), baseline: null }
    return { adId: adId.value, baseline: adId.value && isDirty.value ? baseline.value : null }
  })
  function forget(): void {
    copy.value.remove()
    // A result may have been opened from a list, too.
    sessionCopy(userId, draftIdOfAd(adId.value)).remove()
    creation.value.settle()
  }
  onScopeDispose(() => {
    document.removeEventListener('visibilitychange', keepNews)
    window.removeEventListener('pagehide', keepNews)
    // What went with a deleted account does not come back.
    if (hasNews && copy.value.read()) persist()
    if (!isGivenUp()) return
    forget()
    const { adId: standingId } = standing.value
    if (standingId) copy.value.write({ adId: standingId, step: 'brief', draft: null, baseline: null })
  })

  /** For what a page fills in by itself, which is no change of the merchant's. */
  function fillIn(write: (draft: CreationDraft) => void): void {
    const before = plain.value
    write(draft.value)
    if (!baseline.value) return
    const filled = plainCopy(baseline.value)
    catchUp(filled, before, plain.value)
    baseline.value = filled
  }

  /** What is kept elsewhere does not know of a new currency that the draft has gone along with. */
  function inCurrency(kept: CreationDraft): CreationDraft {
    const copy = plainCopy(kept)
    followCurrency(copy, opened.formerCurrency)
    return copy
  }

  /** For a page that keeps the draft in a way of its own as long as it has no ad: what is kept there now. */
  function markSynced(kept = plain.value): void {
    if (!adId.value) baseline.value = inCurrency(kept)
  }

  /** The same, as it was found there. What was changed here since stays on top of it. */
  function takeKept(kept: CreationDraft): void {
    if (adId.value) return
    const found = inCurrency(kept)
    if (baseline.value) catchUp(draft.value, baseline.value, found)
    baseline.value = found
  }

  /** What the service has now. What was changed here since `before` stays on top of it. */
  function takeSaved(standing: CreationDraft, before: CreationDraft): void {
    catchUp(draft.value, before, standing)
    saved.value = standing
    baseline.value = plainCopy(standing)
  }

  /** Another ad begins. The one that stood here stays as the service has it. */
  function beginAnew(next: CreationDraft, unchanged: CreationDraft): void {
    forget()
    draft.value = { ...next, name: ownName(next) }
    baseline.value = { ...unchanged, name: ownName(unchanged) }
    saved.value = null
    ad.value = null
    adId.value = 0
    taskId.value = 0
    isEmpty.value = false
    hasGoneBack.value = false
    accepted.value = false
    problem.value = ''
    step.value = 'brief'
    draftId.value = newRequestId()
    persist()
  }

  return {
    draft,
    plain,
    input,
    baseline,
    saved,
    ad,
    adId,
    draftId,
    step,
    problem,
    creation,
    order,
    taskId,
    isEmpty,
    hasGoneBack,
    accepted,
    activity,
    run,
    arrival,
    media,
    status,
    isBusy,
    isGenerating,
    isLocked,
    isDirty,
    hasUnsaved,
    lacksAd,
    isCacheFull,
    persist,
    discard,
    standing,
    fillIn,
    markSynced,
    takeKept,
    takeSaved,
    beginAnew,
    isHere,
  }
}
