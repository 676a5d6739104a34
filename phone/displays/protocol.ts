/*
 * What the displays' own software knows of its Bluetooth. The app keeps the same values for itself, so that a slip
 * on either side shows.
 */

export const SERVICE = 'a1d01000-6b3c-4e8a-9f1e-0c5a1d0e0001'
export const CHARACTERISTICS = {
  info: 'a1d01001-6b3c-4e8a-9f1e-0c5a1d0e0001',
  write: 'a1d01002-6b3c-4e8a-9f1e-0c5a1d0e0001',
  notify: 'a1d01003-6b3c-4e8a-9f1e-0c5a1d0e0001',
} as const

export const NAME_PREFIX = 'TARVO-'
export const ID_ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ'
export const ID_HASH_PREFIX = 'sovella-ble-id-1'

export const KEY_INFO = 'sovella-link'
export const FROM_PHONE = 'PH>D'
export const TO_PHONE = 'DI>P'

/** It can say later how a change of Wi-Fi ended. */
export const ANSWERS_LATER = 'op_query_v1'
