/** The refusals that a display may send. */
export const DEVICE_ERROR_CODES = [
  'unsupported',
  'not_confirmed',
  'auth_denied',
  'rate_limited',
  'busy',
  'bad_args',
  'wifi_auth_failed',
  'wifi_not_found',
  'dhcp_failed',
  'no_internet',
  'cloud_unreachable',
  'timeout',
  'scan_failed',
] as const
export type DeviceErrorCode = (typeof DEVICE_ERROR_CODES)[number]

export type BleErrorCode = DeviceErrorCode | 'disconnected' | 'protocol' | 'link_failed'

/** Everything that goes wrong between the phone and a display. */
export class BleError extends Error {
  constructor(
    readonly code: BleErrorCode,
    /** What the display sent along with its refusal. */
    readonly data?: unknown,
    /** The phone gave up waiting, so nobody knows how it went on the display. */
    readonly local = false,
  ) {
    super(`ble:${code}`)
    this.name = 'BleError'
  }
}

export function bleErrorCode(error: unknown): BleErrorCode {
  return error instanceof BleError ? error.code : 'link_failed'
}

/** A display's own word for what went wrong, as far as the app knows it. */
export function deviceErrorCode(code: unknown): DeviceErrorCode | 'protocol' {
  return DEVICE_ERROR_CODES.find((known) => known === code) ?? 'protocol'
}

/** Whatever fails meanwhile fails as this code, unless it already is an error of the link. */
export function asBleError(error: unknown, code: BleErrorCode): BleError {
  return error instanceof BleError ? error : new BleError(code)
}
