import { apiClient } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import { asNumber, asRecord, isRecord } from '@/core/records'

const RESEND_WAIT = 60
const CODE_LIFE = 900

export function requestPasswordReset(email: string) {
  return readAnswer(apiClient.post('/auth/password/forgot', { email }), (value) => ({
    resendAfterSeconds: asNumber(asRecord(value).resendAfterSeconds, RESEND_WAIT),
    expiresInSeconds: asNumber(asRecord(value).expiresInSeconds, CODE_LIFE),
  }))
}

/** What a right code allows: one new password, for a while. */
interface ResetGrant {
  resetToken: string
  /** NaN where the service sets no time. */
  expiresInSeconds: number
}

function readGrant(value: unknown): ResetGrant | null {
  if (!isRecord(value) || typeof value.resetToken !== 'string') return null
  return { resetToken: value.resetToken, expiresInSeconds: asNumber(value.expiresInSeconds, NaN) }
}

export function verifyPasswordResetCode(email: string, code: string) {
  return readAnswer(apiClient.post('/auth/password/verify', { email, code }, { silent: true }), readGrant)
}

export function resetPassword(body: { resetToken: string; newPassword: string }) {
  return apiClient.post('/auth/password/reset', body)
}
