/*
 * Checks how addresses of our site get a language folder, where a page opens, and which clicks on
 * links are taken over. The in-app browser, the platform and window.open are mocked, so each test
 * sees which way an address went. The tests start out as on a phone.
 */
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { openInAppBrowser } from './inAppBrowser'
import { isNativePlatform } from './platform'
import { captureSiteLinks, localizeSiteUrl, openExternal } from './siteLinks'

const SITE = 'https://sovella.example'

vi.mock('../settings', () => ({ settings: { siteOrigins: ['https://sovella.example'] } }))
vi.mock('./inAppBrowser', () => ({ openInAppBrowser: vi.fn() }))
vi.mock('./platform', () => ({ isNativePlatform: vi.fn(), purchasesHidden: () => true }))

const openTab = vi.fn()
beforeEach(() => {
  vi.stubGlobal('open', openTab.mockClear())
  vi.mocked(isNativePlatform).mockReturnValue(true)
  // Also drops the rejection that a test has set, which would otherwise send later pages to a new
  // tab.
  vi.mocked(openInAppBrowser).mockReset()
})

// The path /terms splits into one folder and is joined again as /ar/terms/, with its query kept. A
// path that already starts with a language folder stays. The whole origin is compared, so a host
// that merely begins like ours is foreign.
test.each([
  [`${SITE}`, 'en-US', `${SITE}/en/`],
  [`${SITE}/terms?from=app`, 'ar', `${SITE}/ar/terms/?from=app`],
  [`${SITE}/zh-cn/terms`, 'ar', `${SITE}/zh-cn/terms`],
  ['https://elsewhere.example/terms', 'ar', 'https://elsewhere.example/terms'],
  ['https://sovella.example.evil.example/', 'ar', 'https://sovella.example.evil.example/'],
  ['no address', 'ar', 'no address'],
] as const)('%s in %s is %s', (address, locale, localized) => {
  expect(localizeSiteUrl(address, locale)).toBe(localized)
})

test('a page opens over the app on a phone and in a new tab in a browser or when the phone fails', async () => {
  // The query comes from the mocked purchasesHidden, which is true here.
  const localized = `${SITE}/en/terms/?purchase=hidden`
  await openExternal(`${SITE}/terms`)
  expect(openInAppBrowser).toHaveBeenCalledWith(localized)
  expect(openTab).not.toHaveBeenCalled()

  vi.mocked(openInAppBrowser).mockRejectedValue(new Error('no browser'))
  await openExternal(`${SITE}/terms`)
  expect(openTab).toHaveBeenCalledWith(localized, '_blank')

  vi.mocked(isNativePlatform).mockReturnValue(false)
  await openExternal(`${SITE}/terms`)
  // In a browser the address goes out as given, without language folder or query.
  expect(openTab).toHaveBeenLastCalledWith(`${SITE}/terms`, '_blank', 'noopener,noreferrer')
})

test.each([
  ['a link to our site', true, `${SITE}/terms`, {}],
  ['a link to another site', false, 'https://elsewhere.example/', {}],
  ['a link pressed with Control', false, `${SITE}/terms`, { ctrlKey: true }],
  ['a link pressed with the middle button', false, `${SITE}/terms`, { button: 1 }],
])('%s is captured: %s', async (_, captured, href, press) => {
  const root = document.createElement('div')
  root.innerHTML = `<a href="${href}"><b>Terms</b></a>`
  captureSiteLinks(root)
  // It must be cancelable, or defaultPrevented would stay false even for a captured link. It
  // starts at the inner element, so the link has to be found from there.
  const click = new MouseEvent('click', { bubbles: true, cancelable: true, ...press })
  root.querySelector('b')?.dispatchEvent(click)
  await flushPromises()
  expect(click.defaultPrevented).toBe(captured)
  expect(openInAppBrowser).toHaveBeenCalledTimes(captured ? 1 : 0)
})
