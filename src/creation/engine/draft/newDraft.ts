import { getCurrency } from '@/core/format/money'
import { currentLocale } from '@/core/messages/catalog'
import { createCreationDraft, type CreationDraft } from './creationDraft'

/** A new ad speaks the Chinese of Hong Kong, whatever the merchant reads; only who reads Arabic has customers elsewhere. */
export function newDraft(method: CreationDraft['method'], storeId: number): CreationDraft {
  const draft = { ...createCreationDraft(storeId), method, currency: getCurrency() }
  return currentLocale() === 'ar' ? { ...draft, language: 'ar' } : draft
}
