import { asNumber, asRecord, asText } from '@/core/records'
import { errorCode, errorReason } from '@/core/http/errors'

/** A newer revision than the one that this page knows. */
export interface ConflictNotice {
  latestRevision: number
  /** The app that saved it, where the service says so. */
  syncWriter: string
}

/** Null for any other failure. */
export function parseConversationConflict(error: unknown): ConflictNotice | null {
  if (errorCode(error) !== 409 || errorReason(error) !== 'conversation_conflict') return null
  const { data, response } = asRecord(error)
  const { revision, syncWriter } = asRecord(data ?? asRecord(asRecord(response).data).data)
  return { latestRevision: asNumber(revision), syncWriter: asText(syncWriter) }
}
