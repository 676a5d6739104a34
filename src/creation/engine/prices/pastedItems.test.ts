import { expect, it } from 'vitest'
import { parsePastedItems } from './pastedItems'

it.each([
  ['Latte 28', 'Latte', 28, ''],
  ['Set for 2   HK$ 38.50', 'Set for 2', 38.5, ''],
  ['1. Set for 2 - 188', 'Set for 2', 188, ''],
  ['奶茶：HK$22', '奶茶', 22, ''],
  ['奶茶：22', '奶茶', 22, ''],
  ['• 奶茶 …… 22', '奶茶', 22, ''],
  ['營業至 22:30', '營業至 22:30', null, ''],
  ['電話：27351234', '電話：27351234', null, ''],
  ['奶茶 18元', '奶茶', 18, ''],
  ['奶茶 18 港幣', '奶茶', 18, ''],
  ['شاي ١٨٫٥', 'شاي', 18.5, ''],
  ['Latte 18,5', 'Latte', 18.5, ''],
  ['شاي \u200e18\u200e', 'شاي', 18, ''],
  ['Latte | 1,200', 'Latte', 1200, ''],
  ['Latte US$5', 'Latte', null, 'US$ 5'],
  ['Latte', 'Latte', null, ''],
  ['Latte | 28 | Large', 'Latte', 28, 'Large'],
  ['Latte\t28.505', 'Latte', null, '28.505'],
  ['奶茶18蚊', '奶茶', 18, ''],
  ['牛腩麵 一百二十八元', '牛腩麵', 128, ''],
  ['四十八元', '四十八元', null, ''],
  ['白飯 免費', '白飯', 0, ''],
  ['Rice | free', 'Rice', 0, ''],
  ['Cookies sugar free', 'Cookies sugar free', null, ''],
  ['Latte 28 / 32', 'Latte', null, '28 / 32'],
  [`Sizes ${'36/36.5/'.repeat(20)}44 in stock`, `Sizes ${'36/36.5/'.repeat(20)}44 in stock`, null, ''],
  ['Latte｜from 28｜Large｜Drinks｜hot', 'Latte', null, 'Large · hot · from 28'],
])('reads "%s" as %s for %s with "%s"', (line, name, amount, specification) => {
  const price = { mode: amount === null ? 'unknown' : 'custom', amount, storeAmount: null }
  expect(parsePastedItems(`\r\n ${line} \r\n`, 'HKD').items).toMatchObject([{ name, price, specification }])
})

it.each([
  ['42 AED', 'AED', 'custom', 42],
  ['48 درهم', 'MAD', 'custom', 48],
  ['48 درهم', 'SAR', 'unknown', null],
  ['48 ريال', 'OMR', 'custom', 48],
  ['$48', 'HKD', 'custom', 48],
  ['$48', 'CNY', 'unknown', 48],
  ['RMB 48', 'CNY', 'custom', 48],
  ['2.500 KD', 'KWD', 'custom', 2.5],
  ['2 Dhs', 'AED', 'custom', 2],
  ['1,280.00元', 'HKD', 'custom', 1280],
  ['1.250', 'KWD', 'custom', 1.25],
  ['1.255 دينار', 'KWD', 'custom', 1.255],
  ['1,250', 'KWD', 'unknown', null],
])('reads %s in an ad in %s as %s: %s', (price, currency, mode, amount) => {
  const [item] = parsePastedItems(`Mansaf ${price}`, currency).items
  expect(item).toMatchObject({ name: 'Mansaf', price: { mode, amount } })
})

it('refuses nothing at all and more than an ad can hold', () => {
  const list = (count: number) => parsePastedItems('Latte 28\n\n'.repeat(count), 'HKD')
  expect([list(0), list(181)].map(({ problem }) => problem)).toEqual(['empty', 'tooMany'])
  expect(list(180).items).toHaveLength(180)
})
