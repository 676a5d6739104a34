import { onDeactivated, shallowRef, watch } from 'vue'
import { inGroups } from '@/core/async/inGroups'
import { latestWins } from '@/core/async/latestWins'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { listDeviceSchedules } from '@/playback/api'
import { findPlayingSchedule, hasPendingDelivery, type PlayingReport } from './currentAd'

type ByDisplay<T> = ReadonlyMap<number, T | null>

/** What the displays last reported. Null where nobody knows. */
export function useDisplayReports() {
  const context = useContextStore()
  const user = useUserStore()
  /** Whether new content is on its way to a display. */
  const contentPending = shallowRef<ByDisplay<boolean>>(new Map())
  const playing = shallowRef<ByDisplay<PlayingReport>>(new Map())

  async function read(ids: readonly number[], isWanted: () => boolean): Promise<void> {
    await inGroups(ids, async (id) => {
      if (!isWanted()) return
      const answer = await listDeviceSchedules(id, { silent: true }).catch(() => null)
      if (!isWanted()) return
      const schedules = answer && answer.data
      contentPending.value = new Map(contentPending.value).set(id, schedules && hasPendingDelivery(schedules))
      playing.value = new Map(playing.value).set(id, schedules && findPlayingSchedule(schedules))
    })
  }

  const begin = latestWins()
  /** For the list of the store's displays, while it is open. */
  async function followStore(isOpen: boolean): Promise<void> {
    const isCurrent = begin()
    if (!isOpen) return
    const store = context.currentStore
    const ids = context.currentDevices.map(({ id }) => id)
    await read(ids, () => isCurrent() && context.currentStore?.id === store?.id)
  }
  onDeactivated(begin)

  watch(
    () => user.userInfo?.id,
    () => {
      // A display may be bound again to another account: its former merchant's ad is nobody else's to see.
      contentPending.value = new Map()
      playing.value = new Map()
    },
    { flush: 'sync' },
  )

  return { contentPending, playing, read, followStore }
}
