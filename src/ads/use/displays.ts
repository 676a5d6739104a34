import type { Device } from '@/core/api/devices'
import type { Store } from '@/core/api/stores'
import type { Orientation } from '@/core/media/orientation'
import type { DeviceFilter } from '@/devices/list/useDeviceFilters'

/** What matters about a work when a display is chosen for it. */
export interface WorkToUse {
  /** 0 for a work without a store. */
  storeId: number
  /** Empty for a square work, and where nobody can tell. */
  orientation: Orientation | ''
}

/** The work's own store comes first. */
export function storesFor({ storeId }: Pick<WorkToUse, 'storeId'>, stores: readonly Store[]): Store[] {
  const isOwn = ({ id }: Store) => id === storeId
  return [...stores.filter(isOwn), ...stores.filter((store) => !isOwn(store))]
}

/** Whatever is not online counts as offline. */
export function withConnection(displays: readonly Device[], filter: DeviceFilter): readonly Device[] {
  if (filter === 'all') return displays
  return displays.filter(({ status }) => (status === 'online') === (filter === 'online'))
}

/** A display and a work without an orientation differ from nothing. */
export function facesOtherWay({ orientation }: Device, work: Pick<WorkToUse, 'orientation'>): boolean {
  return !!orientation && !!work.orientation && orientation !== work.orientation
}

/** What a merchant should know before the work goes to this display. */
export function displayNotes(display: Device, work: WorkToUse): string[] {
  const isElsewhere = !!work.storeId && !!display.storeId && display.storeId !== work.storeId
  return [
    display.status !== 'online' && 'creatorFlow.deviceOfflineNote',
    facesOtherWay(display, work) && 'creatorFlow.orientationNote',
    isElsewhere && 'creatorFlow.otherStoreNote',
  ].filter((note) => note !== false)
}
