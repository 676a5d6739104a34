import type { Product } from '@/products/productRecord'

type Picks = readonly Product[]

export function isPicked({ id }: Pick<Product, 'id'>, picked: Picks): boolean {
  return picked.some((product) => product.id === id)
}

/** Ticks all of these products, or unticks them when all are ticked. Null when there is no room for them. */
export function togglePicks(products: Picks, picked: Picks, max: number): Product[] | null {
  const added = products.filter((product) => !isPicked(product, picked))
  if (added.length === 0) return picked.filter((product) => !isPicked(product, products))
  return picked.length + added.length > max ? null : [...picked, ...added]
}

export function hasOtherPicks(picked: Picks, before: Picks): boolean {
  return picked.length !== before.length || picked.some((product) => !isPicked(product, before))
}
