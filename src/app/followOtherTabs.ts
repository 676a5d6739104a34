import { onScopeDispose } from 'vue'
import { getProfile } from '@/core/api/auth'

/**
 * Whoever signs out in one tab hands on the phone, and the other tabs still show what is theirs. The service knows
 * whether their session has ended too: its answer then leads to the sign-in page.
 */
export function followOtherTabs(): void {
  const listening = new AbortController()
  const follow = ({ key, newValue }: StorageEvent) => {
    if (key === 'access_token' && newValue === null) getProfile().catch(() => {})
  }
  window.addEventListener('storage', follow, { signal: listening.signal })
  onScopeDispose(() => listening.abort())
}
