import { afterEach, expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import { joined, priced } from './joined'

afterEach(() => (messageCatalog.global.locale.value = 'en-US'))

it('tells facts apart in Arabic, whatever script they are in', () => {
  expect(joined('繁體中文', '', '4 images')).toBe('繁體中文 · 4 images')
  messageCatalog.global.locale.value = 'ar'
  expect(joined('繁體中文', false, '4 صور')).toBe('\u200f\u2068繁體中文\u2069 · \u20684 صور\u2069')
  expect(joined('', '4 صور')).toBe('4 صور')
  expect(priced('Latte', '28 د.إ')).toBe('\u200f\u2068Latte\u2069 \u206828 د.إ\u2069')
})
