import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { pageOf, readAnswer } from '@/core/http/readAnswer'
import type { Orientation } from '@/core/media/orientation'
import { hasId } from '@/core/records'

/** A display that a merchant has bound. */
export interface Device {
  id: number
  /** Empty for a display that goes by its `uniqueCode`. */
  name: string
  /** The device ID that the display shows. */
  uniqueCode: string
  storeId?: number
  store?: { name: string } | null
  /** Any value but these two counts as neither. */
  status: 'online' | 'offline' | (string & {})
  lastHeartbeat?: string
  /** Width and height in pixels with "x", "×" or "*" between them. */
  screenResolution?: string
  /** Can be chosen once only. */
  orientation?: Orientation | ''
  placement?: string
  versionName?: string
  /** Shown where `versionName` is empty. */
  firmwareVersion?: string
  /** What the display is known by over Bluetooth is derived from this. */
  serialHash?: string
  delivery?: {
    /** A stop was sent and the display has not confirmed it. */
    stopPending?: boolean
    /** "reported" when the display sends receipts of its own. */
    stages?: string
  } | null
}

export function readDevice(value: unknown): Device | null {
  return hasId(value) ? (value as Device) : null
}

/** What a display goes by; empty while there is none. */
export function deviceName(device: Pick<Device, 'name' | 'uniqueCode'> | null | undefined): string {
  return device?.name || device?.uniqueCode || ''
}

export interface DeviceQuery {
  storeId?: number
  page: number
  pageSize: number
}

export function listDevices(query: DeviceQuery, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get('/devices', { ...options, params: { ...query } }), pageOf(readDevice))
}
