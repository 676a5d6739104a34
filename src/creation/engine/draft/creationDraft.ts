import type { Ad } from '@/core/api/adRecord'
import type { Character } from '@/core/api/characters'
import { isRecord } from '@/core/records'
import { currentCreation } from '@/ads/adContent'
import { DEFAULT_GENERATION_LANGUAGE, type GenerationLanguage } from '@/generation/generationLanguages'
import type { Product } from '@/products/productRecord'
import type { DialogueState } from '../dialogue/dialogueState'
import type { BackdropRef } from './backdrop'
import type { CreationItem } from './creationItem'
import type {
  CreationRatio,
  CreationScene,
  Market,
  SafeInset,
  VideoDuration,
  VideoResolution,
} from './draftOptions'
import type { DraftTemplate } from './draftTemplate'
import type { TemplateCharacterSelection } from './templateCharacter'

export type OutputType = 'image' | 'video'

/** Another ad, as it was when this one grew out of it. */
export interface DraftOrigin {
  id: number
  ratio: CreationRatio
  outputType: OutputType
}

export interface DraftAncestor extends DraftOrigin {
  revision: number
}

/** A material that went along with a message: its own name, or a text's key with the material's place. */
export interface MessageMaterial {
  kind: 'item' | 'image' | 'character' | 'logo'
  name?: string
  nameKey?: string
  n?: number
  image?: string
}

export interface DraftMessage {
  text: string
  role: 'user' | 'assistant'
  at: string
  /** A text of the app that stands in place of `text`, in whatever language the app then speaks. */
  key?: string
  params?: Record<string, unknown>
  /** The form of the key's text for ads that have a theme. */
  variant?: 'theme'
  images?: string[]
  materials?: MessageMaterial[]
}

interface BaseCreationForm {
  name: string
  /** A remix is an image made after a reference picture. */
  mode: 'image' | 'video' | 'remix'
  outputType: OutputType
  /** 0 for none. */
  storeId: number
  /** Of earlier releases, as are the selling points. Now there are `items` and `facts`. */
  products: Product[]
  images: string[]
  characters: Character[]
  reference: string
  sellingPoints: string
  requirements: string
  ratio: CreationRatio
  videoDuration: VideoDuration
  generateAudio: boolean
  template: DraftTemplate | null
}

/**
 * What the merchant wants an ad to be, in the chat and in the template form alike. It is saved in the ad and compared with
 * what the service then has, so it holds plain values only.
 */
export interface CreationDraft extends BaseCreationForm {
  schemaVersion: 2
  method: 'ai' | 'template'
  /** Lends the ad its name and logo where that is not the ad's own store. */
  brandStoreId?: number
  scene: CreationScene
  theme: string
  /** The copy: selling points, terms of an offer, a greeting. */
  facts: string
  /** Dates as the ad is to show them. */
  timing: string
  style: string
  items: CreationItem[]
  itemsPerPage: number
  /** By the picture's address: "material", "product", "logo", "style", or words of the merchant's own. */
  imageRoles: Record<string, string>
  imageNotes?: Record<string, string>
  logo: string
  showStoreName: boolean
  imageFit: 'contain' | 'cover'
  renderMode: string
  currency: string
  language: GenerationLanguage
  videoResolution: VideoResolution
  refVideos: string[]
  refAudios: string[]
  /** Seconds, by the file's address. */
  referenceDurations?: Record<string, number>
  outputCount?: number
  market?: Market
  safeInset?: SafeInset
  backdrop?: BackdropRef
  imageModel?: string
  templateCharacterSelection: TemplateCharacterSelection
  dialogue?: DialogueState
  messages: DraftMessage[]
  /** The merchant has looked at what the chat wrote into fields that the template form folds away. */
  legacy?: { reviewed: boolean }
  /** The ad whose result this one changes; 0 for a first version. */
  parentAdId: number
  revision: number
  /** The versions before this one, oldest first. */
  ancestors: DraftAncestor[]
  /** The ad that began the work which this one was made from. */
  creativeId?: number
  derivedFrom?: DraftOrigin
}

export function createBaseCreationForm(storeId = 0): BaseCreationForm {
  return {
    name: '',
    mode: 'image',
    outputType: 'image',
    storeId,
    products: [],
    images: [],
    characters: [],
    reference: '',
    sellingPoints: '',
    requirements: '',
    ratio: '9:16',
    videoDuration: 5,
    generateAudio: false,
    template: null,
  }
}

export function createCreationDraft(storeId = 0): CreationDraft {
  return {
    ...createBaseCreationForm(storeId),
    schemaVersion: 2,
    method: 'ai',
    scene: 'custom',
    theme: '',
    facts: '',
    timing: '',
    style: '',
    items: [],
    itemsPerPage: 6,
    imageRoles: {},
    logo: '',
    showStoreName: true,
    imageFit: 'contain',
    renderMode: 'ai_compose',
    currency: 'HKD',
    language: DEFAULT_GENERATION_LANGUAGE,
    videoResolution: '720p',
    refVideos: [],
    refAudios: [],
    templateCharacterSelection: { templateKey: '', automaticKey: null },
    messages: [],
    parentAdId: 0,
    revision: 1,
    ancestors: [],
  }
}

/** Texts, lists and records must be such. Numbers pass as they are: the merchant may have emptied a field. */
function isLike(usual: unknown, stored: unknown): boolean {
  if (typeof usual === 'string') return typeof stored === 'string'
  if (Array.isArray(usual)) return Array.isArray(stored)
  return !isRecord(usual) || isRecord(stored)
}

/** A stored draft with whatever it lacks; null when it is of an earlier release or of no kind that the app knows. */
export function readCreationDraft(value: unknown): CreationDraft | null {
  if (!isRecord(value) || value.schemaVersion !== 2) return null
  const { method, items, images, characters } = value
  if (method !== 'ai' && method !== 'template') return null
  if (![items, images, characters].every(Array.isArray)) return null
  const defaults: Record<string, unknown> = { ...createCreationDraft() }
  const stored = Object.entries(value).filter(([field, entry]) => isLike(defaults[field], entry))
  const { confirmation: _, ...draft } = { ...defaults, ...Object.fromEntries(stored) }
  return draft as unknown as CreationDraft
}

/** What the merchant asked for in a work; null when it was not made with AI or from a template. */
export function parseCreationDraft(ad: Ad): CreationDraft | null {
  const draft = readCreationDraft(currentCreation(ad))
  return draft && { ...draft, name: ad.name }
}
