import { optimizedImageUrl, videoSnapshotUrl } from '@/core/media/imageUrl'
import { productMediaList, type Product } from '@/products/productRecord'

export interface ProductCover {
  picture: string
  /** A film of which no still can be had: it shows its own first moment. */
  film: string
  isFilm: boolean
  /** How many photos and films the product has. */
  count: number
}

export function productCover(product: Product): ProductCover {
  const media = productMediaList(product)
  const first = media[0]
  const isFilm = first?.type === 'video'
  const picture = isFilm ? videoSnapshotUrl(first.url, { w: 360 }) : optimizedImageUrl(first?.url, 'thumb-md')
  return { picture, film: isFilm && !picture ? `${first.url}#t=0.1` : '', isFilm, count: media.length }
}
