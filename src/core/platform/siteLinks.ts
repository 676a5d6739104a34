import { currentLocale, type LocaleCode } from '@/core/messages/catalog'
import { settings } from '../settings'
import { openInAppBrowser } from './inAppBrowser'
import { isNativePlatform, purchasesHidden } from './platform'

export const SITE_ORIGINS: readonly string[] = settings.siteOrigins

/** Each language has its own folder on the site. */
export const SITE_LOCALE_SEGMENTS: Readonly<Record<LocaleCode, string>> = {
  'zh-HK': 'zh-hk',
  'zh-CN': 'zh-cn',
  'en-US': 'en',
  ar: 'ar',
}

function readSiteUrl(address: string): URL | null {
  try {
    const url = new URL(address)
    return SITE_ORIGINS.includes(url.origin) ? url : null
  } catch {
    return null
  }
}

export function isSiteUrl(address: string): boolean {
  return readSiteUrl(address) !== null
}

/** The same page in the reader's language. Addresses of other sites stay as they are. */
export function localizeSiteUrl(address: string, locale: LocaleCode, hidesPurchases = false): string {
  const url = readSiteUrl(address)
  if (!url) return address
  const folders = url.pathname.split('/').filter(Boolean)
  if (!Object.values(SITE_LOCALE_SEGMENTS).includes(folders[0] ?? '')) {
    url.pathname = ['', SITE_LOCALE_SEGMENTS[locale], ...folders, ''].join('/')
  }
  if (hidesPurchases) url.searchParams.set('purchase', 'hidden')
  return url.href
}

/** Opens a page outside the app: over it on a phone, in a new tab in a browser. */
export async function openExternal(address: string): Promise<void> {
  if (!isNativePlatform()) {
    window.open(address, '_blank', 'noopener,noreferrer')
    return
  }
  const localized = localizeSiteUrl(address, currentLocale(), purchasesHidden())
  try {
    await openInAppBrowser(localized)
  } catch {
    window.open(localized, '_blank')
  }
}

/** On a phone a link to our own site would replace the app, so it opens over it instead. */
export function captureSiteLinks(root: Document | HTMLElement = document): () => void {
  if (!isNativePlatform()) return () => {}

  function onClick(event: Event): void {
    if (!(event instanceof MouseEvent) || !isPlainClick(event) || !(event.target instanceof Element)) return
    const link = event.target.closest<HTMLAnchorElement>('a[href]')
    if (!link || !isSiteUrl(link.href)) return
    event.preventDefault()
    void openExternal(link.href)
  }

  root.addEventListener('click', onClick, true)
  return () => root.removeEventListener('click', onClick, true)
}

function isPlainClick(event: MouseEvent): boolean {
  const hasModifier = event.metaKey || event.ctrlKey || event.shiftKey || event.altKey
  return !event.defaultPrevented && event.button === 0 && !hasModifier
}
