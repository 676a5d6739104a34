import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import type { PendingMaterials } from './pendingMaterials'

/** What the chat asks for, in this order. */
export const DIALOGUE_STEPS = [
  'scene',
  'theme',
  'holidayMode',
  'content',
  'price',
  'timing',
  'style',
  'assets',
] as const
export type DialogueStep = (typeof DIALOGUE_STEPS)[number]

/** The price answer while it is being written. */
export interface PriceDraft {
  mode: 'hidden' | 'custom'
  text: string
  /** The choice that filled in the text. */
  preset: '' | 'store' | 'items' | 'content'
}

/** What the assistant suggests for the question on screen, or would like to know. */
export interface DialogueAdvice {
  step: DialogueStep
  intent: 'consult' | 'clarify'
  suggestions: { field: 'scene' | 'theme'; value: string; label?: string }[]
  styles: string[]
  clarifyField?: DialogueStep | 'general'
}

/** What a product is called and looks like. */
export type ProductLook = Pick<CreationItem, 'name' | 'image'>

/** How far the chat has come with its questions. */
export interface DialogueState {
  version: 1
  /** The question on screen. "reference" asks for what a remix is to look like. */
  current: DialogueStep | 'reference' | ''
  /** The questions answered so far: going back takes the last one. */
  trail: DialogueStep[]
  sceneConfirmed: boolean
  holidayMode: '' | 'blessing' | 'promotion'
  /** "content": as the items or the copy say. */
  priceDecision: '' | 'hidden' | 'store' | 'content' | 'custom'
  /** Prices or an offer in the merchant's words; the offer alone while amounts are hidden. */
  priceText: string
  /** Dishes, by their keys, that show their prices beside words that say others, until the merchant has chosen. */
  pricedTwice?: { dishes: string[]; latest: 'words' | 'dishes' }
  /** Dishes, by their keys, that show no price only because these words say one. */
  gaveWay?: string[]
  omitTiming: boolean
  /** Lines of what was wished for once the brief stood, and of what was settled after that; the latest ones last. */
  laterWishes?: string[]
  assetsChoice: '' | 'provided' | 'later' | 'none'
  templateTouched: boolean
  /** Typed and not sent. */
  composer: string
  /** Picked and not sent; null when there is nothing, as anything else holds a generation up. */
  pending: PendingMaterials | null
  referenceLink: string
  referenceNotes: string
  advice?: DialogueAdvice | null
  priceDraft?: PriceDraft
  /** Products as they were when they were picked, by the item's key. Older talks know none. */
  pickedLooks?: Record<string, ProductLook>
  /** Photos that the generator had no room for, by the item's key. */
  leftOutPhotos?: Record<string, string>
}

/** The dialogue of a draft, complete, with what the draft already knows of it. */
export function createDialogueState(draft: CreationDraft): DialogueState {
  const { theme, facts, items, template } = draft
  return {
    version: 1,
    current: '',
    trail: [],
    sceneConfirmed: Boolean(theme || facts || items.length || template),
    holidayMode: '',
    priceDecision: '',
    priceText: '',
    omitTiming: false,
    assetsChoice: '',
    templateTouched: false,
    composer: '',
    pending: null,
    referenceLink: '',
    referenceNotes: '',
    ...draft.dialogue,
  }
}
