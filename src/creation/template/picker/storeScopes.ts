import type { Store } from '@/core/api/stores'
import { t } from '@/core/messages/catalog'
import type { ProductScope } from './usePickerProducts'

/** Where products can be picked from: the draft's own store comes first, and one that is gone is still told. */
export function storeScopes(
  stores: readonly Store[],
  ownId: number,
  chosen: ProductScope,
): { value: ProductScope; label: string }[] {
  const own = stores.filter(({ id }) => id === ownId)
  const others = stores.filter(({ id }) => id !== ownId)
  const isGone = chosen !== 'all' && !stores.some(({ id }) => id === chosen)
  return [
    { value: 'all', label: t('creatorFlow.allStores') },
    ...(isGone ? [{ value: chosen, label: t('creatorFlow.storeLabel') }] : []),
    ...[...own, ...others].map(({ id, name }) => ({ value: id, label: name })),
  ]
}
