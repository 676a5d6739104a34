import { sameUser } from '@/core/async/sameUser'
import { apiClient } from '@/core/http/client'
import { useUserStore } from '@/core/stores/user'

/** For an account that has none yet. */
export async function setPassword(newPassword: string) {
  const user = useUserStore()
  const isSameUser = sameUser()
  const answer = await apiClient.post('/auth/password/set', { newPassword }, { issuesTokens: true })
  if (user.userInfo && isSameUser()) user.setUserInfo({ ...user.userInfo, hasPassword: true })
  return answer
}

export function updatePassword(oldPassword: string, newPassword: string) {
  return apiClient.put('/auth/password', { oldPassword, newPassword }, { issuesTokens: true })
}

export function sendEmailCode() {
  return apiClient.post('/auth/email/code', undefined, { quietIfUnclear: true })
}

export function verifyEmailCode(code: string) {
  return apiClient.post('/auth/email/verify', { code }, { quietIfUnclear: true })
}
