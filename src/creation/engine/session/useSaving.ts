import { showToast } from 'vant'
import { watch } from 'vue'
import { listGeneratedMedia } from '@/ads/adContent'
import type { Ad } from '@/core/api/adRecord'
import { getAd, updateAd } from '@/core/api/ads'
import { applyChange } from '@/core/async/applyChange'
import { isRefused, isRecordMissing, serviceErrorText } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { fromJson, plainCopy } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { joinedSentences } from '@/core/text/joined'
import { trimmed } from '@/core/text/trimmed'
import { getActiveGeneration } from '@/generation/api'
import { nameByTheme, ownName } from '../draft/adName'
import { draftBrandStore } from '../draft/brand'
import type { CreationDraft } from '../draft/creationDraft'
import { forkDraft } from '../draft/derivation'
import { buildAdPayload } from '../request/adPayload'
import { generationInputKey } from '../request/generationInputKey'
import { orderedOf, savedDraft, sentDraft } from './adCreation'
import { catchUp, isSame } from './catchUp'
import { findOrderedElsewhere } from './orderedElsewhere'
import type { CreatorState } from './useCreatorState'
import type { Following } from './useFollowing'

/** An ad that was only just made may be on its way through the service this long. */
const SETTLING = 60_000
const silent = { silent: true }

const named = (draft: CreationDraft): CreationDraft =>
  plainCopy({ ...draft, name: trimmed(draft.name) || nameByTheme(draft) })

/** What an ad has grown out of. */
export function lineageOf(draft: CreationDraft) {
  const { parentAdId, revision, ancestors, creativeId, derivedFrom } = draft
  return { parentAdId, revision, ancestors, creativeId, derivedFrom }
}

/** The draft as its ad has it, and the ad's latest generation; 0 for none. */
interface StoredDraft {
  draft: CreationDraft
  latestTaskId: number
}

