import { t } from '@/core/messages/catalog'

/** "Rice, noodles" of whatever has names; what has none is left out. */
export function joinedNames(named: readonly { name?: string | null }[]): string {
  return named
    .map(({ name }) => name?.trim())
    .filter(Boolean)
    .join(t('tplForm.nameSeparator'))
}
