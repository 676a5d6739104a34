import { useRouter } from 'vue-router'
import { t } from '@/core/messages/catalog'
import { previousEntry } from '@/core/navigation/previousEntry'
import { useSourceBack } from '@/core/navigation/sourceBack'
import { useContextStore } from '@/core/stores/context'

/** From a product to where the merchant came from, or to the products of its store. */
export function useWaysBack() {
  const router = useRouter()
  const context = useContextStore()
  const list = () => ({
    path: '/products',
    query: context.currentStoreId ? { storeId: context.currentStoreId } : {},
  })
  const source = useSourceBack({ entry: () => ({ label: t('prod.title'), to: list() }) })

  function toList(): void {
    // Both show products, and stand as they were left.
    if (/^\/(products|profile)\b/.test(previousEntry() ?? '')) router.back()
    else void router.replace(list())
  }

  return { source, toList }
}
