import type { Hono } from 'hono'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { record } from '../core/checks'
import { code, email as address, password, token } from './accountChecks'
import { findAccount, refuseWeak } from './accounts'
import { checkCode, findChallenge, refuseHaste, refuseWithoutEmail, sendCode } from './challenges'
import { GRANT_LIFE, giveGrant, takeGrant } from './grants'
import { hashPassword } from './passwords'

/** Nobody learns here whether an address has an account: an unknown one gets the same answers, and no code. */
export function openRecoveryRoutes(api: Hono<ServiceEnv>): void {
  api.get('/auth/email/status', (c) => done(c, { enabled: c.get('world').features.email }))

  api.post('/auth/password/forgot', async (c) => {
    const world = c.get('world')
    const { email } = (await readBody(c)).as<{ email: string }>(record({ email: address }))
    refuseWithoutEmail(world)
    refuseHaste(world, [findChallenge(world, 'reset', email)])
    const { resendAfterSeconds, expiresInSeconds } = sendCode(
      world,
      { purpose: 'reset', email, form: null },
      findAccount(world, email)?.emailVerified ?? false,
    )
    return done(c, { resendAfterSeconds, expiresInSeconds })
  })

  api.post('/auth/password/verify', async (c) => {
    const world = c.get('world')
    const sent = (await readBody(c)).as<{ email: string; code: string }>(record({ email: address, code }))
    checkCode(world, findChallenge(world, 'reset', sent.email), sent.code)
    const account = findAccount(world, sent.email)
    if (!account) return refuse(400, 'codeGone', { reason: 'expired' })
    const resetToken = giveGrant(world, 'reset', account.id)
    return done(c, { resetToken, expiresInSeconds: GRANT_LIFE })
  })

  api.post('/auth/password/reset', async (c) => {
    const world = c.get('world')
    const { state } = world
    const { resetToken, newPassword } = (await readBody(c)).as<{ resetToken: string; newPassword: string }>(
      record({ resetToken: token, newPassword: password }),
    )
    refuseWeak(newPassword)
    const grant = takeGrant(world, 'reset', resetToken)
    const account = state.accounts.find(({ id }) => id === grant?.accountId)
    if (!account) return refuse(400, 'codeExpired', { reason: 'expired' })
    account.passwordHash = hashPassword(newPassword)
    state.sessions = state.sessions.filter(({ accountId }) => accountId !== account.id)
    return done(c)
  })
}
