/*
 * Turns the state of the context store into the texts of the home page's picker. A chosen store or
 * display gives its name; otherwise the text tells an empty list from a choice still to be made.
 */
import { deviceName, type Device } from '@/core/api/devices'
import { t } from '@/core/messages/catalog'
import type { useContextStore } from '@/core/stores/context'
import type { PickerOption } from '@/ui/picker/pickerOption'

type Context = ReturnType<typeof useContextStore>

export function shownStore({ currentStore, storesLoaded, stores }: Context): string {
  if (currentStore) return currentStore.name
  // Before the stores are loaded, an empty list proves nothing, so the text still invites a
  // choice.
  return t(storesLoaded && !stores.length ? 'home.noStoreValue' : 'u.chooseStore')
}

export function shownDevice(context: Context): string {
  const { currentDevice, currentStoreId, currentDevices, devicesLoaded } = context
  if (currentDevice) return deviceName(currentDevice)
  if (context.storesLoaded && !context.stores.length) return t('home.noDeviceValue')
  // Loading is tracked per store, so "none" needs a chosen store whose displays have arrived and
  // are zero.
  const hasNone = currentStoreId !== null && devicesLoaded[currentStoreId] && !currentDevices.length
  return t(hasNone ? 'home.noStoreDevices' : 'u.chooseDevice')
}

/** The displays of the current store, each with how it is. */
export function deviceOptions(
  { currentDevices, currentDeviceId }: Context,
  contentPending: ReadonlyMap<number, boolean | null>,
): PickerOption[] {
  return currentDevices.map((device) => ({
    id: device.id,
    name: deviceName(device),
    detail: statusOf(device, contentPending.get(device.id)),
    isSelected: device.id === currentDeviceId,
  }))
}

function statusOf({ status }: Device, isPending: boolean | null | undefined): string {
  // Offline wins over pending content. An unknown pending state, null or undefined, reads as
  // online.
  if (status !== 'online') return t('u.softwareOffline')
  return t(isPending ? 'home.contentPending' : 'u.softwareOnline')
}
