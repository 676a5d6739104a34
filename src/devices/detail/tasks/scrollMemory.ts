import { visitStorage } from '@/core/storage/phoneStorage'
import { userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'

/** Where the merchant left a display's list of tasks. The list is read anew, so the browser cannot know it. */
export function scrollMemory(deviceId: number) {
  const { userInfo } = useUserStore()
  const key = `${userKey('device-tasks-scroll', userInfo?.id)}:${deviceId}`
  return {
    keep: () => void visitStorage.write(key, String(Math.round(window.scrollY))),
    /** Once: the next visit starts at the top. */
    restore(): void {
      const kept = visitStorage.read(key)
      visitStorage.remove(key)
      const top = Number(kept)
      if (kept && Number.isFinite(top)) window.scrollTo({ top })
    },
  }
}
