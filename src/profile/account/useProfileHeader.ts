import { ref, shallowRef } from 'vue'
import { getBillingSummary } from '@/billing/api'
import type { BillingSummary } from '@/billing/records'
import { useCharacterJob } from '@/characters/useCharacterJob'
import { getProfile } from '@/core/api/auth'
import { listCharacters, type Character } from '@/core/api/characters'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import type { ApiEnvelope } from '@/core/http/errors'
import { useUserStore } from '@/core/stores/user'
import { getNotificationUnreadCount } from '@/notices/unread'

/** Who the merchant is, the plan, the notices and the favourite character, read anew on each return. */
export function useProfileHeader() {
  const user = useUserStore()
  const profileFailed = ref(false)
  const summary = shallowRef<BillingSummary | null>(null)
  const summaryFailed = ref(false)
  const unreadCount = ref(0)
  const unreadFailed = ref(false)
  /** Undefined while nobody knows whether there is one. */
  const defaultCharacter = shallowRef<Character | null>()
  const characterJob = useCharacterJob()

  async function load(isCurrent: () => boolean): Promise<void> {
    profileFailed.value = false

    function read<T>(request: Promise<ApiEnvelope<T>>, take: (data: T) => void, fail: () => void): void {
      request.then(({ data }) => isCurrent() && take(data)).catch(() => isCurrent() && fail())
    }
    function takeSummary(data: BillingSummary | null): void {
      summary.value = data
      summaryFailed.value = !data
    }
    read(getProfile(), user.setUserInfo, () => (profileFailed.value = true))
    read(getBillingSummary(), takeSummary, () => takeSummary(null))
    read(
      getNotificationUnreadCount(),
      (data) => {
        unreadCount.value = data.total ?? 0
        unreadFailed.value = false
      },
      () => (unreadFailed.value = true),
    )
    read(
      listCharacters(),
      (data) => (defaultCharacter.value = data.default),
      () => (defaultCharacter.value ??= null), // The one shown before is still the merchant's.
    )
  }
  const loadProfileHeader = pollWhileSeen(load, 0, () => false)

  return {
    profileFailed,
    summary,
    summaryFailed,
    unreadCount,
    unreadFailed,
    defaultCharacter,
    characterJob,
    loadProfileHeader,
  }
}
