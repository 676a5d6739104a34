import { readDevice } from '@/core/api/devices'
import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import type { Orientation } from '@/core/media/orientation'
import { asRecord, isRecord } from '@/core/records'

const silent = { silent: true }

export interface DeviceEdit {
  name: string
  placement: string
  /** Only while the display has none. */
  orientation?: Orientation
}

export function getDevice(id: number, options?: ApiRequestOptions) {
  return readAnswer(apiClient.get(path`/devices/${id}`, options), readDevice)
}

export function updateDevice(id: number, edit: DeviceEdit) {
  return readAnswer(apiClient.put(path`/devices/${id}`, edit, silent), readDevice)
}

export interface UnbindCheck {
  /** Only false stands in the way. */
  canUnbind?: boolean
  /** Tasks that have not started. */
  scheduled?: number
  /** Tasks that run. */
  active?: number
  /** Tasks whose stop an offline display has not confirmed. */
  offlineStopPending?: number
}

export function getUnbindCheck(id: number) {
  const answer = apiClient.get(path`/devices/${id}/unbind-check`, silent)
  return readAnswer(answer, (value) => (isRecord(value) ? (value as UnbindCheck) : null))
}

export function unbindDevice(id: number, options?: ApiRequestOptions) {
  return apiClient.delete(path`/devices/${id}`, options)
}

export interface DeviceLookup {
  status: 'bindable' | 'not_found' | 'not_registered' | 'bound' | 'bound_to_you'
  /** With "bound_to_you". */
  storeName?: string
  orientation?: Orientation
  screenResolution?: string
}

/** Null without a status: then nothing is known of the display. */
function readLookup(value: unknown): DeviceLookup | null {
  return isRecord(value) && typeof value.status === 'string' ? (value as unknown as DeviceLookup) : null
}

export function lookupDevice(code: string, options: ApiRequestOptions = {}) {
  return readAnswer(apiClient.get('/devices/lookup', { ...silent, ...options, params: { code } }), readLookup)
}

export interface BindingAttempt {
  attemptId: string
  /** The display shows the pairing on its own screen. */
  terminalSupported: boolean
}

function readAttempt(value: unknown): BindingAttempt | null {
  const { attemptId, terminalSupported } = asRecord(value)
  return typeof attemptId === 'string' && attemptId
    ? { attemptId, terminalSupported: terminalSupported === true }
    : null
}

export function createBindingAttempt(uniqueCode: string) {
  return readAnswer(apiClient.post('/devices/binding-attempts', { uniqueCode }, silent), readAttempt)
}

export function deleteBindingAttempt(attemptId: string) {
  return apiClient.delete(path`/devices/binding-attempts/${attemptId}`, silent)
}

export interface DeviceBinding {
  uniqueCode: string
  name: string
  storeId: number
  orientation: Orientation
  placement: string
  attemptId?: string
}

export function bindDevice(binding: DeviceBinding) {
  return readAnswer(apiClient.post('/devices/bind', binding, silent), readDevice)
}

export function sendDeviceCommand(
  id: number,
  command: string,
  params: Record<string, unknown>,
  options?: ApiRequestOptions,
) {
  return apiClient.post(path`/devices/${id}/command`, { command, params }, options)
}
