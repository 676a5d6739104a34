import { beforeEach, expect, it, vi } from 'vitest'
import { setLocalePreference } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { currencySymbol, formatMoney, getCurrency, setCurrency } from './money'

beforeEach(async () => {
  setCurrency('HKD')
  await setLocalePreference('en-US')
})

it.each([
  [0, undefined, 'HK$0'],
  ['18.5', undefined, 'HK$18.50'],
  [-5, undefined, 'HK$-5'],
  [1234567.5, 'USD', 'US$1234567.50'],
  [1e21, 'USD', 'US$1000000000000000000000'],
  [12, 'TWD', 'NT$12'],
  [18.5, 'EUR', 'EUR18.50'],
  [12.5, 'KWD', 'KWD 12.500'],
  [12, 'KWD', 'KWD 12'],
  ['', undefined, ''],
  ['  ', undefined, ''],
  ['abc', undefined, ''],
  [Infinity, undefined, ''],
  [null, undefined, ''],
])('writes %s in %s as "%s"', (amount, code, text) => {
  expect(formatMoney(amount, code)).toBe(text)
})

it('puts the symbols of Arabic currencies behind the number in Arabic only', async () => {
  expect([currencySymbol('SAR'), currencySymbol('EUR')]).toEqual(['SAR ', 'HK$'])
  await setLocalePreference('ar')
  expect(formatMoney(12.5, 'KWD')).toBe('12.500 د.ك')
  expect(formatMoney(12.5, 'USD')).toBe('US$12.50')
  expect(currencySymbol('SAR')).toBe('ر.س')
})

it('keeps a currency for each merchant; the one of the whole phone goes to whoever is signed in first', () => {
  localStorage.clear()
  localStorage.setItem('currency', 'AED')
  const currencyOf = (id: number) => signInAs(id) && getCurrency()
  expect([1, 2].map(currencyOf)).toEqual(['AED', 'HKD'])
  setCurrency('KWD')
  expect([1, 2].map(currencyOf)).toEqual(['AED', 'KWD'])
})

it('tells when the chosen currency cannot be kept', () => {
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  expect(() => setCurrency('SAR')).toThrow()
  expect(getCurrency()).toBe('SAR')
})
