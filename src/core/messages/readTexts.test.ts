/*
 * Runs the read texts through a real vue-i18n instance, so plural choice and inserted values are
 * covered too.
 */
import { expect, it } from 'vitest'
import { createI18n } from 'vue-i18n'
import { readTexts } from './readTexts'

it.each([
  ['{n} ad in {store} | {n} ads in {store}', 1, '1 ad in Mei'],
  ['{n} ad in {store} | {n} ads in {store}', 3, '3 ads in Mei'],
  ["Ads {'|'} {store}", 3, 'Ads | Mei'],
  ['mei@example.com', 3, 'mei@example.com'],
  ['حذف «{store}»', 3, 'حذف «\u2068Mei\u2069»'],
])('reads "%s" for %i', (text, n, shown) => {
  const { t } = createI18n({
    legacy: false,
    locale: 'en',
    messages: { en: readTexts({ ads: { text } }) },
  }).global
  // In the Arabic text the Latin name gains U+2068 and U+2069, which keep its own direction.
  expect(t('ads.text', { n, store: 'Mei' })).toBe(shown)
})
