import { getCurrentScope, onScopeDispose } from 'vue'
import { sameUser } from './sameUser'

/**
 * For loads whose answer may come too late. Each call of the result begins a load and gives a question to ask
 * after every wait: is this still the newest load, of the same user, on a screen that still stands?
 */
export function latestWins(): () => () => boolean {
  let turn = 0
  if (getCurrentScope()) onScopeDispose(() => turn++)
  return () => {
    const mine = ++turn
    const isSameUser = sameUser()
    return () => mine === turn && isSameUser()
  }
}
