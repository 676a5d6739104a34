import { currentLocale, SUPPORTED_LOCALES, t, type LocaleCode } from '@/core/messages/catalog'
import { textIn, type BackdropItem } from '@/templates/catalog/rows'

interface LibraryBackdrop {
  source: 'library'
  id: number
  code: string
  names: Partial<Record<LocaleCode, string>>
  url: string
}

/** What the products stand in: a scene of the library, a picture of the merchant's own, or the template's scene. */
export type BackdropRef =
  LibraryBackdrop | { source: 'upload'; url: string; name: string } | { source: 'template' }

export function backdropFromLibrary(item: BackdropItem): LibraryBackdrop {
  const names = SUPPORTED_LOCALES.map((locale) => [locale, textIn(item, 'name', locale)])
  return {
    source: 'library',
    id: item.id,
    code: item.code,
    names: Object.fromEntries(names.filter(([, name]) => name)) as LibraryBackdrop['names'],
    url: item.imageUrl,
  }
}

export function backdropUrl(backdrop: BackdropRef | null | undefined): string {
  return backdrop && 'url' in backdrop ? backdrop.url : ''
}

/** The backdrop as the service is told of it. */
export function backdropPayload(backdrop: BackdropRef | null | undefined) {
  if (!backdrop) return undefined
  const { source } = backdrop
  if (source === 'library') return { source, id: backdrop.id }
  return source === 'upload' ? { source, url: backdrop.url } : { source }
}

/** Somebody has taken the scene out of the library. */
export function isBackdropUnavailable(
  backdrop: BackdropRef | null | undefined,
  library: readonly BackdropItem[],
  isLoaded: boolean,
): boolean {
  return isLoaded && backdrop?.source === 'library' && !library.some(({ id }) => id === backdrop.id)
}

/** An Arabic page shows English before Chinese. */
const nextBest = (locale: LocaleCode): LocaleCode => (locale === 'ar' ? 'en-US' : 'zh-HK')

export function backdropItemText(item: BackdropItem, locale = currentLocale()) {
  const textOf = (field: 'name' | 'description') =>
    textIn(item, field, locale) || textIn(item, field, nextBest(locale))
  return { name: textOf('name') || item.code, description: textOf('description') }
}

export function backdropRefName({ names, code }: LibraryBackdrop, locale = currentLocale()): string {
  const order = [locale, nextBest(locale), 'zh-HK', 'zh-CN', 'en-US'] as const
  return order.map((one) => names[one]?.trim()).find(Boolean) ?? code
}

export function backdropLabel(backdrop: BackdropRef | null | undefined, locale = currentLocale()): string {
  if (backdrop?.source === 'library') return backdropRefName(backdrop, locale)
  if (backdrop?.source === 'upload') return backdrop.name.trim() || t('tplForm.backdropUploadName')
  return t('tplForm.backdropTemplate')
}
