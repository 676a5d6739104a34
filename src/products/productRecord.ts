import { asText, fromJson, hasId, isRecord } from '@/core/records'

export interface ProductMediaItem {
  type: 'image' | 'video'
  url: string
}

/** A list that older records hold as its JSON text. Read it with `readListField`. */
export type ListField<T> = readonly T[] | string

export interface ProductSpecification {
  key: string
  value: string
}

/** One size of a dish; without a discount or a price for members these are 0. */
export interface PricedPortion {
  name: string
  price: number
  discountPrice: number
  memberPrice: number
}

/** Details that some types of product have, each a text. */
export const DETAILS = [
  'brand',
  'ingredients',
  'cookingMethod',
  'nutrition',
  'targetAudience',
  'model',
  'warranty',
  'material',
  'style',
  'power',
  'dimensions',
  'weight',
  'certifications',
  'capacity',
  'usage',
  'furnitureMaterial',
  'furnitureSize',
  'assembly',
] as const

export type ProductDetails = Record<(typeof DETAILS)[number], string>

/** What a store sells, as the service sends it. Prices are in the currency's main unit. */
export interface Product extends Partial<ProductDetails> {
  id: number
  storeId: number
  /** 0, null or absent for a product without a category. */
  categoryId?: number | null
  name: string
  nameForeign?: string
  templateType?: string
  description?: string
  /** 0 is free; null stands for a price on request. Ask `isPriceOnRequest`. */
  price?: number | null
  priceOnRequest?: boolean
  /** 0 or absent without a discount. */
  discountPrice?: number
  memberPrice?: number
  portions?: ListField<PricedPortion>
  spicyLevel?: number
  specifications?: ListField<ProductSpecification>
  features?: ListField<string>
  tags?: ListField<string>
  tasteTags?: ListField<string>
  colors?: ListField<string>
  sizes?: ListField<string>
  seasons?: ListField<string>
  skinTypes?: ListField<string>
  /** The first is the cover. Read it with `productMediaList`. */
  media?: ListField<ProductMediaItem>
  /** Older forms of `media`. */
  images?: ListField<string>
  videos?: ListField<string>
  /** Changes with every save. */
  updatedAt?: string
  store?: { name: string } | null
  category?: { name: string } | null
}

export function readProduct(value: unknown): Product | null {
  if (!hasId(value)) return null
  const product = value as Product
  return { ...product, name: asText(product.name) }
}

/** What a product is created and saved with. */
export interface ProductPayload extends ProductDetails {
  storeId: number
  categoryId: number
  name: string
  nameForeign: string
  templateType: string
  description: string
  price: number | null
  priceOnRequest: boolean
  discountPrice: number
  memberPrice: number
  portions: PricedPortion[]
  spicyLevel: number
  specifications: ProductSpecification[]
  features: string[]
  tags: string[]
  tasteTags: string[]
  colors: string[]
  sizes: string[]
  seasons: string[]
  skinTypes: string[]
  media: ProductMediaItem[]
}

/** The valid entries of a list that may arrive as its JSON text; anything else has none. */
export function readListField<T>(value: unknown, isEntry: (entry: unknown) => entry is T): T[] {
  const list = fromJson(value)
  return Array.isArray(list) ? list.filter(isEntry) : []
}

export const isText = (value: unknown): value is string => typeof value === 'string'

/** The texts of such a list that are not empty. */
export function stringList(value: unknown): string[] {
  return readListField(value, isText).filter((text) => text !== '')
}

function isProductMediaItem(value: unknown): value is ProductMediaItem {
  if (!isRecord(value) || !isText(value.url) || value.url === '') return false
  return value.type === 'image' || value.type === 'video'
}

/** A product's photos and films in their order; the first is its cover. */
export function productMediaList({
  media,
  images,
  videos,
}: Pick<Product, 'media' | 'images' | 'videos'>): ProductMediaItem[] {
  const items = readListField(media, isProductMediaItem).map(({ type, url }) => ({ type, url }))
  if (items.length > 0 || Array.isArray(media)) return items
  return [
    ...stringList(images).map((url) => ({ type: 'image' as const, url })),
    ...stringList(videos).map((url) => ({ type: 'video' as const, url })),
  ]
}

/** Older products say it by having no price, or 0. */
export function isPriceOnRequest({ price, priceOnRequest }: Product): boolean {
  return typeof priceOnRequest === 'boolean' ? priceOnRequest : !price
}
