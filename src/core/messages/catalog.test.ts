/*
 * Exercises language detection, switching, storage and plural texts on the one shared catalog.
 * Because that state outlives a test, each ends by going back to English, and later tests count on
 * it.
 */
import { afterEach, expect, it, vi } from 'vitest'
import {
  currentLocale,
  detectLocale,
  isRtl,
  localeSetting,
  setLocalePreference,
  t,
  textsInEveryLocale,
} from './catalog'
import type { Texts } from './readTexts'

afterEach(() => setLocalePreference('en-US'))

// `arn` shows that a tag must match as a whole part, and `zh-Hans-HK` that the region outweighs
// the script.
it.each([
  ['ar', 'ar'],
  ['AR-EG', 'ar'],
  ['ar_SA', 'ar'],
  ['arn', 'zh-HK'],
  ['en-GB', 'en-US'],
  ['zh-Hans-HK', 'zh-HK'],
  ['zh-Hans-CN', 'zh-CN'],
  ['zh-SG', 'zh-CN'],
  ['ja-JP', 'zh-HK'],
  ['', 'zh-HK'],
])('a system in "%s" is spoken to in %s', (tag, code) => {
  expect(detectLocale(tag)).toBe(code)
})

it('switches texts, direction and the stored choice together', async () => {
  expect(await setLocalePreference('ar')).toBe(true)
  expect([document.documentElement.lang, document.documentElement.dir, isRtl.value]).toEqual([
    'ar',
    'rtl',
    true,
  ])
  expect(localStorage.getItem('locale')).toBe('ar')
  expect(t('common.cancel')).not.toBe('Cancel')
})

it('refuses an unknown language and a choice that cannot be stored', async () => {
  expect(await setLocalePreference('fr' as 'ar')).toBe(false)
  const full = () => {
    throw new Error('full')
  }
  // The texts still load; the choice fails at storing, which comes before the language changes.
  vi.stubGlobal('localStorage', { setItem: full })
  expect(await setLocalePreference('ar')).toBe(false)
  expect([currentLocale(), localeSetting.value]).toEqual(['en-US', 'en-US'])
})

it('follows the system language only while the setting says so', async () => {
  const language = vi.spyOn(navigator, 'language', 'get').mockReturnValue('ar-EG')
  dispatchEvent(new Event('languagechange'))
  // Gives a wrong switch the time to show itself before the check.
  await new Promise((done) => setTimeout(done))
  expect(currentLocale()).toBe('en-US')

  await setLocalePreference('system')
  language.mockReturnValue('zh-CN')
  dispatchEvent(new Event('languagechange'))
  // The listener does not hand out its promise, and the texts must load first, hence the waiting.
  await vi.waitFor(() => expect(currentLocale()).toBe('zh-CN'), 30_000)
})

it('picks plural forms from a parameter named n', () => {
  expect([1, 0, 3].map((n) => t('ui.select.found', { n }))).toEqual([
    '1 option found',
    '0 options found',
    '3 options found',
  ])
})

it('gives whole files of texts in any language, whichever is in use', async () => {
  const text = await textsInEveryLocale(import.meta.glob<Texts>('./u/*.json', { import: 'default' }))
  const days = (['en-US', 'zh-HK', 'ar'] as const).map((code) => text(code, 'u.daysAgo', { n: 2 }))
  // Three different results show that no language fell back to the English text.
  expect(new Set(days).size).toBe(3)
  expect(currentLocale()).toBe('en-US')
})
