import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { readEach } from '@/core/records'
import { readSettingsLock, type SettingsLockChange } from './settingsLock'

const silent = { silent: true }

export function listSettingsLocks() {
  const answer = apiClient.get('/devices/settings-locks', silent)
  return readAnswer(answer, (list) => readEach(list, (lock) => readSettingsLock(lock)))
}

export function getSettingsLock(id: number) {
  const answer = apiClient.get(path`/devices/${id}/settings-lock`, silent)
  return readAnswer(answer, (lock) => readSettingsLock(lock, id))
}

export function updateSettingsLock(id: number, change: SettingsLockChange) {
  const answer = apiClient.put(path`/devices/${id}/settings-lock/password`, change, silent)
  return readAnswer(answer, (lock) => readSettingsLock(lock, id))
}

export function withdrawPendingSettingsLock(id: number, expectedRevision: number) {
  const options = { ...silent, params: { expectedRevision } }
  const answer = apiClient.delete(path`/devices/${id}/settings-lock/pending`, options)
  return readAnswer(answer, (lock) => readSettingsLock(lock, id))
}
