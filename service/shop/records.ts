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

/** What a store sells. */
export interface Product {
  id: number
  accountId: number
  storeId: number
  name: string
  price: number
}
