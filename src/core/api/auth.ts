import { sendOrFind } from '@/core/async/applyChange'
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

const sendProfile = (change: ProfileChange) =>
  readAnswer(apiClient.put('/auth/profile', change), (value): Partial<UserInfo> => asRecord(value))

/**
 * The answer holds what has changed, to be merged into the record that is known. Where it got lost, the record itself
 * tells: a repeat would be refused, as if somebody else had changed the profile.
 */
export function updateProfile(change: ProfileChange) {
  const { expectedProfileVersion: _, ...wanted } = change
  return sendOrFind(
    () => sendProfile(change),
    async () => {
      const answer = await getProfile()
      const now = asRecord(answer.data)
      return Object.entries(wanted).every(([name, value]) => now[name] === value) ? answer : null
    },
  )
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
