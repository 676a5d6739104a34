import { SITE_ORIGINS } from '@/core/platform/siteLinks'

export const LEGAL_DOC_KINDS = ['terms', 'privacy'] as const
export type LegalDocKind = (typeof LEGAL_DOC_KINDS)[number]

/** Raising it asks for consent again on every phone. */
export const LEGAL_CONSENT_VERSION = 'HK-1.2'
export const LEGAL_VERSION_LABEL = 'HK 1.2'
export const LEGAL_DOCS_DATE = new Date(2026, 10, 25)

const site = SITE_ORIGINS[0] ?? ''

/** Pages of the maker's site; `siteLinks` opens them over the app in the reader's language. */
export const LEGAL_DOC_URLS: Readonly<Record<LegalDocKind, string>> = {
  terms: `${site}/terms`,
  privacy: `${site}/privacy`,
}
