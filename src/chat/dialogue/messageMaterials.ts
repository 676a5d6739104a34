import {
  materialCount,
  type Materials,
  type PendingMaterials,
} from '@/creation/engine/dialogue/pendingMaterials'
import type { DraftMessage, MessageMaterial } from '@/creation/engine/draft/creationDraft'

function named(
  kind: MessageMaterial['kind'],
  name: string,
  nameKey: string,
  n: number,
  image = '',
): MessageMaterial {
  return { kind, ...(name.trim() ? { name: name.trim() } : { nameKey, n }), ...(image && { image }) }
}

/** What a message shows of the materials that went along with it. */
export function messageMaterials({ items, images, characters, logo }: Materials): MessageMaterial[] {
  const ownLogo = images.includes(logo) ? '' : logo
  return [
    ...items.map(({ name, image }, at) => named('item', name, 'creatorFlow.trayItemName', at + 1, image)),
    ...images.map((url, at) => named('image', '', 'creatorFlow.trayImageName', at + 1, url)),
    ...characters.map(({ name, url, referenceUrl }, at) =>
      named('character', name, 'me.characterName', at + 1, url || referenceUrl),
    ),
    ...(ownLogo ? [named('logo', '', 'creatorFlow.storeLogo', 1, ownLogo)] : []),
  ]
}

export type SentMaterials = Pick<DraftMessage, 'images' | 'materials'>

export function sentMaterials(pending: PendingMaterials): SentMaterials {
  const images = [...pending.images, ...pending.items.map(({ image }) => image)].filter(Boolean)
  return {
    ...(images.length > 0 && { images }),
    ...(materialCount(pending) > 0 && { materials: messageMaterials(pending) }),
  }
}
