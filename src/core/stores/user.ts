import { ref } from 'vue'
import { defineStore } from 'pinia'

export interface AuthTokens {
  accessToken: string
  refreshToken: string
}

export interface UserInfo {
  id: number
  username: string
  nickname: string
  avatarUrl: string
  email: string
  emailVerified: boolean
  phone: string
  /** False for an account that only signs in with a social account. */
  hasPassword: boolean
  role: 'member' | 'admin' | 'super_admin'
  merchant?: { name: string }
  /** Goes back to the service with a profile edit, so that a newer edit is not overwritten. */
  profileVersion: number
  locale?: string
  timezone?: string
  deletionScheduledAt?: string
}

function readUserInfo(): UserInfo | null {
  try {
    const value: unknown = JSON.parse(localStorage.getItem('user_info') ?? 'null')
    return typeof value === 'object' && value !== null && 'id' in value ? (value as UserInfo) : null
  } catch {
    return null
  }
}

export const useUserStore = defineStore('user', () => {
  const token = ref(localStorage.getItem('access_token') ?? '')
  const refreshToken = ref(localStorage.getItem('refresh_token') ?? '')
  const userInfo = ref<UserInfo | null>(readUserInfo())

  function setTokens(accessToken: string, newRefreshToken: string): void {
    token.value = accessToken
    refreshToken.value = newRefreshToken
    localStorage.setItem('access_token', accessToken)
    localStorage.setItem('refresh_token', newRefreshToken)
  }

  /**
   * Takes tokens that the service issued in exchange for older ones, unless the session they belong to
   * ended or changed hands meanwhile.
   */
  function renewTokens(sentRefreshToken: string, tokens: AuthTokens): boolean {
    if (!sentRefreshToken || refreshToken.value !== sentRefreshToken) return false
    setTokens(tokens.accessToken, tokens.refreshToken)
    return true
  }

  function setUserInfo(info: UserInfo): void {
    userInfo.value = info
    localStorage.setItem('user_info', JSON.stringify(info))
  }

  function logout(): void {
    token.value = ''
    refreshToken.value = ''
    userInfo.value = null
    for (const key of ['access_token', 'refresh_token', 'user_info', 'dashboard-store-id']) {
      localStorage.removeItem(key)
    }
  }

  /** A deleted account leaves no drafts behind. */
  function logoutAfterDeletion(): void {
    const id = userInfo.value?.id
    if (id) {
      for (const draft of ['profile-editor-draft', 'feedback-draft', 'account-deletion']) {
        try {
          sessionStorage.removeItem(`tarvo-${draft}-v1:${id}`)
        } catch {
          // Signing out matters more than a draft that cannot be removed.
        }
      }
    }
    logout()
  }

  return { token, refreshToken, userInfo, setTokens, renewTokens, setUserInfo, logout, logoutAfterDeletion }
})
