import { t } from '@/core/messages/catalog'
import { asRecord, asText, asTexts, isId } from '@/core/records'
import { cutText } from '@/core/text/lengths'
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

const KINDS = ['item', 'image', 'character', 'logo'] as const
/** Only these stand for a material without a name of its own. */
const NAME_KEYS = [
  'creatorFlow.trayItemName',
  'creatorFlow.trayImageName',
  'creatorFlow.storeLogo',
  'me.characterName',
  'creatorChat.materialPlaceholder',
]
const MAX_NAME = 200
const MAX_ADDRESS = 2048

function readMaterial(value: unknown): MessageMaterial[] {
  const { kind: storedKind, name, nameKey, n: place, image } = asRecord(value)
  const kind = KINDS.find((known) => known === storedKind)
  const ownName = cutText(asText(name).trim(), MAX_NAME)
  const key = NAME_KEYS.find((known) => known === asText(nameKey).trim())
  if (!kind || !(ownName || key)) return []
  const picture = asText(image).trim().slice(0, MAX_ADDRESS)
  return [named(kind, ownName, key ?? '', isId(place) ? place : 1, picture)]
}

/** The materials of a message, as far as what was stored of them makes sense. Earlier releases kept pictures only. */
export function parseMessageMaterials({ materials, images }: SentMaterials): MessageMaterial[] {
  if (Array.isArray(materials)) return materials.flatMap(readMaterial)
  return asTexts(images).map((url, at) => named('image', '', 'creatorChat.materialPlaceholder', at + 1, url))
}

export const materialName = ({ name, nameKey = '', n = 1 }: MessageMaterial) => name ?? t(nameKey, { n })
