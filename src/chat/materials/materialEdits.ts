import type { Character } from '@/core/api/characters'
import { draftWith, type PendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { MAX_IMAGES, MAX_ITEMS, MAX_REFERENCE_IMAGES } from '@/creation/engine/draft/draftOptions'
import { referenceImageCount } from '@/creation/engine/request/referenceImages'
import { removeMaterial, type ImageRole } from './materialTray'

/** Changes to what waits for the next message. Each gives a new record. */

export function withImage(pending: PendingMaterials, url: string): PendingMaterials {
  const { images, imageRoles } = pending
  return { ...pending, images: [...images, url], imageRoles: { ...imageRoles, [url]: 'material' } }
}

/** Another logo, or none. A picture that was only there as the logo goes with it. */
export function withLogo(draft: CreationDraft, pending: PendingMaterials, url: string): PendingMaterials {
  const { logo, imageRoles } = pending
  const isReplaced = logo !== url && imageRoles[logo] === 'logo'
  const rest = isReplaced ? removeMaterial(pending, { kind: 'image', url: logo }) : pending
  if (rest.mode !== 'message') return { ...rest, logo: url }
  return { ...rest, logo: url, logoCleared: !url && draft.logo !== '' }
}

export function withImageRole(pending: PendingMaterials, url: string, role: ImageRole): PendingMaterials {
  const { images, imageRoles, logo } = pending
  const roles = { ...imageRoles, [url]: role }
  if (role !== 'logo') return { ...pending, imageRoles: roles, logo: logo === url ? '' : logo }
  if (logo !== url && images.includes(logo)) roles[logo] = 'material'
  const next = { ...pending, imageRoles: roles, logo: url }
  return next.mode === 'message' ? { ...next, logoCleared: false } : next
}

/** All who are to appear in the ad. */
export function withCharacters(
  pending: PendingMaterials,
  characters: readonly Character[],
): PendingMaterials {
  const next = { ...pending, characters: [...characters] }
  return next.mode === 'message' ? { ...next, charactersReplaced: true } : next
}

/** Stands for a picture that is still to come. */
const PLACEHOLDER = 'pending:creator-image'

const referenceCount = (draft: CreationDraft, pending: PendingMaterials) =>
  referenceImageCount(draftWith(draft, pending))

export function isOverLimit(draft: CreationDraft, pending: PendingMaterials): boolean {
  const { images } = draftWith(draft, pending)
  return images.length > MAX_IMAGES || referenceCount(draft, pending) > MAX_REFERENCE_IMAGES
}

export const hasRoomForImage = (draft: CreationDraft, pending: PendingMaterials) =>
  !isOverLimit(draft, withImage(pending, PLACEHOLDER))

/** One logo may always take the place of another. */
export function hasRoomForLogo(draft: CreationDraft, pending: PendingMaterials): boolean {
  const count = referenceCount(draft, withLogo(draft, pending, PLACEHOLDER))
  return count <= MAX_REFERENCE_IMAGES || count <= referenceCount(draft, pending)
}

/** How many products may be picked beside the lines that the merchant wrote. */
export const productRoom = ({ items }: Pick<CreationDraft, 'items'>) =>
  MAX_ITEMS - items.filter(({ productId }) => !productId).length
