import { LEGAL_DOC_URLS, type LegalDocKind } from '@/core/legalDocs'
import { isNativePlatform } from '@/core/platform/platform'
import { openExternal } from '@/core/platform/siteLinks'

/** As the first page of a tab the document takes the app's place, so that a step back does not lead to an empty one. */
export function openLegalDoc(kind: LegalDocKind, isFirst: boolean): void {
  const address = LEGAL_DOC_URLS[kind]
  if (isNativePlatform()) void openExternal(address)
  else if (isFirst) location.replace(address)
  else location.assign(address)
}
