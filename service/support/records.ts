export interface Feedback {
  id: number
  accountId: number
  requestId: string
  createdAt: number
  fields: Record<string, string>
}
