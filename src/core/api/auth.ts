import { sameUser } from '@/core/async/sameUser'
import { apiClient } from '@/core/http/client'
import { path } from '@/core/http/path'
import type { Platform } from '@/core/platform/platform'
import { useUserStore, type AuthTokens, type UserInfo } from '@/core/stores/user'

/** Every call that signs a user in answers with this. */
export interface LoginResult extends AuthTokens {
  user: UserInfo
}

const silent = { silent: true }

export interface RegisterRequest {
  username: string
  password: string
  email: string
  nickname?: string
  /** The challenge given up before, when there is one. */
  previousChallengeId?: string
}

export interface RegisterChallenge {
  challengeId: string
  resendAfterSeconds: number
  expiresInSeconds: number
}

export function sendRegisterCode(form: RegisterRequest) {
  return apiClient.post<RegisterChallenge>('/auth/register/code', form, silent)
}

export function resendRegisterCode(challengeId: string) {
  return apiClient.post<RegisterChallenge>('/auth/register/resend', { challengeId }, silent)
}

export function verifyRegisterCode(challengeId: string, code: string) {
  return apiClient.post<LoginResult>('/auth/register/verify', { challengeId, code }, silent)
}

export function cancelRegisterChallenge(challengeId: string) {
  return apiClient.post('/auth/register/cancel', { challengeId }, silent)
}

export function passwordLogin(username: string, password: string) {
  return apiClient.post<LoginResult>('/auth/login', { username, password })
}

export function sendLogout() {
  return apiClient.post('/auth/logout')
}

export type OAuthProvider = 'google' | 'apple' | 'facebook'

/** What a social sign-in hands over as proof. */
export interface SocialCredential {
  provider: OAuthProvider
  platform: Platform
  idToken?: string
  accessToken?: string
  authorizationCode?: string
  nonce?: string
  displayName?: string
}

export interface OAuthIdentity {
  provider: OAuthProvider
  email: string
  displayName: string
}

export interface OAuthIdentities {
  identities: OAuthIdentity[]
  hasPassword: boolean
  providers: Record<string, boolean>
}

/** The configuration is read by the social sign-in, which trusts nothing of it unseen. */
export function getOAuthConfig() {
  return apiClient.get('/auth/oauth/config', silent)
}

export function oauthLogin(credential: SocialCredential) {
  return apiClient.post<LoginResult>('/auth/oauth/login', credential)
}

export function listOAuthIdentities() {
  return apiClient.get<OAuthIdentities>('/auth/oauth/identities', silent)
}

export function bindOAuthIdentity(credential: SocialCredential) {
  return apiClient.post<OAuthIdentities>('/auth/oauth/bind', credential)
}

export function deleteOAuthIdentity(provider: OAuthProvider) {
  return apiClient.delete<OAuthIdentities>(path`/auth/oauth/identities/${provider}`)
}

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

export function requestPasswordReset(email: string) {
  return apiClient.post<{ resendAfterSeconds: number; expiresInSeconds: number }>('/auth/password/forgot', {
    email,
  })
}

export function verifyPasswordResetCode(email: string, code: string) {
  return apiClient.post<{ resetToken: string; expiresInSeconds: number }>(
    '/auth/password/verify',
    { email, code },
    silent,
  )
}

export function resetPassword(body: { resetToken: string; newPassword: string }) {
  return apiClient.post('/auth/password/reset', body)
}

export function getProfile() {
  return apiClient.get<UserInfo>('/auth/profile')
}

type ProfileChange = Partial<Pick<UserInfo, 'nickname' | 'avatarUrl' | 'email' | 'locale' | 'timezone'>> & {
  expectedProfileVersion?: number
}

export function updateProfile(fields: ProfileChange) {
  return apiClient.put<UserInfo>('/auth/profile', fields)
}

export function getEmailStatus() {
  return apiClient.get<{ enabled: boolean }>('/auth/email/status', silent)
}

export function sendEmailCode() {
  return apiClient.post('/auth/email/code')
}

export function verifyEmailCode(code: string) {
  return apiClient.post('/auth/email/verify', { code })
}

interface DeletionCode {
  resendAfterSeconds: number
  expiresInSeconds: number
  maskedEmail: string
  devCode?: string
}

export function getAccountDeletion(timeout?: number) {
  return apiClient.get('/auth/account/deletion', { ...silent, timeout })
}

export function sendAccountDeletionCode() {
  return apiClient.post<DeletionCode>('/auth/account/deletion/code', undefined, silent)
}

export function verifyAccountDeletion(proof: { code: string } | { password: string } | SocialCredential) {
  return apiClient.post<{ verificationToken: string; expiresInSeconds: number }>(
    '/auth/account/deletion/verify',
    proof,
    silent,
  )
}

export function requestAccountDeletion(verificationToken: string) {
  return apiClient.post<{ scheduledAt: string }>('/auth/account/deletion', { verificationToken }, silent)
}

export function cancelAccountDeletion() {
  return apiClient.post<{ cancelledAt: string }>('/auth/account/deletion/cancel', undefined, silent)
}
