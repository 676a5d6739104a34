import { computed } from 'vue'
import { useUserStore } from '@/core/stores/user'

/** What the merchant calls the account. */
export function useAccountName() {
  const user = useUserStore()
  const username = computed(() => user.userInfo?.username ?? '')
  return { username, name: computed(() => user.userInfo?.nickname || username.value) }
}
