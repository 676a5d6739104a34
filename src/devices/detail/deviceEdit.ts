import type { Device } from '@/core/api/devices'
import type { Orientation } from '@/core/media/orientation'
import { trimmed } from '@/core/text/trimmed'
import type { DeviceEdit } from '../api'

/** What a merchant can change of a display. */
export interface DeviceFields {
  name: string
  placement: string
  /** Chosen once, for a display that has none. */
  orientation: Orientation | null
}

export function fieldsOf(device: Device | null): DeviceFields {
  return { name: device?.name ?? '', placement: device?.placement ?? '', orientation: null }
}

const TEXTS = ['name', 'placement'] as const

const isTouched = (field: (typeof TEXTS)[number], typed: DeviceFields, device: Device | null) =>
  typed[field].trim() !== fieldsOf(device)[field].trim()

/** What was typed stays. A field that nobody has touched follows the display, so that saving brings nothing old back. */
export function followDevice(typed: DeviceFields, before: Device | null, now: Device | null): DeviceFields {
  const fresh = fieldsOf(now)
  const followed = { ...typed, orientation: now?.orientation ? null : typed.orientation }
  for (const field of TEXTS) {
    const isNews = fresh[field] !== fieldsOf(before)[field]
    if (isNews && !isTouched(field, typed, before)) followed[field] = fresh[field]
  }
  return followed
}

export function isEdited(typed: DeviceFields, device: Device | null): boolean {
  if (!device) return false
  return TEXTS.some((field) => isTouched(field, typed, device)) || typed.orientation !== null
}

export function deviceEditOf({ name, placement, orientation }: DeviceFields): DeviceEdit {
  return { name: trimmed(name), placement: trimmed(placement), ...(orientation && { orientation }) }
}

/** Whether the display is already as the edit wants it. */
export function hasEdit(device: Device, edit: DeviceEdit): boolean {
  const isSame = TEXTS.every((field) => fieldsOf(device)[field].trim() === edit[field])
  return isSame && (!edit.orientation || device.orientation === edit.orientation)
}
