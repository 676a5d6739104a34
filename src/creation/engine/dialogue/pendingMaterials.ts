import type { Character } from '@/core/api/characters'
import { plainCopy } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { characterKey } from '@/characters/characterRefs'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'

/** What an ad is made of besides words, and how it shows it. */
export interface Materials {
  items: CreationItem[]
  images: string[]
  /** By the picture's address, as are the notes. */
  imageRoles: Record<string, string>
  imageNotes?: Record<string, string>
  characters: Character[]
  logo: string
  showStoreName?: boolean
  renderMode?: string
  itemsPerPage?: number
}

/** Goes along with the next message, on top of what the draft has. */
export interface MessageMaterials extends Materials {
  mode: 'message'
  /** One for each material: a message takes along what was there when it was sent, and no more. */
  tokens: Record<string, string>
  logoCleared?: boolean
  /** The characters take the place of the draft's. */
  charactersReplaced?: boolean
}

/** Materials that the merchant picked in the chat and has not sent. Without a mode they replace all that the draft has. */
export type PendingMaterials = MessageMaterials | (Materials & { mode?: undefined })

export function createPendingMaterials(): MessageMaterials {
  return { mode: 'message', items: [], images: [], imageRoles: {}, characters: [], logo: '', tokens: {} }
}

export function materialsSnapshot(draft: CreationDraft): Materials {
  const { items, images, imageRoles, imageNotes, characters, logo } = draft
  const { showStoreName, renderMode, itemsPerPage } = draft
  return plainCopy({
    items,
    images,
    imageRoles,
    imageNotes,
    characters,
    logo,
    showStoreName,
    renderMode,
    itemsPerPage,
  })
}

function without(byPicture: Record<string, string>, url: string): Record<string, string> {
  const { [url]: _, ...rest } = byPicture
  return rest
}

/** The same without a picture, and without what was said of it. */
export function withoutImage<Own extends Materials>(materials: Own, url: string): Own {
  const { images, imageRoles, imageNotes, logo } = materials
  return {
    ...materials,
    images: images.filter((image) => image !== url),
    imageRoles: without(imageRoles, url),
    ...(imageNotes && { imageNotes: without(imageNotes, url) }),
    logo: logo === url ? '' : logo,
  }
}

type Countable = Pick<Materials, 'items' | 'images' | 'characters' | 'logo'>

/** A logo may be one of the pictures, too. */
const ownLogo = ({ logo, images }: Countable) => (images.includes(logo) ? '' : logo)

export function materialCount(materials: Countable): number {
  const { items, images, characters } = materials
  return images.length + items.length + characters.length + (ownLogo(materials) ? 1 : 0)
}

/** Whether sending it would change nothing. */
export function isPendingEmpty(
  pending: PendingMaterials,
  draft?: Pick<CreationDraft, 'showStoreName'>,
): boolean {
  if (pending.mode !== 'message') return false
  const { logoCleared, charactersReplaced, renderMode, itemsPerPage, showStoreName } = pending
  if (materialCount(pending) > 0 || logoCleared || charactersReplaced || renderMode || itemsPerPage)
    return false
  return showStoreName === undefined || !draft || showStoreName === draft.showStoreName
}

const tokenNames = {
  item: ({ key }: CreationItem) => `item:${key}`,
  image: (url: string) => `image:${url}`,
  character: (character: Character) => `character:${characterKey(character)}`,
  logo: (url: string) => `logo:${url}`,
}

/** A copy in which each material has its token; one that it had already stays the same. */
export function assignMaterialTokens(pending: MessageMaterials): MessageMaterials {
  const { items, images, characters, tokens } = pending
  const logo = ownLogo(pending)
  const names = [
    ...items.map(tokenNames.item),
    ...images.map(tokenNames.image),
    ...characters.map(tokenNames.character),
    ...(logo ? [tokenNames.logo(logo)] : []),
  ]
  const assigned = names.map((name) => [name, tokens[name] ?? newRequestId()])
  return { ...plainCopy(pending), tokens: Object.fromEntries(assigned) as Record<string, string> }
}

