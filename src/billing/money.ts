export interface MoneyText {
  symbol: string
  amount: string
  /** Both, as prices are written. */
  text: string
}

const SYMBOLS: Readonly<Partial<Record<string, string>>> = { HKD: 'HK$', CNY: '¥', USD: 'US$' }

const whole = new Intl.NumberFormat('en-US')
const withCents = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 })

/** What the plans cost, written alike in every language. Prices of the merchant's own goods go through `formatMoney`. */
export function formatCents(cents: number, currency?: string): MoneyText {
  const code = currency || 'HKD'
  const due = Math.max(0, cents)
  const symbol = SYMBOLS[code] ?? `${code} `
  const amount = (due % 100 === 0 ? whole : withCents).format(due / 100)
  return { symbol, amount, text: symbol + amount }
}
