import { productMediaList } from '@/products/productRecord'
import { templateRatioOrientation } from '@/templates/catalog/ratios'
import { backdropUrl } from '../draft/backdrop'
import type { CreationDraft } from '../draft/creationDraft'
import { isMenuImage } from '../draft/outputs'

/** A picture that the generator looks at, and what for. */
export interface ReferenceImage {
  url: string
  role: string
}

/** The generator knows these words, so they stay as they are in every language. */
const ROLES: Readonly<Partial<Record<string, string>>> = {
  material: 'Advertising visual material',
  product: 'Product hero image; preserve product identity',
  logo: 'Brand logo; preserve original brand identity',
  style: 'Style reference only; do not copy products or text',
}

/** The first role of each picture counts. */
function oncePerPicture(images: readonly ReferenceImage[]): ReferenceImage[] {
  const known = new Map<string, ReferenceImage>()
  for (const image of images) if (image.url && !known.has(image.url)) known.set(image.url, image)
  return [...known.values()]
}

type Pictures = Pick<CreationDraft, 'mode' | 'reference' | 'images' | 'characters' | 'products'>

export function legacyReferenceImages(form: Pictures): ReferenceImage[] {
  const { mode, reference, images, characters, products } = form
  const remixed = { url: reference, role: '版式与风格参考，不照抄参考图中的商品和文字' }
  return oncePerPicture([
    ...(mode === 'remix' ? [remixed] : []),
    ...images.map((url) => ({ url, role: '用户提供的广告素材' })),
    ...characters.map((character) => ({
      url: character.referenceUrl || character.url,
      role: `Character reference: ${character.name}`,
    })),
    ...products.map((product) => ({
      url: productMediaList(product).find(({ type }) => type === 'image')?.url ?? '',
      role: `商品：${product.name}`,
    })),
  ])
}

/** Everything that the generator is shown for a draft. */
export function draftReferenceImages(draft: CreationDraft): ReferenceImage[] {
  const { imageRoles, imageNotes = {}, items, logo } = draft
  const roleOf = ({ url, role }: ReferenceImage) => {
    const chosen = imageRoles[url]
    const note = imageNotes[url]?.trim()
    const words = chosen ? (ROLES[chosen] ?? chosen) : role
    return note ? `${words}. Merchant instruction: ${note}` : words
  }
  const pictures = legacyReferenceImages({ ...draft, products: [] })
  return oncePerPicture([
    ...pictures.map((image) => ({ url: image.url, role: roleOf(image) })),
    ...items.map(({ image, name }) => ({ url: image, role: `Product reference: ${name}` })),
    { url: logo, role: 'Store logo; preserve brand identity' },
  ])
}

/** How many pictures the generator looks at in all. With a menu this is also its template's cover; without covers a place stays free for one. */
export function referenceImageCount(draft: CreationDraft): number {
  const { template, ratio, backdrop } = draft
  const covers = template?.covers
  const cover = isMenuImage(draft) ? covers?.[templateRatioOrientation(ratio)] : ''
  const urls = [...draftReferenceImages(draft).map(({ url }) => url), backdropUrl(backdrop), cover]
  const others = isMenuImage(draft) && !covers ? 1 : 0
  return new Set(urls.filter(Boolean)).size + others
}

/** Uploads of a template draft of which nobody has said what they are for. */
export function imagesMissingNotes(draft: CreationDraft): string[] {
  const { method, images, logo, imageRoles, imageNotes = {} } = draft
  if (method !== 'template') return []
  return images.filter((url) => url !== logo && imageRoles[url] !== 'logo' && !imageNotes[url]?.trim())
}
