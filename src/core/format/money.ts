import { ref, watch } from 'vue'
import { defineStore } from 'pinia'
import { currentLocale } from '@/core/messages/catalog'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'

export const SUPPORTED_CURRENCIES: readonly string[] = [
  'HKD',
  'CNY',
  'USD',
  'SAR',
  'AED',
  'QAR',
  'KWD',
  'BHD',
  'OMR',
  'EGP',
  'JOD',
  'MAD',
]

/** What merchants can choose, and two more that the service's amounts may carry. */
export const CURRENCY_SYMBOLS: Readonly<Partial<Record<string, string>>> = {
  HKD: 'HK$',
  CNY: '¥',
  USD: 'US$',
  SAR: 'ر.س',
  AED: 'د.إ',
  QAR: 'ر.ق',
  KWD: 'د.ك',
  BHD: 'د.ب',
  OMR: 'ر.ع',
  EGP: 'ج.م',
  JOD: 'د.أ',
  MAD: 'د.م',
  TWD: 'NT$',
  MOP: 'MOP$',
}

const ARABIC_REGION_CURRENCIES = new Set(['SAR', 'AED', 'QAR', 'KWD', 'BHD', 'OMR', 'EGP', 'JOD', 'MAD'])
const THREE_DECIMAL_CURRENCIES = new Set(['KWD', 'BHD', 'OMR', 'JOD'])
export const hasThreeDecimals = (code: string) => THREE_DECIMAL_CURRENCIES.has(code)

const STORAGE_KEY = 'currency'
const DEFAULT_CURRENCY = 'HKD'

function keptCurrency(userId: number): string {
  const key = userKey(STORAGE_KEY, userId)
  // Earlier releases had one for the whole phone: whoever is signed in first goes on with it.
  const ofPhone = phoneStorage.read(STORAGE_KEY)
  if (ofPhone && phoneStorage.write(key, ofPhone)) phoneStorage.remove(STORAGE_KEY)
  return phoneStorage.read(key) || DEFAULT_CURRENCY
}

/** What the merchant chose on this phone. */
const useCurrencyStore = defineStore('currency', () => {
  const user = useUserStore()
  const currency = ref(DEFAULT_CURRENCY)
  watch(
    () => user.userInfo?.id,
    (id) => id !== undefined && (currency.value = keptCurrency(id)),
    { immediate: true, flush: 'sync' },
  )
  return { currency }
})

export function getCurrency(): string {
  return useCurrencyStore().currency
}

/** Throws when the phone refuses to keep the choice; it holds until the app closes all the same. */
export function setCurrency(code: string): void {
  useCurrencyStore().currency = code
  const key = userKey(STORAGE_KEY, useUserStore().userInfo?.id)
  if (!phoneStorage.write(key, code)) throw new Error('currency not persisted')
}

/** The text beside a price field. */
export function currencySymbol(code = getCurrency()): string {
  if (ARABIC_REGION_CURRENCIES.has(code) && currentLocale() !== 'ar') return `${code} `
  return CURRENCY_SYMBOLS[code] ?? 'HK$'
}

/** An amount as prices are written, or an empty text when there is none. */
export function formatMoney(amount: number | string | null | undefined, code = getCurrency()): string {
  if (amount == null || String(amount).trim() === '') return ''
  const value = Number(amount)
  if (!Number.isFinite(value)) return ''

  // BigInt writes out what a number of 22 digits and more would shorten to an exponent.
  const digits = Number.isInteger(value)
    ? BigInt(value).toString()
    : value.toFixed(hasThreeDecimals(code) ? 3 : 2)
  if (!ARABIC_REGION_CURRENCIES.has(code)) return `${CURRENCY_SYMBOLS[code] ?? code}${digits}`
  return currentLocale() === 'ar' ? `${digits} ${CURRENCY_SYMBOLS[code]}` : `${code} ${digits}`
}