/** Brings the draft into its ad, and makes sure that it stands there. */
export function useSaving(state: CreatorState, { follow, show }: Following) {
  const { draft, draftId, plain, saved, ad, adId, media, creation, problem, isHere } = state
  const context = useContextStore()
  const userId = useUserStore().userInfo?.id
  /** What was sent without a clear answer, and what it was made of: the service may have it all the same. */
  let sent: { final: CreationDraft; before: CreationDraft } | null = null
  let knownFrom = 0
  let begunAt = Date.now()
  watch(draftId, () => (begunAt = Date.now()), { flush: 'sync' })

  const bodyOf = (final: CreationDraft) => buildAdPayload(final, draftBrandStore(final, context.stores))

  const orderedHere = () => orderedOf(userId, draftId.value, plain.value)

  /** Makes the ad. After a lost answer it is the one that was asked for first, whatever was typed since. */
  async function create(isToOrder: boolean): Promise<void> {
    const before = plain.value
    const requestId = newRequestId()
    const fresh = named(forkDraft(before))
    const ordered = orderedHere()
    const outcome = await creation.value.submit({ requestId, body: bodyOf(fresh) })
    if (outcome.kind === 'done' && isToOrder) ordered.write({ adId: outcome.answer, at: Date.now() })
    if (!isHere()) return
    if (outcome.kind === 'refused' && isRecordMissing(outcome.error) && before.parentAdId) {
      // Somebody has deleted the ad that this was to be a newer version of.
      Object.assign(draft.value, { parentAdId: 0, revision: 1, ancestors: [] })
      return create(isToOrder)
    }
    if (outcome.kind !== 'done') throw outcome.error
    const made = sentDraft(outcome.sent)
    adId.value = outcome.answer
    knownFrom = Date.now() + SETTLING
    const isFirstTry = outcome.sent.requestId === requestId
    // Neither its lineage nor the name that came with it was changed by the merchant.
    const name = fresh.name === made.name ? before.name : made.name
    state.takeSaved(made, isFirstTry ? before : { ...made, ...lineageOf(before), name })
  }

  async function put(id: number, final: CreationDraft, body: object): Promise<Ad> {
    let found = null as Ad | null
    let failure: unknown
    const isDone = async () => {
      found = (await getAd(id, silent)).data
      return isSame(savedDraft(found), final)
    }
    async function send(): Promise<void> {
      try {
        await updateAd(id, body, silent)
        if (!(await isDone())) throw new Error('kept otherwise than sent')
      } catch (error) {
        failure = error
        throw error
      }
    }
    const outcome = await applyChange({ send, isDone, refused: '' })
    if (outcome !== true || !found) throw failure
    return found
  }

  /** The ad and its latest generation. Null once somebody has deleted it. */
  async function read(id: number) {
    try {
      const answers = await Promise.all([getAd(id, silent), getActiveGeneration(id, silent)])
      return { standing: answers[0].data, task: answers[1].data }
    } catch (error) {
      if (isRecordMissing(error) && (ad.value || Date.now() > knownFrom)) return null
      throw error
    }
  }

  /** Another window or phone may have ordered the very same brief, which is not to be paid twice. */
  async function findOrdered(isToOrder: boolean): Promise<void> {
    const fresh = forkDraft(plain.value)
    const orderedId = (await findOrderedHere(fresh)) ?? (isToOrder && (await findOrderedElsewhere(fresh)))
    if (!orderedId || !isHere()) return
    adId.value = orderedId
    // It may be the one whose answer got lost here.
    creation.value.settle()
    orderedHere().write({ adId: orderedId, at: Date.now() })
  }

  /** The ad that this phone has ordered of it: 0 where the merchant wants another one, null where it knows of none. */
  async function findOrderedHere(fresh: CreationDraft): Promise<number | null> {
    const ordered = orderedHere().read()
    const found = ordered && (await read(ordered.adId))
    const theirs = found && savedDraft(found.standing)
    if (!theirs || generationInputKey(theirs) !== generationInputKey(fresh)) return null
    // Whoever asks for the same once more after the result wants another one.
    const isAgain = fresh.parentAdId || (fresh.derivedFrom && ordered.at < begunAt)
    return isAgain && listGeneratedMedia(found.standing).length > 0 ? 0 : ordered.adId
  }

  /** Rejects when nobody can say that the draft stands in its ad. */
  async function store(isToOrder: boolean): Promise<StoredDraft | null> {
    if (!adId.value) await findOrdered(isToOrder)
    else if (isToOrder) orderedHere().write({ adId: adId.value, at: Date.now() })
    if (!isHere()) return null
    if (!adId.value) await create(isToOrder)
    await state.arrival
    if (!isHere()) return null
    const before = plain.value
    const found = await read(adId.value)
    if (!isHere()) return null
    if (!found) {
      ad.value = null
      adId.value = 0
      knownFrom = 0
      return store(isToOrder)
    }
    const { standing, task } = found
    const isRunning = task?.status === 'pending' || task?.status === 'processing'
    if (isRunning) await follow(task)
    else if (listGeneratedMedia(standing).length > 0) show(standing)
    else return { draft: await write(standing, before), latestTaskId: task?.id ?? 0 }
    return null
  }

  /** What was changed here goes on top of whatever others have saved meanwhile. */
  async function write(standing: Ad, before: CreationDraft): Promise<CreationDraft> {
    const theirs = savedDraft(standing)
    if (!theirs) throw new Error('the ad has become another')
    const merged = plainCopy(before)
    const base = sent && isSame(theirs, sent.final) ? sent.before : saved.value
    catchUp(merged, base ?? theirs, theirs)
    if (merged.name === theirs.name) merged.name = ownName(theirs)
    const final = named(merged)
    sent = { final, before }
    const body = bodyOf(final)
    const stands =
      isSame(theirs, final) &&
      (!body.templateData || isSame(fromJson(standing.templateData), body.templateData))
    const found = stands ? standing : await put(standing.id, final, body)
    sent = null
    if (isHere()) {
      state.takeSaved(final, before)
      ad.value = found
    }
    return final
  }

  /** The same, telling the merchant why it failed. */
  async function storeOrTell(isToOrder = false): Promise<StoredDraft | null> {
    try {
      return await store(isToOrder)
    } catch (error) {
      const reason = isRefused(error) && serviceErrorText(error)
      problem.value = joinedSentences(t('aic.saveFailed'), reason)
      return null
    }
  }

  /** False without a problem means that the ad is being generated or finished elsewhere. */
  async function save({ isQuiet = false } = {}): Promise<boolean> {
    // A result stays what it is.
    if (state.isLocked.value || media.value.length > 0) return false
    const stored = await state.run('saving', () => storeOrTell())
    if (stored && !isQuiet) showToast(t('aic.saved'))
    return Boolean(stored)
  }

  return { save, storeOrTell }
}

export type Saving = ReturnType<typeof useSaving>
