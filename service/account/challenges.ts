import type { RegisterChallenge } from '@/account/register/api'
import { refuse } from '../core/answers'
import { DAY, MINUTE, SECOND } from '../core/time'
import { now, type World } from '../core/world'
import { sameText } from './accounts'
import { digest, newCode } from './passwords'
import type { Challenge } from './records'

const RESEND_AFTER = 60
const CODE_LIFE = 900
const ATTEMPTS = 5
const KEPT = DAY
/** The answer to a right code may be lost on its way: the same code is taken for this much longer. */
const REPEAT_GRACE = MINUTE

const secondsUntil = (world: World, time: number) => Math.max(0, Math.ceil((time - now(world)) / 1000))

export function findChallenge(
  world: World,
  purpose: Challenge['purpose'],
  email: string,
): Challenge | undefined {
  return world.state.challenges.find((given) => given.purpose === purpose && sameText(given.email, email))
}

/** Refuses a code that is asked for too soon after the last one. */
export function refuseHaste(world: World, previous: (Challenge | undefined)[]): void {
  const waits = previous.map((challenge) =>
    challenge && !challenge.usedAt ? secondsUntil(world, challenge.resendAt) : 0,
  )
  const retryAfterSeconds = Math.max(0, ...waits)
  if (retryAfterSeconds > 0) refuse(429, 'tooFrequent', { reason: 'too_frequent', retryAfterSeconds })
}

export function refuseWithoutEmail(world: World): void {
  if (!world.features.email) refuse(400, 'emailDisabled', { reason: 'email_disabled' })
}

/** Makes a code and "sends" it: people read it on the console, tests at /service/codes. */
export function sendCode(
  world: World,
  challenge: Pick<Challenge, 'purpose' | 'email' | 'form'>,
  isSent = true,
): RegisterChallenge {
  const code = newCode()
  const time = now(world)
  const sent: Challenge = {
    ...challenge,
    id: crypto.randomUUID(),
    code: digest(code),
    attempts: 0,
    resendAt: time + RESEND_AFTER * SECOND,
    expiresAt: time + CODE_LIFE * SECOND,
    isCancelled: false,
  }
  world.state.challenges = [
    sent,
    ...world.state.challenges.filter(({ expiresAt }) => expiresAt > time - KEPT),
  ]
  if (isSent) {
    world.codes.unshift({ email: sent.email, code, purpose: sent.purpose })
    world.log(`Code for ${sent.email} (${sent.purpose}): ${code}`)
  }
  return { challengeId: sent.id, resendAfterSeconds: RESEND_AFTER, expiresInSeconds: CODE_LIFE }
}

/** Whether a right code has done its work, and its answer has surely arrived. */
export function isSpent(world: World, challenge: Challenge | undefined): boolean {
  return challenge?.usedAt !== undefined && now(world) >= challenge.usedAt + REPEAT_GRACE
}

/** Refuses a wrong or late code, and soon also a right one that has done its work. */
export function checkCode(world: World, challenge: Challenge | undefined, code: string): Challenge {
  if (!challenge || challenge.isCancelled) return refuse(400, 'codeGone', { reason: 'gone' })
  if (challenge.usedAt) {
    const isRepeat = !isSpent(world, challenge) && digest(code) === challenge.code
    return isRepeat ? challenge : refuse(400, 'codeGone', { reason: 'gone' })
  }
  if (now(world) >= challenge.expiresAt) return refuse(400, 'codeExpired', { reason: 'expired' })
  if (challenge.attempts < ATTEMPTS && digest(code) === challenge.code) {
    challenge.usedAt = now(world)
    return challenge
  }
  challenge.attempts = Math.min(ATTEMPTS, challenge.attempts + 1)
  const attemptsRemaining = ATTEMPTS - challenge.attempts
  if (attemptsRemaining === 0) return refuse(400, 'codeLocked', { reason: 'locked' })
  return refuse(400, 'codeWrong', { reason: 'invalid', attemptsRemaining })
}

export function removeChallenge(world: World, challenge: Challenge | undefined): void {
  world.state.challenges = world.state.challenges.filter((other) => other !== challenge)
}
