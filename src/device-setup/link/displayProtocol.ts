/** What the app and the software of the displays must both know. A value that changes here has to change there. */

export const BLE_PROTOCOL_VERSION = 1

export const BLE_SERVICE_UUID = 'a1d01000-6b3c-4e8a-9f1e-0c5a1d0e0001'
/** Read: what the display says about itself to anybody. */
export const BLE_INFO_CHAR_UUID = 'a1d01001-6b3c-4e8a-9f1e-0c5a1d0e0001'
/** Frames from the phone to the display. */
export const BLE_WRITE_CHAR_UUID = 'a1d01002-6b3c-4e8a-9f1e-0c5a1d0e0001'
/** Frames from the display to the phone. */
export const BLE_NOTIFY_CHAR_UUID = 'a1d01003-6b3c-4e8a-9f1e-0c5a1d0e0001'

/** A display advertises this and its six-character Bluetooth id. */
export const BLE_NAME_PREFIX = 'TARVO-'
/** Digits and capital letters without I, L, O and U, which are easily misread. */
export const BLE_ID_ALPHABET = '0123456789ABCDEFGHJKMNPQRSTVWXYZ'
/** Hashed in front of a display's serial hash; 16 characters. */
export const BLE_ID_HASH_PREFIX = 'sovella-ble-id-1'

/** The info input of the key derivation; 12 characters. */
export const KDF_INFO_LABEL = 'sovella-link'
/** Four characters at the head of each nonce say who sealed the message. */
export const TAG_PHONE_TO_DEVICE = 'PH>D'
export const TAG_DEVICE_TO_PHONE = 'DI>P'

/** A display that lists this feature can say later how a Wi-Fi change ended. */
export const OP_QUERY_FEATURE = 'op_query_v1'
