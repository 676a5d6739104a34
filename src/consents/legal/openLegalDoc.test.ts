import { expect, test, vi } from 'vitest'
import { LEGAL_DOC_URLS } from '@/core/legalDocs'
import { isNativePlatform } from '@/core/platform/platform'
import { openExternal } from '@/core/platform/siteLinks'
import { openLegalDoc } from './openLegalDoc'

vi.mock('@/core/platform/platform', async (original) => ({
  ...(await original<object>()),
  isNativePlatform: vi.fn(),
}))
vi.mock('@/core/platform/siteLinks', async (original) => ({
  ...(await original<object>()),
  openExternal: vi.fn(),
}))

// The first case is a first page as well: on a native platform that makes no difference.
test.each([
  ['over the app on a phone', true, true, 'external'],
  ['in the place of an empty first page', false, true, 'replace'],
  ['as a step forward from a page', false, false, 'assign'],
])('a document opens %s', (_, isPhone, isFirst, way) => {
  vi.mocked(isNativePlatform).mockReturnValue(isPhone)
  const opened: [string, unknown][] = []
  vi.mocked(openExternal).mockImplementation(async (address) => void opened.push(['external', address]))
  vi.spyOn(location, 'replace').mockImplementation((address) => void opened.push(['replace', address]))
  vi.spyOn(location, 'assign').mockImplementation((address) => void opened.push(['assign', address]))
  openLegalDoc('privacy', isFirst)
  // Read after a call that is not awaited, so the address must be handed over synchronously.
  expect(opened).toEqual([[way, LEGAL_DOC_URLS.privacy]])
})
