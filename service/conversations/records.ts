/** A talk about an ad, as the app saved it last. */
export interface Conversation {
  id: string
  accountId: number
  title: string
  storeId: number | null
  revision: number
  /** The app that saved it, from its start to its end. */
  syncWriter: string
  snapshot: unknown
  createdAt: number
  updatedAt: number
}
