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
