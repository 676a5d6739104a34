/** What a Hong Kong dollar is worth, roughly: enough for the price on a sample ad. */
const CURRENCIES: Readonly<Record<string, readonly [rate: number, sign: string]>> = {
  HKD: [1, 'HK$'],
  CNY: [0.75, '¥'],
  USD: [0.15, 'US$'],
  SAR: [0.5, 'SAR '],
  AED: [0.5, 'AED '],
  QAR: [0.5, 'QAR '],
  KWD: [0.04, 'KWD '],
  BHD: [0.05, 'BHD '],
  OMR: [0.05, 'OMR '],
  EGP: [6, 'EGP '],
  JOD: [0.1, 'JOD '],
  MAD: [1.3, 'MAD '],
}

export function priceIn(dollars: number, currency: string): string {
  const [rate, sign] = CURRENCIES[currency] ?? [1, 'HK$']
  const amount = dollars * rate
  return sign + (amount < 8 && rate !== 1 ? amount.toFixed(1) : Math.round(amount))
}
