import { utf8Bytes } from './bytes'
import { BLE_ID_ALPHABET, BLE_ID_HASH_PREFIX, BLE_NAME_PREFIX } from './displayProtocol'

const BLE_ID = new RegExp(`^[${BLE_ID_ALPHABET}]{6}$`)

export const isBleId = (text: string): boolean => BLE_ID.test(text)

/** The Bluetooth id in the name that a device advertises; none when it is no display of ours. */
export function bleIdFromName(name = ''): string | null {
  const trimmed = name.trim()
  const id = trimmed.slice(BLE_NAME_PREFIX.length)
  return trimmed.startsWith(BLE_NAME_PREFIX) && isBleId(id) ? id : null
}

/** Six letters and digits of 5 bits each, from the top of the hash. */
export async function bleIdFromSerialHash(serialHash: string | undefined): Promise<string | null> {
  const text = (serialHash ?? '').trim().toLowerCase()
  if (!/^[0-9a-f]{64}$/.test(text)) return null
  const digest = await crypto.subtle.digest('SHA-256', utf8Bytes(BLE_ID_HASH_PREFIX + text))
  const bits = new DataView(digest).getUint32(0)
  return [27, 22, 17, 12, 7, 2].map((shift) => BLE_ID_ALPHABET[(bits >>> shift) & 31]).join('')
}
