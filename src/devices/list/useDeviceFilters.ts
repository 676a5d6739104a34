/*
 * Narrows and counts a list of displays by status and text. The user's choice sits in filter, but
 * the list follows activeFilter, which falls back to 'all' while the browser reports no network or
 * the list is stale. The counts cover the whole list, whatever the search and filter say.
 */
import { computed, onScopeDispose, ref, toValue, type MaybeRefOrGetter } from 'vue'
import type { Device } from '@/core/api/devices'
import { currentLocale } from '@/core/messages/catalog'

export const DEVICE_FILTERS = ['all', 'online', 'offline'] as const
export type DeviceFilter = (typeof DEVICE_FILTERS)[number]

/** Narrows a store's displays. While nobody can say which are online, the choice between these rests. */
export function useDeviceFilters(
  devices: MaybeRefOrGetter<readonly Device[]>,
  isStale: MaybeRefOrGetter<boolean>,
) {
  const filter = ref<DeviceFilter>('all')
  const search = ref('')
  const networkOnline = useNetworkOnline()

  const verified = computed(() => networkOnline.value && !toValue(isStale))
  const activeFilter = computed(() => (verified.value ? filter.value : 'all'))

  const counts = computed<Record<DeviceFilter, number>>(() => {
    const list = toValue(devices)
    // A status other than online or offline counts only under all, so these two need not add up to
    // it.
    const count = (wanted: string) => list.filter(({ status }) => status === wanted).length
    return { all: list.length, online: count('online'), offline: count('offline') }
  })

  const filtered = computed(() => {
    // A blank search becomes an empty string, which every text includes, so it excludes nothing.
    const wanted = fold(search.value.trim())
    return toValue(devices).filter(
      ({ name, uniqueCode, status }) =>
        (activeFilter.value === 'all' || status === activeFilter.value) &&
        fold([name, uniqueCode].filter(Boolean).join(' ')).includes(wanted),
    )
  })

  function reset(): void {
    filter.value = 'all'
    search.value = ''
  }

  return { filter, search, networkOnline, verified, activeFilter, counts, filtered, reset }
}

function fold(text: string): string {
  return text.toLocaleLowerCase(currentLocale())
}

/** The phone's own word; connected when it gives none. */
function useNetworkOnline() {
  const isOnline = ref((navigator as { onLine?: boolean }).onLine ?? true)
  const follow = ({ type }: Event) => (isOnline.value = type === 'online')
  const events = ['online', 'offline'] as const
  for (const event of events) window.addEventListener(event, follow)
  // The window outlives the component: without this, the handlers would stay registered after the
  // scope ends.
  onScopeDispose(() => {
    for (const event of events) window.removeEventListener(event, follow)
  })
  return isOnline
}
