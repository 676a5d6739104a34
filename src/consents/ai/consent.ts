import { ref, shallowRef } from 'vue'
import { getAIConsent, recordAIConsent, type AIConsentRecord } from '@/consents/api'
import { sendOrFind } from '@/core/async/applyChange'
import { AI_CONSENT_VERSION } from '@/core/http/aiConsentVersion'
import { ApiError, errorReason } from '@/core/http/errors'
import { currentLocale } from '@/core/messages/catalog'
import { isNativePlatform } from '@/core/platform/platform'
import { asText, isRecord } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import {
  readAIConsentStatus,
  type AIConsentChoice,
  type AIConsentState,
  type AIConsentStatus,
} from './status'

/** What the service said of one user. Without a status it keeps no consents. */
interface Known {
  userId: number
  status: AIConsentStatus | null
}

/** A choice that no service keeps. It lasts until the app is closed. */
interface SessionChoice {
  choice: AIConsentChoice
  at: string
}

export interface AIConsentSnapshot {
  status: AIConsentStatus | null
  /** The service keeps no consents: only `session` counts. */
  unsupported: boolean
  session: SessionChoice | null
}

export type AIConsentLookup =
  { kind: 'status'; status: AIConsentStatus } | { kind: 'unsupported' } | { kind: 'unknown' }

/** How long the service is left alone after a lookup without a usable answer. */
const UNKNOWN_STAYS = 10_000

const known = shallowRef<Known | null>(null)
const sessionChoices = ref<Record<number, SessionChoice>>({})
let unknownSince: { userId: number; at: number } | null = null
let lookupUnderWay: { userId: number; result: Promise<AIConsentLookup> } | null = null
let recordings = 0

export function signedInId(): number {
  return Number(useUserStore().userInfo?.id) || 0
}

function knownOfUser(): Known | null {
  return known.value?.userId === signedInId() ? known.value : null
}

/** An answer for somebody who has signed out meanwhile is dropped. */
function keep(userId: number, status: AIConsentStatus | null): void {
  if (userId === signedInId()) known.value = { userId, status }
}

/** What screens show; a computed value built on it follows every change. */
export function getAIConsentSnapshot(): AIConsentSnapshot {
  const ofUser = knownOfUser()
  return {
    status: ofUser?.status ?? null,
    unsupported: ofUser !== null && ofUser.status === null,
    session: sessionChoices.value[signedInId()] ?? null,
  }
}

/** True when the merchant has turned AI processing off. */
export function isAIConsentOff(): boolean {
  const { status, unsupported, session } = getAIConsentSnapshot()
  if (unsupported) return session !== null && session.choice !== 'accepted'
  if (!status) return false
  return status.state === 'declined' || status.state === 'revoked' || status.version !== AI_CONSENT_VERSION
}

export async function loadAIConsentStatus(force = false): Promise<AIConsentLookup> {
  const userId = signedInId()
  if (!force) {
    const ofUser = knownOfUser()
    if (ofUser) return asLookup(ofUser)
    if (unknownSince?.userId === userId && Date.now() - unknownSince.at < UNKNOWN_STAYS) {
      return { kind: 'unknown' }
    }
  }
  if (lookupUnderWay?.userId !== userId) {
    const lookup = { userId, result: lookUp(userId) }
    lookupUnderWay = lookup
    void lookup.result.finally(() => {
      if (lookupUnderWay === lookup) lookupUnderWay = null
    })
  }
  return lookupUnderWay.result
}

export async function fetchAIConsentStatus(force = false): Promise<AIConsentStatus | null> {
  const lookup = await loadAIConsentStatus(force)
  return lookup.kind === 'status' ? lookup.status : null
}

async function lookUp(userId: number): Promise<AIConsentLookup> {
  const before = known.value
  const status = await askService()
  if (status === undefined) {
    unknownSince = { userId, at: Date.now() }
    return { kind: 'unknown' }
  }
  unknownSince = null
  // The merchant may have chosen meanwhile, and this answer may be older than the choice.
  const newer = known.value === before ? null : knownOfUser()
  if (newer) return asLookup(newer)
  keep(userId, status)
  return asLookup({ userId, status })
}

/** Null when the service keeps no consents, undefined when it gave no usable answer. */
async function askService(): Promise<AIConsentStatus | null | undefined> {
  try {
    return readAIConsentStatus((await getAIConsent()).data) ?? undefined
  } catch (error) {
    return keepsNoConsents(error) ? null : undefined
  }
}

function asLookup({ status }: Known): AIConsentLookup {
  return status ? { kind: 'status', status } : { kind: 'unsupported' }
}

function keepsNoConsents(error: unknown): boolean {
  return error instanceof ApiError && error.response?.status === 404
}

export function keepSessionChoice(userId: number, choice: AIConsentChoice): void {
  sessionChoices.value[userId] = { choice, at: new Date().toISOString() }
}

/** Takes over what the service said when it refused a request. */
export function keepRefusal(state: AIConsentState, version: string): void {
  const { status } = getAIConsentSnapshot()
  keep(signedInId(), { version, state, decision: status?.state === state ? status.decision : null })
}

/** Counts from the moment of the tap, whether the service hears of it or not. */
export function declineAIConsent(): void {
  keep(signedInId(), statusAfter('declined'))
  void recordAIConsentChoice('declined')
}

function statusAfter(choice: AIConsentChoice): AIConsentStatus {
  const now = new Date().toISOString()
  return {
    version: getAIConsentSnapshot().status?.version ?? AI_CONSENT_VERSION,
    state: choice,
    decision: { version: AI_CONSENT_VERSION, choice, decidedAt: now, recordedAt: now },
  }
}

/** "outdated" when the service requires a newer notice than this app knows. */
export async function recordAIConsentChoice(
  choice: AIConsentChoice,
): Promise<'ok' | 'unsupported' | 'outdated' | 'failed'> {
  const userId = signedInId()
  const turn = ++recordings
  const isNewest = () => turn === recordings
  if (getAIConsentSnapshot().unsupported) {
    keepSessionChoice(userId, choice)
    return 'unsupported'
  }
  try {
    const record: AIConsentRecord = {
      version: AI_CONSENT_VERSION,
      choice,
      decidedAt: new Date().toISOString(),
      locale: currentLocale(),
      platform: isNativePlatform() ? 'app' : 'web',
    }
    const { data } = await sendOrFind(
      () => recordAIConsent(record),
      async () => {
        const answer = await getAIConsent()
        return readAIConsentStatus(answer.data)?.state === choice ? answer : null
      },
    )
    if (isNewest()) keep(userId, readAIConsentStatus(data) ?? statusAfter(choice))
    return 'ok'
  } catch (error) {
    if (errorReason(error) === 'ai_consent_outdated') {
      const version = requiredVersion(error)
      const { status } = getAIConsentSnapshot()
      if (version && isNewest()) {
        keep(userId, { version, state: status?.state ?? 'none', decision: status?.decision ?? null })
      }
      return 'outdated'
    }
    if (!keepsNoConsents(error)) return 'failed'
    keep(userId, null)
    keepSessionChoice(userId, choice)
    return 'unsupported'
  }
}

function requiredVersion(error: unknown): string {
  const details = error instanceof ApiError && isRecord(error.data) ? error.data : {}
  return asText(details.version)
}
