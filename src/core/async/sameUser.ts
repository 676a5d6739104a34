import { useUserStore } from '@/core/stores/user'

/** Notes who is signed in. The result tells whether it is still the same user, on whatever screen. */
export function sameUser(): () => boolean {
  const user = useUserStore()
  const userId = user.userInfo?.id
  return () => userId === user.userInfo?.id
}
