import { getCurrentScope, onScopeDispose } from 'vue'
import { useUserStore } from '@/core/stores/user'

/**
 * For loads whose answer may come too late. Each call of the result begins a load and gives a question to ask
 * after every wait: is this still the newest load, of the same user, on a screen that still stands?
 */
export function latestWins(): () => () => boolean {
  const user = useUserStore()
  let turn = 0
  if (getCurrentScope()) onScopeDispose(() => turn++)
  return () => {
    const mine = ++turn
    const userId = user.userInfo?.id
    return () => mine === turn && userId === user.userInfo?.id
  }
}
