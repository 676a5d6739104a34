import type { OAuthProvider } from '@/core/platform/oauthConfig'
import { asNumber, asText, isRecord } from '@/core/records'

export const DELETION_STEPS = [
  'deletion',
  'deletion-verify',
  'deletion-confirm',
  'deletion-pending',
  'deletion-result',
] as const
export type DeletionStep = (typeof DELETION_STEPS)[number]

const METHODS = ['email', 'password', 'oauth'] as const
/** How the owner of an account proves to be one. */
export type DeletionMethod = (typeof METHODS)[number]

/** What the service says about deleting the account of whoever asks. */
export interface DeletionStatus {
  isPending: boolean
  method: DeletionMethod
  oauthProviders: OAuthProvider[]
  maskedEmail: string
  coolingOffDays: number
  scheduledAt: string
  requestedAt: string
  /** "due" once the deadline has passed. */
  phase: string
  /** Nobody else looks after the merchant's shop. */
  lastUser: boolean
  openTasks: number
  devices: number
  otherUsers: number
}

const PROVIDERS: readonly OAuthProvider[] = ['google', 'apple', 'facebook']
const DEFAULT_DAYS = 7

export function readMethod(value: unknown): DeletionMethod | undefined {
  return METHODS.find((method) => method === value)
}

export function readDeletionStatus(value: unknown): DeletionStatus | null {
  if (!isRecord(value)) return null
  const isPending = value.status === 'pending'
  // To cancel needs no proof of who asks.
  const method = readMethod(value.method) ?? (isPending ? 'password' : undefined)
  if (!method) return null
  const linked: unknown[] = Array.isArray(value.oauthProviders) ? value.oauthProviders : []
  return {
    isPending,
    method,
    oauthProviders: PROVIDERS.filter((provider) => linked.includes(provider)),
    maskedEmail: asText(value.maskedEmail),
    coolingOffDays: asNumber(value.coolingOffDays, DEFAULT_DAYS),
    scheduledAt: asText(value.scheduledAt),
    requestedAt: asText(value.requestedAt),
    phase: asText(value.phase),
    lastUser: value.lastUser === true,
    openTasks: asNumber(value.openTasks),
    devices: asNumber(value.devices),
    otherUsers: asNumber(value.otherUsers),
  }
}

/** Too late to cancel. The service's own word counts before the phone's clock. */
export function isDue({ isPending, phase, scheduledAt }: DeletionStatus, now: number): boolean {
  return isPending && (phase ? phase === 'due' : now >= Date.parse(scheduledAt))
}

/** The step to open in place of one that has no business now, or null. */
export function stepInstead(
  step: DeletionStep,
  { isPending }: DeletionStatus,
  { hasBegun, isProven }: { hasBegun: boolean; isProven: boolean },
): DeletionStep | null {
  if (isPending) return step === 'deletion-pending' ? null : 'deletion-pending'
  switch (step) {
    case 'deletion-pending':
      return 'deletion'
    case 'deletion-verify':
      return hasBegun ? null : 'deletion'
    case 'deletion-confirm':
      if (isProven) return null
      return hasBegun ? 'deletion-verify' : 'deletion'
    default:
      return null
  }
}
