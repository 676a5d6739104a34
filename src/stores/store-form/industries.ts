import { t } from '@/core/messages/catalog'

/** The industries on offer, in order. Stores of earlier releases may hold others. */
export const STORE_INDUSTRIES = ['food', 'retail', 'service', 'other'] as const

const LABELS = new Map([
  ['food', 'u.industryFood'],
  ['retail', 'u.industryRetail'],
  ['service', 'u.industryService'],
  ['other', 'u.industryOther'],
  ['education', 'u.industryEducation'],
  ['beauty', 'u.industryBeauty'],
])

export function industryLabel(industry: string | null | undefined): string {
  const key = LABELS.get(industry ?? '')
  return key ? t(key) : (industry ?? '')
}

export function isLegacyIndustry(industry: string | null | undefined): industry is string {
  return !!industry && !STORE_INDUSTRIES.some((offered) => offered === industry)
}

/** What can be chosen: the industries on offer and, last, the one that the store has had so far. */
export function industryChoices(current: string | null | undefined): string[] {
  return isLegacyIndustry(current) ? [...STORE_INDUSTRIES, current] : [...STORE_INDUSTRIES]
}
