import type { ProductCategory as ListedCategory } from '@/products/categoryRecord'
import type { Product as ListedProduct } from '@/products/productRecord'

export interface Store {
  id: number
  accountId: number
  name: string
  industry: string
  address: string
  intro: string
  logoUrl: string
  images: string[]
}

/** What a store sells. Its details are kept as the app sent them. */
export interface Product extends Omit<
  ListedProduct,
  'categoryId' | 'updatedAt' | 'store' | 'category' | 'images' | 'videos'
> {
  accountId: number
  /** 0 without a category. */
  categoryId: number
  updatedAt: number
}

export interface ProductCategory extends Required<ListedCategory> {
  accountId: number
}
