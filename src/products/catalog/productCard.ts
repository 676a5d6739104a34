import { optimizedImageUrl, videoSnapshotUrl } from '@/core/media/imageUrl'
import { isPriceOnRequest, productMediaList, type Product, type ProductMediaItem } from '../productRecord'

/** By how much the price is reduced, in per cent; null when it isn't. */
export function discountPercent(product: Product): number | null {
  const price = Number(product.price ?? 0)
  const discount = Number(product.discountPrice ?? 0)
  if (isPriceOnRequest(product) || discount <= 0 || discount >= price) return null
  return Math.round(100 * (1 - discount / price))
}

export interface ProductCover {
  type: ProductMediaItem['type']
  /** Empty for a film that no still can be had of. */
  picture: string
}

/** The first medium stands for the product, a film by a still of it. */
export function productCover(product: Product): ProductCover | null {
  const [cover] = productMediaList(product)
  if (!cover) return null
  const { type, url } = cover
  return { type, picture: type === 'video' ? videoSnapshotUrl(url, { w: 240 }) : optimizedImageUrl(url) }
}
