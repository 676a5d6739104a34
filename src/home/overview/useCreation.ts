import { nextTick, onActivated } from 'vue'
import { useRouter } from 'vue-router'
import { contextQuery } from '@/core/navigation/contextQuery'
import { useContextStore } from '@/core/stores/context'

/** The page that this one was left for, when the merchant comes back from it. */
function pageCameFrom(): string | undefined {
  const { forward } = (history.state ?? {}) as { forward?: unknown }
  return typeof forward === 'string' ? forward.split(/[?#]/)[0] : undefined
}

/** Leads to a new ad for the chosen display; whoever comes back stands at the same button again. */
export function useCreation(): () => void {
  const router = useRouter()
  const context = useContextStore()
  let opener: Element | null = null

  onActivated(async () => {
    const button = opener
    opener = null
    if (pageCameFrom() !== '/create') return
    await nextTick()
    if (button instanceof HTMLElement && button.isConnected) button.focus({ preventScroll: true })
  })

  return () => {
    opener = document.activeElement
    const { currentStoreId: storeId, currentDeviceId: deviceId } = context
    void router.push({ path: '/create', query: contextQuery({ storeId, deviceId }) })
  }
}
