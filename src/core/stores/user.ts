import { computed, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { asRecord, fromJson, hasId, isRecord } from '@/core/records'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { forgetRecordsOf } from '@/core/storage/storedRecord'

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

/** Every call that signs a user in answers with this. */
export interface LoginResult extends AuthTokens {
  user: UserInfo
}

/** Fields that the app does not know stay. */
export function readUserInfo(value: unknown): UserInfo | null {
  return hasId(value) ? (value as UserInfo) : null
}

export function readLoginResult(value: unknown): LoginResult | null {
  const tokens = readTokens(value)
  const user = readUserInfo(asRecord(value).user)
  return tokens && user && { ...tokens, user }
}

interface Session {
  token: string
  refreshToken: string
  userInfo: UserInfo
}

/** Null unless the phone keeps a whole session. */
function readSession(): Session | null {
  const token = phoneStorage.read('access_token')
  const userInfo = readUserInfo(fromJson(phoneStorage.read('user_info')))
  return token && userInfo
    ? { token, refreshToken: phoneStorage.read('refresh_token') ?? '', userInfo }
    : null
}

function forgetSession(): void {
  for (const key of ['access_token', 'refresh_token', 'user_info', 'dashboard-store-id']) {
    phoneStorage.remove(key)
  }
}

function keepSession({ token, refreshToken, userInfo }: Session): void {
  // The access token comes last: another window that finds a new one finds the rest new as well.
  const isKept =
    phoneStorage.write('refresh_token', refreshToken) &&
    phoneStorage.write('user_info', JSON.stringify(userInfo)) &&
    phoneStorage.write('access_token', token)
  // A part of it would be another merchant's tomorrow. The session then lasts for this visit.
  if (!isKept) forgetSession()
}

function readTokens(answer: unknown): AuthTokens | null {
  if (!isRecord(answer)) return null
  const { accessToken, refreshToken } = answer
  const isPair = typeof accessToken === 'string' && typeof refreshToken === 'string'
  return isPair && accessToken && refreshToken ? { accessToken, refreshToken } : null
}

export const useUserStore = defineStore('user', () => {
  // One value: nobody ever sees one merchant's tokens beside another's record.
  const session = shallowRef(readSession())
  const token = computed(() => session.value?.token ?? '')
  const refreshToken = computed(() => session.value?.refreshToken ?? '')
  const userInfo = computed(() => session.value?.userInfo ?? null)
  const isAdmin = computed(() => /^(super_)?admin$/.test(userInfo.value?.role ?? ''))

  /** The session that the phone keeps, when it is this user's: somebody else may have signed in in another tab. */
  function readOwnSession(): Session | null {
    const kept = readSession()
    return kept && kept.userInfo.id === userInfo.value?.id ? kept : null
  }

  function change(next: Session): void {
    const isOnPhone = readOwnSession() !== null
    session.value = next
    if (isOnPhone) keepSession(next)
  }

  function signIn({ accessToken, refreshToken, user }: LoginResult): void {
    session.value = { token: accessToken, refreshToken, userInfo: user }
    keepSession(session.value)
  }

  /**
   * Takes tokens that the service issued in exchange for older ones. False when it did not issue both, or when
   * the session they belong to ended or changed hands meanwhile.
   */
  function renewTokens(sentRefreshToken: string, answer: unknown): boolean {
    const tokens = readTokens(answer)
    if (!tokens || !session.value || refreshToken.value !== sentRefreshToken) return false
    change({ ...session.value, token: tokens.accessToken, refreshToken: tokens.refreshToken })
    return true
  }

  /** Takes the tokens that another tab of the same user got since. False when there are none. */
  function takeNewerTokens(): boolean {
    const kept = readOwnSession()
    if (!kept || kept.token === token.value) return false
    session.value = kept
    return true
  }

  /** A newer record of whoever is signed in; one that comes too late for its user is dropped. */
  function setUserInfo(info: UserInfo): void {
    // Those in use here may be older than what they would be written over.
    takeNewerTokens()
    if (session.value && info.id === userInfo.value?.id) change({ ...session.value, userInfo: info })
  }

  function logout(): void {
    const isSomebodyElses = readSession() !== null && readOwnSession() === null
    session.value = null
    if (!isSomebodyElses) forgetSession()
  }

  /** A deleted account leaves no work behind, except for feedback about templates, even when its session has ended already. */
  function logoutAfterDeletion(id = userInfo.value?.id): void {
    if (id) forgetRecordsOf(id, (key) => key.startsWith(`tarvo-feedback-draft-v1:${id}:`))
    if (id === userInfo.value?.id) logout()
  }

  return {
    token,
    refreshToken,
    userInfo,
    isAdmin,
    signIn,
    renewTokens,
    takeNewerTokens,
    setUserInfo,
    logout,
    logoutAfterDeletion,
  }
})
