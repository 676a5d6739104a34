import { apiClient } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import { asNumber, isRecord } from '@/core/records'
import { readLoginResult } from '@/core/stores/user'

const silent = { silent: true }

export interface RegisterRequest {
  username: string
  password: string
  email: string
  nickname?: string
  /** The challenge given up before, when there is one. */
  previousChallengeId?: string
}

/** A code is on its way. NaN where the service sets no time. */
export interface RegisterChallenge {
  challengeId: string
  resendAfterSeconds: number
  expiresInSeconds: number
}

function readChallenge(value: unknown): RegisterChallenge | null {
  if (!isRecord(value) || typeof value.challengeId !== 'string') return null
  return {
    challengeId: value.challengeId,
    resendAfterSeconds: asNumber(value.resendAfterSeconds, NaN),
    expiresInSeconds: asNumber(value.expiresInSeconds, NaN),
  }
}

export function sendRegisterCode(form: RegisterRequest) {
  return readAnswer(apiClient.post('/auth/register/code', form, silent), readChallenge)
}

export function resendRegisterCode(challengeId: string) {
  return readAnswer(apiClient.post('/auth/register/resend', { challengeId }, silent), readChallenge)
}

export function verifyRegisterCode(challengeId: string, code: string) {
  return readAnswer(apiClient.post('/auth/register/verify', { challengeId, code }, silent), readLoginResult)
}

export function cancelRegisterChallenge(challengeId: string) {
  return apiClient.post('/auth/register/cancel', { challengeId }, silent)
}
