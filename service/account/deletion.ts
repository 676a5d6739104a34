import type { Hono } from 'hono'
import type { SocialCredential } from '@/core/platform/oauthConfig'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { type Fields, readBody } from '../core/body'
import { record, text } from '../core/checks'
import { mine } from '../core/owner'
import { DAY, isoTime } from '../core/time'
import { now } from '../core/world'
import { endOf } from '../displays/playback'
import { credential, token } from './accountChecks'
import { checkCode, findChallenge, isSpent, refuseHaste, sendCode } from './challenges'
import { GRANT_LIFE, giveGrant, takeGrant } from './grants'
import { isPassword } from './passwords'
import type { Account } from './records'
import { maskEmail, readIdentity } from './social'

const COOLING_OFF_DAYS = 7

function methodOf({ emailVerified, passwordHash }: Account): 'email' | 'password' | 'oauth' {
  if (emailVerified) return 'email'
  return passwordHash === null ? 'oauth' : 'password'
}

/** Only the seed names a merchant, so accounts that share its name share the shop. */
function countColleagues({ id, merchantName }: Account, accounts: readonly Account[]): number {
  return accounts.filter((other) => merchantName && other.merchantName === merchantName && other.id !== id)
    .length
}

function statusOf(c: Call) {
  const world = c.get('world')
  const { state } = world
  const account = c.get('account')
  const otherUsers = countColleagues(account, state.accounts)
  const scheduledAt = account.deletionScheduledAt
  return {
    status: scheduledAt === null ? 'none' : 'pending',
    method: methodOf(account),
    oauthProviders: account.identities.map(({ provider }) => provider),
    maskedEmail: maskEmail(account.email),
    coolingOffDays: COOLING_OFF_DAYS,
    ...(scheduledAt !== null && {
      scheduledAt: isoTime(scheduledAt),
      requestedAt: isoTime(scheduledAt - COOLING_OFF_DAYS * DAY),
      phase: now(world) >= scheduledAt ? 'due' : 'waiting',
    }),
    lastUser: otherUsers === 0,
    openTasks: mine(c, state.playbackTasks).filter((task) => endOf(world, task) === null).length,
    devices: mine(c, state.displays).length,
    otherUsers,
  }
}

/** The owner shows what the account has for that: a code, a password or a social account. */
async function proveOwner(c: Call, sent: Fields): Promise<void> {
  const world = c.get('world')
  const account = c.get('account')
  const method = methodOf(account)
  if (method === 'oauth') {
    const { provider, subject } = readIdentity(world, sent.as<SocialCredential>(credential))
    const isLinked = account.identities.some((own) => own.provider === provider && own.subject === subject)
    if (!isLinked) refuse(400, 'socialRefused', { reason: 'oauth_account_mismatch' })
    return
  }
  const field = method === 'email' ? 'code' : 'password'
  const proof = sent.as<Record<string, string>>(record({ [field]: text() }))[field] ?? ''
  if (!proof.trim()) refuse(400, 'invalidRequest', { reason: 'input_required', field })
  if (method === 'email') {
    const challenge = findChallenge(world, 'deletion', account.email)
    if (isSpent(world, challenge)) refuse(400, 'codeExpired', { reason: 'expired' })
    checkCode(world, challenge, proof)
  } else if (!(await isPassword(proof, account.passwordHash))) {
    refuse(400, 'wrongOldPassword', { reason: 'password_incorrect' })
  }
}

/** An account goes after a week in which its owner can still take that back. */
export function deletionRoutes(api: Hono<ServiceEnv>): void {
  const refusePending = (c: Call) => {
    if (c.get('account').deletionScheduledAt !== null)
      refuse(409, 'deletionPending', { reason: 'deletion_pending' })
  }

  api.get('/auth/account/deletion', (c) => done(c, statusOf(c)))

  api.post('/auth/account/deletion/code', (c) => {
    const world = c.get('world')
    const { email } = c.get('account')
    refusePending(c)
    if (methodOf(c.get('account')) !== 'email') refuse(400, 'invalidRequest', { reason: 'method_password' })
    refuseHaste(world, [findChallenge(world, 'deletion', email)])
    const { resendAfterSeconds, expiresInSeconds } = sendCode(world, {
      purpose: 'deletion',
      email,
      form: null,
    })
    const devCode = world.codes[0]?.code
    return done(c, { resendAfterSeconds, expiresInSeconds, maskedEmail: maskEmail(email), devCode })
  })

  api.post('/auth/account/deletion/verify', async (c) => {
    refusePending(c)
    await proveOwner(c, await readBody(c))
    const verificationToken = giveGrant(c.get('world'), 'deletion', c.get('account').id)
    return done(c, { verificationToken, expiresInSeconds: GRANT_LIFE })
  })

  api.post('/auth/account/deletion', async (c) => {
    const world = c.get('world')
    const account = c.get('account')
    const { verificationToken } = (await readBody(c)).as<{ verificationToken: string }>(
      record({ verificationToken: token }),
    )
    const grant = takeGrant(world, 'deletion', verificationToken)
    if (grant?.accountId !== account.id) refuse(400, 'codeExpired', { reason: 'verification_expired' })
    account.deletionScheduledAt = now(world) + COOLING_OFF_DAYS * DAY
    world.state.sessions = world.state.sessions.filter(({ accountId }) => accountId !== account.id)
    return done(c, { scheduledAt: isoTime(account.deletionScheduledAt) })
  })

  api.post('/auth/account/deletion/cancel', (c) => {
    const account = c.get('account')
    const time = now(c.get('world'))
    if (account.deletionScheduledAt === null) return refuse(409, 'notFound', { reason: 'not_pending' })
    if (time >= account.deletionScheduledAt) return refuse(409, 'deletionPending', { reason: 'deletion_due' })
    account.deletionScheduledAt = null
    return done(c, { cancelledAt: isoTime(time) })
  })
}
