/*
 * Lets somebody who has forgotten a password set a new one in three calls. The first sends a code
 * by email, the second trades the code for a reset token, and the third trades the token for a new
 * password. Between the calls the state keeps the challenge and then the reset, so they only work
 * in this order.
 */
import type { Hono } from 'hono'
import { findAccount, readEmail, readNewPassword, sameText } from './accounts'
import { done, readBody, refuse, type ServiceEnv } from './answers'
import { checkCode, refuseHaste, refuseWithoutEmail, sendCode } from './challenges'
import { digest, hashPassword, newToken } from './passwords'
import { now, type World } from './world'

/**
 * In seconds, as the phone is told; the stored deadline needs milliseconds, hence 900 * 1000
 * further down.
 */
const RESET_LIFE = 900

/** Nobody learns here whether an address has an account: an unknown one gets the same answers, and no code. */
export function openRecoveryRoutes(api: Hono<ServiceEnv>): void {
  const find = (world: World, email: string) =>
    world.state.challenges.find((given) => given.purpose === 'reset' && sameText(given.email, email))

  api.get('/auth/email/status', (c) => done(c, { enabled: c.get('world').features.email }))

  api.post('/auth/password/forgot', async (c) => {
    const world = c.get('world')
    const email = readEmail(await readBody(c))
    refuseWithoutEmail(world)
    refuseHaste(world, [find(world, email)])
    // An unknown address and an account whose email is not verified both pass false here, and the
    // answer has the same shape for all.
    const { resendAfterSeconds, expiresInSeconds } = sendCode(
      world,
      { purpose: 'reset', email, form: null },
      findAccount(world, email)?.emailVerified ?? false,
    )
    return done(c, { resendAfterSeconds, expiresInSeconds })
  })

  api.post('/auth/password/verify', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    const { email } = checkCode(world, find(world, readEmail(body)), body.text('code'))
    const resetToken = newToken()
    // Only a digest of the token is stored; the token itself leaves in the answer and cannot be
    // read back from the state.
    world.state.resets.push({ token: digest(resetToken), email, until: now(world) + RESET_LIFE * 1000 })
    return done(c, { resetToken, expiresInSeconds: RESET_LIFE })
  })

  api.post('/auth/password/reset', async (c) => {
    const world = c.get('world')
    const { state } = world
    const body = await readBody(c)
    // Read before the reset is looked up, so a refused password does not use up the token.
    const password = readNewPassword(body, 'newPassword')
    const token = digest(body.text('resetToken'))
    // The token's digest is compared, and at the very moment of until it is already too late.
    const reset = state.resets.find((given) => given.token === token && now(world) < given.until)
    const account = reset && findAccount(world, reset.email)
    if (!account) return refuse(400, 'codeExpired', { reason: 'expired' })
    account.passwordHash = hashPassword(password)
    // The reset works once. After it every session of the account is gone, so each device has to
    // sign in with the new password.
    state.resets = state.resets.filter((other) => other !== reset)
    state.sessions = state.sessions.filter(({ accountId }) => accountId !== account.id)
    return done(c)
  })
}
