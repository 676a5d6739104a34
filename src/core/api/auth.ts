import { apiClient } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import { asRecord } from '@/core/records'
import { readUserInfo, type UserInfo } from '@/core/stores/user'

export function getProfile() {
  return readAnswer(apiClient.get('/auth/profile'), readUserInfo)
}

type ProfileChange = Partial<Pick<UserInfo, 'nickname' | 'avatarUrl' | 'email' | 'locale' | 'timezone'>> & {
  expectedProfileVersion?: number
}

/** The answer holds what has changed, to be merged into the record that is known. */
export function updateProfile(fields: ProfileChange) {
  return readAnswer(apiClient.put('/auth/profile', fields), (value): Partial<UserInfo> => asRecord(value))
}

/** Whether the service sends e-mail at all. */
export function getEmailStatus() {
  return readAnswer(apiClient.get('/auth/email/status', { silent: true }), (value) => ({
    enabled: asRecord(value).enabled === true,
  }))
}

export function sendLogout() {
  return apiClient.post('/auth/logout')
}
