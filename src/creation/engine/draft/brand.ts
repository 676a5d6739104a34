import type { Store } from '@/core/api/stores'
import { isWebUrl } from '@/core/media/webUrl'
import { asTexts, fromJson } from '@/core/records'
import type { CreationDraft } from './creationDraft'

/** The store whose name and logo an ad shows. */
export function draftBrandStore(
  { brandStoreId, storeId }: Pick<CreationDraft, 'brandStoreId' | 'storeId'>,
  stores: readonly Store[],
): Store | undefined {
  return stores.find(({ id }) => id === brandStoreId) ?? stores.find(({ id }) => id === storeId)
}

export function storeLogoUrl({ logoUrl }: Pick<Store, 'logoUrl'>): string {
  return isWebUrl(logoUrl) ? logoUrl : ''
}

/** A store's pictures, its logo first. */
export function storeImageUrls({ logoUrl, images }: Pick<Store, 'logoUrl' | 'images'>): string[] {
  return [...new Set([logoUrl, ...asTexts(fromJson(images))])].filter(isWebUrl)
}

/** Where the merchant has said nothing yet. */
export function applyOutputDefaults(draft: CreationDraft): void {
  draft.market ||= 'hk'
  draft.safeInset ??= 5
}

/** The ad shows no store at all. */
export function clearBrand(draft: CreationDraft): void {
  applyOutputDefaults(draft)
  draft.showStoreName = false
  draft.logo = ''
  delete draft.brandStoreId
}

export function hasBrand({ showStoreName, logo }: Pick<CreationDraft, 'showStoreName' | 'logo'>): boolean {
  return showStoreName !== false || Boolean(logo)
}
