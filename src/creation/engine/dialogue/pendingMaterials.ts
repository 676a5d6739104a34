import type { Character } from '@/core/api/characters'
import type { CreationItem } from '../draft/creationItem'

/** What an ad is made of besides words, as far as a draft holds it. */
export interface Materials {
  items: CreationItem[]
  images: string[]
  /** By the picture's address. */
  imageRoles: Record<string, string>
  imageNotes?: Record<string, string>
  characters: Character[]
  logo: string
  showStoreName: boolean
  renderMode: string
  itemsPerPage: number
}
type Settings = 'showStoreName' | 'renderMode' | 'itemsPerPage'

/** Goes along with the next message, on top of what the draft has. */
export interface MessageMaterials extends Omit<Materials, Settings>, Partial<Pick<Materials, Settings>> {
  mode: 'message'
  /** One for each material, so that a message takes along only what was there when it was sent. */
  tokens: Record<string, string>
  logoCleared?: boolean
  /** The characters take the place of the draft's. */
  charactersReplaced?: boolean
}

/** Takes the place of all that the draft has. */
export type ReplacementMaterials = Materials & { mode?: undefined }

/** Materials that the merchant picked in the chat and has not sent. */
export type PendingMaterials = MessageMaterials | ReplacementMaterials
