import { characterKey } from '@/characters/characterRefs'
import type { Character } from '@/core/api/characters'
import { t } from '@/core/messages/catalog'
import { plainCopy } from '@/core/records'
import { joined } from '@/core/text/joined'
import { withoutImage, type Materials } from '@/creation/engine/dialogue/pendingMaterials'
import type { CreationItem } from '@/creation/engine/draft/creationItem'

export type MaterialIdentity =
  | { kind: 'item'; key: string }
  | { kind: 'image'; url: string }
  | { kind: 'character'; key: string }
  | { kind: 'logo'; url: string }

/** One of the materials that wait for the next message. */
export interface TrayItem {
  id: string
  identity: MaterialIdentity
  image: string
  name: string
  /** The text that tells where it is from, or what it is for. */
  sourceKey: string
  unavailable?: boolean
}

export const IMAGE_ROLES = ['material', 'product', 'logo', 'style'] as const
export type ImageRole = (typeof IMAGE_ROLES)[number]

/** What a picture is for; words of the merchant's own count as material. */
export function imageRole({ imageRoles }: Pick<Materials, 'imageRoles'>, url: string): ImageRole {
  return IMAGE_ROLES.find((role) => role === imageRoles[url]) ?? 'material'
}

const idOf = (identity: MaterialIdentity) =>
  `${identity.kind}:${'key' in identity ? identity.key : identity.url}`

function trayItem(identity: MaterialIdentity, name: string, image: string, sourceKey: string): TrayItem {
  return { id: idOf(identity), identity, name, image, sourceKey }
}

const itemEntry = ({ key, name, image, productId }: CreationItem, at: number) =>
  trayItem(
    { kind: 'item', key },
    name.trim() || t('creatorFlow.trayItemName', { n: at + 1 }),
    image,
    productId ? 'creatorFlow.trayStoreProduct' : 'creatorFlow.trayManualItem',
  )

const characterEntry = (character: Character, at: number) => ({
  ...trayItem(
    { kind: 'character', key: characterKey(character) },
    character.name.trim() || t('me.characterName', { n: at + 1 }),
    character.url || character.referenceUrl || '',
    character.source === 'official' ? 'characters.official' : 'characters.personal',
  ),
  unavailable: !character.available,
})

export function materialTrayItems(materials: Materials): TrayItem[] {
  const { items, images, characters, logo } = materials
  const pictures = images.map((url, at) => {
    const name = t('creatorFlow.trayImageName', { n: at + 1 })
    return trayItem({ kind: 'image', url }, name, url, `creatorFlow.role_${imageRole(materials, url)}`)
  })
  const ownLogo = logo && !images.includes(logo) ? [logo] : []
  return [
    ...items.map(itemEntry),
    ...pictures,
    ...characters.map(characterEntry),
    ...ownLogo.map((url) =>
      trayItem({ kind: 'logo', url }, t('creatorFlow.storeLogo'), url, 'creatorFlow.role_logo'),
    ),
  ]
}

/** What a chip tells of its material beyond the name. */
export function chipLabel({ identity, name, sourceKey, unavailable }: TrayItem, storeName?: string): string {
  if (identity.kind === 'logo') return name
  return joined(name, storeName ?? t(sourceKey), unavailable && t('characters.unavailable'))
}

/** A copy without one of the materials. */
export function removeMaterial<Own extends Materials>(materials: Own, identity: MaterialIdentity): Own {
  const copy = plainCopy(materials)
  switch (identity.kind) {
    case 'item':
      return { ...copy, items: copy.items.filter(({ key }) => key !== identity.key) }
    case 'character': {
      const characters = copy.characters.filter((character) => characterKey(character) !== identity.key)
      return { ...copy, characters }
    }
    case 'image':
      return withoutImage(copy, identity.url)
    case 'logo':
      return copy.logo === identity.url ? { ...copy, logo: '' } : copy
  }
}
