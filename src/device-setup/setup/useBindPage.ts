import { useRouter } from 'vue-router'
import { previousEntry } from '@/core/navigation/previousEntry'
import { replaceWithPrevious } from '@/core/navigation/replaceWithPrevious'
import { useNetworkPage } from './useNetworkPage'

/** The ways from here to binding. */
export function useBindPage() {
  const router = useRouter()
  const { page } = useNetworkPage()

  function open(query: Record<string, string>): void {
    // The merchant mostly comes from there, and back from binding must not lead there once more.
    const isBindPageBehind = previousEntry()?.startsWith('/devices/bind') ?? false
    const storeId = page.pageStore && { storeId: String(page.pageStore.id) }
    void replaceWithPrevious(
      router,
      { path: '/devices/bind', query: { ...storeId, ...query } },
      isBindPageBehind ? 1 : 0,
    )
  }

  return {
    scanOrTypeInstead: () => open({}),
    continueToBind: () => open({ code: page.deviceBindingCode }),
  }
}
