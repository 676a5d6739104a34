import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { readEach } from '@/core/records'
import { readUpdateState } from './deviceUpdate'

const silent = { silent: true }

export function listDeviceAppUpdates() {
  return readAnswer(apiClient.get('/devices/app-updates', silent), (list) => readEach(list, readUpdateState))
}

export function getDeviceAppUpdate(id: number) {
  return readAnswer(apiClient.get(path`/devices/${id}/app-update`, silent), readUpdateState)
}

/** Without a time the display begins as soon as it hears of it. */
export function createDeviceAppUpdate(id: number, releaseId: string, scheduledAt?: string) {
  const body = { releaseId, ...(scheduledAt ? { scheduledAt } : {}) }
  return readAnswer(apiClient.post(path`/devices/${id}/app-update`, body, silent), readUpdateState)
}

export function cancelDeviceAppUpdate(id: number, requestId: string) {
  return readAnswer(apiClient.delete(path`/devices/${id}/app-update/${requestId}`, silent), readUpdateState)
}
