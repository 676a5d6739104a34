import { listGeneratedMedia } from '@/ads/adContent'
import { characterKey, isOfficialCharacterAsset, resolveCharacterPicks } from '@/characters/characterRefs'
import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import { checkCharacters, listCharacters } from '@/core/api/characters'
import { errorCode } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { plainCopy } from '@/core/records'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { getActiveGeneration, type GenerationTask } from '@/generation/api'
import { draftBrandStore, hasBrand, storeLogoUrl } from '../draft/brand'
import type { CreationDraft } from '../draft/creationDraft'
import { followCurrency } from '../prices/followCurrency'
import { newDraft } from '../draft/newDraft'
import { savedDraft } from './adCreation'
import { catchUp, isSame } from './catchUp'
import { sessionCopy, type EditingStep, type SessionCopy } from './sessionCopy'

const silent = { silent: true }

/** What the address of a page asks for. */
export interface AskedDraft {
  draftId: string
  /** 0 where it names no ad, or no store. */
  adId: number
  storeId: number
  /** The character, as `characterKey` names it, that a new ad begins with. */
  character: string
  /** The same for one that was just made for this ad, new or not. */
  madeCharacter: string
  /** The talk about it is kept, and goes on when the ad is gone. */
  hasTalk: boolean
}

export interface NewDraft {
  method: CreationDraft['method']
  /** What the page fills in before the merchant does anything. */
  prepareNew?: (draft: CreationDraft) => void
}

export interface OpenedDraft {
  draft: CreationDraft
  /** The draft without the merchant's unsaved changes; null where all of it is one. */
  baseline: CreationDraft | null
  /** What the service has, as far as is known. */
  saved: CreationDraft | null
  ad: Ad | null
  adId: number
  step: EditingStep
  /** The ad's current or last one. */
  generation: GenerationTask | null
  /** It came to its end without a picture or film, and the merchant has not gone back to the brief since. */
  isEmpty: boolean
  /** What the merchant is to know about it. */
  problem: string
  /** A save that was cut off may still reach the service. */
  mayArrive: boolean
  /** It was answered in a talk, and only the talk has it. */
  lacksAd: boolean
  hasGoneBack?: boolean
  /** The merchant's setting when the draft was last kept on this phone; empty where it never was. */
  formerCurrency: string
}

type Opened = Omit<OpenedDraft, 'problem' | 'mayArrive' | 'lacksAd' | 'hasGoneBack' | 'formerCurrency'>

const isOwnStore = (storeId: number) => useContextStore().stores.some(({ id }) => id === storeId)

const currentStoreId = () => useContextStore().currentStoreId ?? 0

/** A form offers the products of its store, and no other way to choose one. */
const lacksStore = ({ method, storeId, items }: CreationDraft) =>
  method === 'template' && !storeId && !items.some(({ productId }) => productId)

/** Whose stores they are decides whose draft it is. */
function demandStore(storeId: number): void {
  if (storeId && !isOwnStore(storeId)) throw new Error('a store of nobody here')
}

async function loadStores(): Promise<void> {
  const context = useContextStore()
  await context.loadStores(true, silent)
  if (context.storesError) throw context.storesFailure
}

const hasChanges = ({ draft, baseline }: SessionCopy) => draft !== null && !isSame(draft, baseline)

/** Null where the ad is gone and the merchant has words that belonged to it: they begin a new one. */
async function readAd(adId: number, hasWords: boolean) {
  try {
    const [{ data: ad }, { data: generation }] = await Promise.all([
      getAd(adId, silent),
      getActiveGeneration(adId, silent),
    ])
    if (ad.id !== adId) throw new Error('another ad')
    return { ad, generation }
  } catch (error) {
    if (errorCode(error) === 404 && hasWords) return null
    throw error
  }
}

/** An ad with the changes that were not saved when its page was last seen. Null for an ad of another kind. */
function reopen(ad: Ad, generation: GenerationTask | null, copy: SessionCopy | null): Opened | null {
  const saved = savedDraft(ad)
  if (!saved) return null
  demandStore(saved.storeId)
  const hasMedia = listGeneratedMedia(ad).length > 0
  const baseline = plainCopy(saved)
  // What was picked since is of the store that the form had then.
  if (!hasMedia && lacksStore(saved)) baseline.storeId = copy?.draft?.storeId || currentStoreId()
  const draft = copy?.draft ?? plainCopy(baseline)
  if (copy?.draft && copy.baseline) catchUp(draft, copy.baseline, baseline)
  const isEmpty = generation?.status === 'done' && !copy?.hasGoneBack && !hasMedia
  const known = { saved, ad, adId: ad.id, generation, isEmpty }
  return { ...known, draft, baseline, step: copy?.step ?? 'brief' }
}

