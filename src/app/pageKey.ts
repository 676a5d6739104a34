import { ref, watch } from 'vue'
import type { RouteLocationNormalizedLoaded } from 'vue-router'
import { useUserStore } from '@/core/stores/user'

/** What tells one record's page from another's, and one merchant's from the next one's. */
export function usePageKey() {
  const user = useUserStore()
  const owner = ref(user.userInfo?.id)
  // After an ended session one's own page stays as it is.
  watch(
    () => user.userInfo?.id,
    (id) => (owner.value = id ?? owner.value),
  )
  return ({ meta, params }: RouteLocationNormalizedLoaded) =>
    meta.ofRecord ? [owner.value, ...Object.values(params)].join(':') : undefined
}