/** What the draft keeps of a pick: nothing is `null`, as anything else holds a generation up. */
export function pendingToKeep(
  pending: MessageMaterials,
  draft: Pick<CreationDraft, 'showStoreName'>,
): MessageMaterials | null {
  return isPendingEmpty(pending, draft) ? null : assignMaterialTokens(pending)
}

/** The list with the added entries, each in the place of the one that it stands for, if there is one. */
function withEntries<T>(list: readonly T[], added: readonly T[], nameOf: (entry: T) => unknown): T[] {
  const entries = new Map(list.map((entry) => [nameOf(entry), entry]))
  for (const entry of added) entries.set(nameOf(entry), entry)
  return [...entries.values()]
}

/** What the draft will have once the materials are sent. */
export function mergePendingMaterials(draft: CreationDraft, pending: PendingMaterials): Materials {
  if (pending.mode !== 'message') return plainCopy(pending)
  const own = materialsSnapshot(draft)
  const { imageNotes, characters, charactersReplaced, logoCleared } = pending
  const logo = logoCleared ? '' : pending.logo || own.logo
  // The generator would still put it into the ad: a picture that was only the logo goes with it.
  const isFormerLogo = (url: string) => url === own.logo && url !== logo && own.imageRoles[url] === 'logo'
  return plainCopy({
    items: withEntries(own.items, pending.items, ({ productId, key }) => productId ?? key),
    images: [...new Set([...own.images.filter((url) => !isFormerLogo(url)), ...pending.images])],
    imageRoles: { ...own.imageRoles, ...pending.imageRoles },
    ...((own.imageNotes || imageNotes) && { imageNotes: { ...own.imageNotes, ...imageNotes } }),
    characters: charactersReplaced ? characters : withEntries(own.characters, characters, characterKey),
    logo,
    showStoreName: pending.showStoreName ?? own.showStoreName,
    renderMode: pending.renderMode ?? own.renderMode,
    itemsPerPage: pending.itemsPerPage ?? own.itemsPerPage,
  })
}

export function applyPendingMaterials(draft: CreationDraft, pending: PendingMaterials): void {
  const { items, images, imageRoles, characters, logo, ...settings } = mergePendingMaterials(draft, pending)
  const { imageNotes, showStoreName, renderMode, itemsPerPage } = settings
  Object.assign(draft, { items, images, imageRoles, characters, logo })
  if (imageNotes) draft.imageNotes = imageNotes
  if (showStoreName !== undefined) draft.showStoreName = showStoreName
  if (renderMode !== undefined) draft.renderMode = renderMode
  if (itemsPerPage !== undefined) draft.itemsPerPage = itemsPerPage
}

/** The draft as it will be once the materials are sent. */
export function draftWith(draft: CreationDraft, pending: PendingMaterials): CreationDraft {
  const next = { ...draft }
  applyPendingMaterials(next, pending)
  return next
}

/** What still waits after a message took along the materials with these tokens. */
export function dropSentMaterials(
  pending: PendingMaterials | null,
  sent: ReadonlySet<string>,
  draft: CreationDraft,
): MessageMaterials | null {
  if (pending?.mode !== 'message') return null
  const waits = (name: string) => !sent.has(pending.tokens[name] ?? '')
  const images = pending.images.filter((url) => waits(tokenNames.image(url)))
  const isGone = (url: string) => pending.images.includes(url) && !images.includes(url)
  const without = (byPicture: Record<string, string>) =>
    Object.fromEntries(Object.entries(byPicture).filter(([url]) => !isGone(url)))
  const { imageRoles, imageNotes, logo } = pending
  const rest: MessageMaterials = {
    mode: 'message',
    items: pending.items.filter((item) => waits(tokenNames.item(item))),
    images,
    imageRoles: without(imageRoles),
    ...(imageNotes && { imageNotes: without(imageNotes) }),
    characters: pending.characters.filter((character) => waits(tokenNames.character(character))),
    logo: isGone(logo) || !waits(tokenNames.logo(logo)) ? '' : logo,
    tokens: pending.tokens,
  }
  return pendingToKeep(rest, draft)
}