function begin({ storeId }: AskedDraft, { method, prepareNew }: NewDraft, copy: SessionCopy | null): Opened {
  const isNew = { saved: null, ad: null, adId: 0, generation: null, isEmpty: false }
  if (copy?.draft) {
    const { draft, step, currency = '' } = copy
    const baseline = copy.adId ? null : copy.baseline
    for (const one of [draft, baseline]) if (one) followCurrency(one, currency)
    // What was typed outlives a store that was deleted since.
    if (!isOwnStore(draft.storeId)) draft.storeId = 0
    if (lacksStore(draft)) for (const one of [draft, baseline]) if (one) one.storeId = currentStoreId()
    return { ...isNew, draft, step, baseline }
  }
  const ownStoreId = storeId || currentStoreId()
  demandStore(ownStoreId)
  const draft = newDraft(method, ownStoreId)
  prepareNew?.(draft)
  return { ...isNew, draft, step: 'intent', baseline: plainCopy(draft) }
}

/** A form's brand is its store as it is now. A talk may have settled on a logo of its own. */
function refreshLogo({ draft, baseline }: Opened): void {
  for (const one of [draft, baseline]) {
    // Nothing was begun yet where no template is chosen.
    if (!one?.template || one.method !== 'template' || one.dialogue || !hasBrand(one)) continue
    const store = draftBrandStore(one, useContextStore().stores)
    if (store) one.logo = storeLogoUrl(store)
  }
}

/** Characters come and go in the library. The result tells whether the wanted one is there. */
async function refreshCharacters(opened: Opened, wanted: string, isNew: boolean): Promise<boolean> {
  const { draft, baseline } = opened
  const lists = [draft, baseline].flatMap((one) => [one, one?.dialogue?.pending]).filter((one) => !!one)
  if (!wanted && !lists.some(({ characters }) => characters.length > 0)) return true

  const { data: library } = await listCharacters(silent)
  for (const list of lists) list.characters = resolveCharacterPicks(list.characters, library)
  if (!wanted) return true
  const character = [...library.official, ...library.personal].find((one) => characterKey(one) === wanted)
  if (!character?.available) return false
  draft.characters = [character]
  if (!isNew) return true
  if (baseline) baseline.characters = [character]
  opened.step = 'materials'
  return true
}

async function hasWithdrawnPictures({ images, reference }: CreationDraft): Promise<boolean> {
  const official = [...images, reference].filter(isOfficialCharacterAsset)
  if (official.length === 0) return false
  return (await checkCharacters([], official)).data.unavailableUrls.length > 0
}

/** Finds the draft that an address asks for, or begins one. Null for an ad that was made in another way. */
export async function openDraft(asked: AskedDraft, rules: NewDraft): Promise<OpenedDraft | null> {
  const kept = sessionCopy(useUserStore().userInfo?.id, asked.draftId).read()
  const copy = asked.adId && kept?.adId !== asked.adId ? null : kept
  const adId = asked.adId || copy?.adId
  const hasWords = asked.hasTalk || (copy !== null && hasChanges(copy))
  const [found] = await Promise.all([adId ? readAd(adId, hasWords) : null, loadStores()])
  const opened = found ? reopen(found.ad, found.generation, copy) : begin(asked, rules, copy)
  if (!opened) return null
  refreshLogo(opened)

  const isNew = !opened.ad && !copy?.draft
  const wanted = asked.madeCharacter || (isNew ? asked.character : '')
  const isComplete =
    (await refreshCharacters(opened, wanted, isNew)) && !(await hasWithdrawnPictures(opened.draft))
  const problem = isComplete ? '' : t('characters.unavailable')
  const {
    isSaving: mayArrive = false,
    lacksAd = false,
    hasGoneBack = false,
    currency: formerCurrency = '',
  } = copy ?? {}
  return { ...opened, problem, mayArrive, lacksAd, hasGoneBack, formerCurrency }
}
