/*
 * Checks the order of the common questions, and that four answers quote the names the settings
 * texts use, in every supported language.
 */
import { expect, it } from 'vitest'
import { fetchLocale, SUPPORTED_LOCALES, t } from '@/core/messages/catalog'
import { buildSupportFaq } from './supportFaq'

it('begins with the service, not with buying, where the app sells nothing', () => {
  expect(buildSupportFaq(false).map(({ key }) => key)).toEqual([
    'plan',
    'create',
    'device',
    'generate',
    'refund',
    'records',
    'reply',
    'data',
  ])
  // Hiding purchases swaps only the key of the first question.
  expect(buildSupportFaq(true).slice(0, 2)).toEqual([
    { key: 'planIos', hot: true },
    { key: 'create', hot: true },
  ])
})

it('answers name buttons and pages as these are called', async () => {
  for (const locale of SUPPORTED_LOCALES) {
    // The texts of a language have to be loaded before t() can answer in it.
    await fetchLocale(locale)
    for (const [answer, label] of [
      ['plan', 'supportHumanTitle'],
      ['generate', 'feedback'],
      ['refund', 'supportRefund'],
      ['reply', 'myFeedbackTitle'],
    ]) {
      expect(t(`supportFaq.${answer}.a`, {}, { locale })).toContain(t(`set.${label}`, {}, { locale }))
    }
  }
})
