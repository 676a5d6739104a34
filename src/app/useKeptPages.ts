import { nextTick, shallowRef, watch, type ShallowRef } from 'vue'
import { useUserStore } from '@/core/stores/user'

const TAB_PAGES = ['Home', 'Templates', 'Devices', 'Profile']

/**
 * The pages that are left as they stand when another comes in front, and found so again. Whoever signs in next finds
 * none of the last merchant's; after an ended session one finds one's own.
 */
export function useKeptPages(): Readonly<ShallowRef<string[]>> {
  const user = useUserStore()
  const kept = shallowRef(TAB_PAGES)
  let owner = user.userInfo?.id
  watch(
    () => user.userInfo?.id,
    async (id) => {
      if (id === undefined || id === owner) return
      owner = id
      kept.value = []
      await nextTick()
      kept.value = TAB_PAGES
    },
  )
  return kept
}
