import { apiClient } from '@/core/http/client'
import { readAnswer } from '@/core/http/readAnswer'
import type { SocialCredential } from '@/core/platform/oauthConfig'
import { asNumber, asRecord, asText, isRecord } from '@/core/records'
import { readDeletionStatus } from './deletionStatus'

const silent = { silent: true }

export function getAccountDeletion(timeout?: number) {
  return readAnswer(apiClient.get('/auth/account/deletion', { ...silent, timeout }), readDeletionStatus)
}

/** Without details, a code is on its way all the same: the numbers are then NaN. */
export function sendAccountDeletionCode() {
  return readAnswer(apiClient.post('/auth/account/deletion/code', undefined, silent), (value) => {
    const { resendAfterSeconds, expiresInSeconds, maskedEmail, devCode } = asRecord(value)
    return {
      resendAfterSeconds: asNumber(resendAfterSeconds, NaN),
      expiresInSeconds: asNumber(expiresInSeconds, NaN),
      maskedEmail: asText(maskedEmail),
      /** The code itself, where no e-mail is sent. */
      devCode: asText(devCode),
    }
  })
}

/** What a proven owner may do with it: ask for the deletion, for a while. */
interface DeletionGrant {
  verificationToken: string
  expiresInSeconds: number
}

function readGrant(value: unknown): DeletionGrant | null {
  if (!isRecord(value)) return null
  const grant = {
    verificationToken: asText(value.verificationToken),
    expiresInSeconds: asNumber(value.expiresInSeconds),
  }
  return grant.verificationToken && grant.expiresInSeconds ? grant : null
}

export function verifyAccountDeletion(proof: { code: string } | { password: string } | SocialCredential) {
  return readAnswer(apiClient.post('/auth/account/deletion/verify', proof, silent), readGrant)
}

/** Each answer tells when; the empty text where it does not. */
export function requestAccountDeletion(verificationToken: string) {
  return readAnswer(apiClient.post('/auth/account/deletion', { verificationToken }, silent), (value) => ({
    scheduledAt: asText(asRecord(value).scheduledAt),
  }))
}

export function cancelAccountDeletion() {
  return readAnswer(apiClient.post('/auth/account/deletion/cancel', undefined, silent), (value) => ({
    cancelledAt: asText(asRecord(value).cancelledAt),
  }))
}
