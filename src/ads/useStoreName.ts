import { useI18n } from 'vue-i18n'
import { useContextStore } from '@/core/stores/context'

/** Gives the name of a work's store: a dash until the stores have come, and a word for a work without one. */
export function useStoreName() {
  const { t } = useI18n()
  const context = useContextStore()
  return (storeId?: number): string => {
    if (!storeId) return t('adDetail.noStore')
    return context.stores.find(({ id }) => id === storeId)?.name ?? '—'
  }
}
