import type { Store, StorePayload } from '@/core/api/stores'
import { fromJson } from '@/core/records'
import { characterCount } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'

export const STORE_NAME_MAX = 40
export const STORE_ADDRESS_MAX = 100
export const STORE_INTRO_MAX = 300

const TEXT_LIMITS = { name: STORE_NAME_MAX, address: STORE_ADDRESS_MAX, intro: STORE_INTRO_MAX }
type TextField = keyof typeof TEXT_LIMITS

export const STORE_FIELDS = ['name', 'industry', 'address', 'intro', 'logoUrl'] as const
export type StoreFormValues = Record<(typeof STORE_FIELDS)[number], string>

/** Message keys by field; a field without one is fine. */
export type StoreFormErrors = Partial<Record<keyof StoreFormValues, string>>

/** A store as far as it exists: null while it is being created. */
type StoredStore = Partial<Store> | null | undefined

export function storeFormValues(store: StoredStore): StoreFormValues {
  const { name, industry, address, intro, logoUrl } = store ?? {}
  return {
    name: name ?? '',
    industry: industry ?? '',
    address: address ?? '',
    intro: intro ?? '',
    logoUrl: logoUrl ?? '',
  }
}

/** What two sets of values are compared by: blanks around a text change nothing. */
export function storeFormSnapshot(values: StoreFormValues): string {
  return JSON.stringify({ ...values, ...trimmedTexts(values) })
}

function trimmedTexts({ name, address, intro }: StoreFormValues): Pick<StoreFormValues, TextField> {
  return { name: trimmed(name), address: trimmed(address), intro: trimmed(intro) }
}

const isTooLong = (text: string, field: TextField) => characterCount(text) > TEXT_LIMITS[field]

/** A text from before the limit may stay, as long as nobody touches it. */
export function isLegacyLong(field: TextField, values: StoreFormValues, store: StoredStore): boolean {
  const stored = store?.[field]?.trim() ?? ''
  return isTooLong(stored, field) && values[field].trim() === stored
}

export function validateStoreForm(values: StoreFormValues, store: StoredStore): StoreFormErrors {
  const exceeds = (field: TextField) =>
    isTooLong(values[field].trim(), field) && !isLegacyLong(field, values, store)

  const errors: StoreFormErrors = {}
  if (!trimmed(values.name)) errors.name = 'u.storeForm.nameRequired'
  else if (exceeds('name')) errors.name = 'u.storeForm.nameTooLong'
  if (!values.industry) errors.industry = 'u.storeForm.industryRequired'
  if (exceeds('address')) errors.address = 'u.storeForm.addressTooLong'
  if (exceeds('intro')) errors.intro = 'u.storeForm.introTooLong'
  return errors
}

/** A store's pictures, which arrive as a list or as the JSON text of one. */
function storedImages(images: unknown): string[] {
  const list = fromJson(images)
  return Array.isArray(list) ? list.filter((image) => typeof image === 'string' && image !== '') : []
}

export function buildStorePayload(values: StoreFormValues, store: StoredStore): StorePayload {
  const { industry, logoUrl } = values
  const payload = { ...trimmedTexts(values), industry }
  const before = store?.logoUrl ?? ''
  if (store?.id && logoUrl === before) return payload

  const others = storedImages(store?.images).filter((image) => image !== (logoUrl || before))
  return { ...payload, logoUrl, images: logoUrl ? [logoUrl, ...others] : others }
}
