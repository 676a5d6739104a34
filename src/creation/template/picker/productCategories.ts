import { groupItemsBy } from '@/core/groupItemsBy'
import { productMediaList, type Product } from '@/products/productRecord'

export const ALL_PRODUCTS = 'all'
/** Of products that belong to no category. */
export const OTHER_PRODUCTS = 'other'

/** Stores may name the same category in other letters. */
export function categoryKey(name: string): string {
  return name ? `c:${name.toLocaleLowerCase()}` : OTHER_PRODUCTS
}

export function productPicture({ media, images, videos }: Product): string {
  const picture = productMediaList({ media, images, videos }).find(({ type }) => type === 'image')
  return picture?.url ?? ''
}

export interface CategoryEntry {
  key: string
  /** Empty for all products and for the others. */
  name: string
  products: readonly Product[]
  pickedCount: number
  /** Of its first product that has one. */
  picture: string
}

interface Listing {
  /** What the store calls its categories, also those without products. */
  names: readonly string[]
  products: readonly Product[]
  visible: readonly Product[]
  picked: readonly Product[]
  categoryOf: (product: Product) => string
}

/** What the products can be narrowed down by: all of them, each category, and those that have none. */
export function categoryEntries({ names, products, visible, picked, categoryOf }: Listing): CategoryEntry[] {
  const named = new Map<string, string>()
  for (const name of [...names, ...products.map(categoryOf)]) {
    if (name && !named.has(categoryKey(name))) named.set(categoryKey(name), name)
  }
  if (products.some((product) => !categoryOf(product))) named.set(OTHER_PRODUCTS, '')

  const byCategory = (list: readonly Product[]) =>
    new Map(
      groupItemsBy(list, (product) => categoryKey(categoryOf(product))).map(({ id, items }) => [id, items]),
    )
  const [shown, chosen] = [byCategory(visible), byCategory(picked)]
  const entry = (key: string, name: string, own: readonly Product[], pickedCount = 0): CategoryEntry => {
    const pictured = own.find(productPicture)
    return { key, name, products: own, pickedCount, picture: pictured ? productPicture(pictured) : '' }
  }
  return [
    entry(ALL_PRODUCTS, '', visible, picked.length),
    ...[...named].map(([key, name]) => entry(key, name, shown.get(key) ?? [], chosen.get(key)?.length)),
  ]
}

/** The term stands in lower-case letters. */
export function matchesTerm({ name, description }: Product, category: string, term: string): boolean {
  return [name, description, category].join(' ').toLocaleLowerCase().includes(term)
}
