import { watch } from 'vue'
import { useUserStore } from '@/core/stores/user'

/** Loads at once for who is signed in, and for who comes next. After a sign-out there is nothing to ask for. */
export function forEachUser(load: () => unknown): void {
  const user = useUserStore()
  watch(
    () => user.userInfo?.id,
    (id) => id !== undefined && load(),
    { immediate: true },
  )
}
