import { ref } from 'vue'
import { getCurrency } from '@/core/format/money'
import { phoneStorage } from '@/core/storage/phoneStorage'

/** Whose templates the service offers; "auto" leaves that to the app's language. */
export const TEMPLATE_REGIONS = ['auto', 'hk', 'cn', 'mena', 'na', 'eu'] as const
export type TemplateRegion = (typeof TEMPLATE_REGIONS)[number]

const STORAGE_KEY = 'template_region'

const region = ref(normalize(phoneStorage.read(STORAGE_KEY)))

function normalize(value: unknown): TemplateRegion {
  const text = String(value ?? '')
    .trim()
    .toLowerCase()
  return TEMPLATE_REGIONS.find((known) => known === text) ?? 'auto'
}

export function getTemplateRegion(): TemplateRegion {
  return region.value
}

export function setTemplateRegion(value: unknown): TemplateRegion {
  region.value = normalize(value)
  // Where the phone keeps nothing, the choice holds until the app closes.
  if (region.value === 'auto') phoneStorage.remove(STORAGE_KEY)
  else phoneStorage.write(STORAGE_KEY, region.value)
  return region.value
}

/** Goes with every list of templates, styles and backdrops. */
export function templateRequestParams(): Record<string, string> {
  const currency = getCurrency()
  return { ...(currency ? { currency } : {}), region: region.value }
}
