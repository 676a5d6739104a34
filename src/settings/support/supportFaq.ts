/** The common questions, in order. The hot ones are seen at once. */
const SUPPORT_FAQ_ENTRIES = [
  { key: 'plan', hot: true, keyWithoutPurchases: 'planIos' },
  { key: 'create', hot: true },
  { key: 'device', hot: true },
  { key: 'generate', hot: true },
  { key: 'refund', hot: false },
  { key: 'records', hot: false },
  { key: 'reply', hot: false },
  { key: 'data', hot: false },
] as const

export interface SupportQuestion {
  /** Of its texts in "supportFaq". */
  key: string
  hot: boolean
}

export function buildSupportFaq(purchasesHidden: boolean): SupportQuestion[] {
  return SUPPORT_FAQ_ENTRIES.map((entry) => {
    const hasOther = purchasesHidden && 'keyWithoutPurchases' in entry
    return { key: hasOther ? entry.keyWithoutPurchases : entry.key, hot: entry.hot }
  })
}
