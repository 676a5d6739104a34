/*
 * Registers the routes by which an account changes its password, proves its e-mail address and
 * links or unlinks social identities. The handlers take the session and account from the context,
 * where the signedIn middleware puts them, so that middleware has to run first. They change the
 * account object in place, and only after all refusals: refuse is mostly called without a return,
 * so the steps after it rely on it to throw. Both password routes end in changePassword, which
 * swaps the tokens as well.
 */
import type { Hono } from 'hono'
import type { SocialCredential } from '@/core/platform/oauthConfig'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { record } from '../core/checks'
import { code, credential, password } from './accountChecks'
import { refuseWeak } from './accounts'
import { checkCode, findChallenge, refuseHaste, refuseWithoutEmail, sendCode } from './challenges'
import { hashPassword, isPassword } from './passwords'
import { endOtherSessions, issueTokens } from './sessions'
import { findIdentityHolder, identitiesOf, readIdentity } from './social'

interface NewPassword {
  newPassword: string
}

/**
 * Shared by setting and changing a password. Other sessions of the account are removed, while the
 * calling one stays and gets new tokens, so the app must store the tokens from this answer. Its
 * old access token fails at once, and its old refresh token is still taken for one minute.
 */
function changePassword(c: Call, password: string) {
  const world = c.get('world')
  c.get('account').passwordHash = hashPassword(password)
  endOtherSessions(world, c.get('session'))
  return done(c, issueTokens(world, c.get('session')))
}

/** What a signed-in merchant does about the ways into the account. */
export function securityRoutes(api: Hono<ServiceEnv>): void {
  api.post('/auth/password/set', async (c) => {
    const { newPassword } = (await readBody(c)).as<NewPassword>(record({ newPassword: password }))
    refuseWeak(newPassword)
    // An account that has a password must go through the PUT route, which asks for the old one;
    // without this line a session alone would be enough to replace it.
    if (c.get('account').passwordHash !== null) refuse(409, 'hasPassword', { reason: 'has_password' })
    return changePassword(c, newPassword)
  })

  api.put('/auth/password', async (c) => {
    const { oldPassword, newPassword } = (await readBody(c)).as<NewPassword & { oldPassword: string }>(
      record({ oldPassword: password, newPassword: password }),
    )
    refuseWeak(newPassword)
    const isRight = await isPassword(oldPassword, c.get('account').passwordHash)
    if (!isRight) refuse(400, 'wrongOldPassword', { reason: 'wrong_password' })
    return changePassword(c, newPassword)
  })

  api.post('/auth/email/code', (c) => {
    const world = c.get('world')
    const { email } = c.get('account')
    refuseWithoutEmail(world)
    if (!email) refuse(400, 'invalidRequest', { field: 'email' })
    // The challenge is looked up by purpose and address, the same pair that the verify route uses,
    // so a code sent for another purpose is not found here.
    refuseHaste(world, [findChallenge(world, 'email', email)])
    const { resendAfterSeconds, expiresInSeconds } = sendCode(world, { purpose: 'email', email, form: null })
    // Just the two times are passed on; anything else that sendCode returns stays out of the
    // answer.
    return done(c, { resendAfterSeconds, expiresInSeconds })
  })

  api.post('/auth/email/verify', async (c) => {
    const world = c.get('world')
    const account = c.get('account')
    const sent = (await readBody(c)).as<{ code: string }>(record({ code }))
    // The result is not looked at, so a wrong or missing code has to be refused by a throw before
    // the address is marked as verified.
    checkCode(world, findChallenge(world, 'email', account.email), sent.code)
    account.emailVerified = true
    return done(c)
  })

  api.get('/auth/oauth/identities', (c) => done(c, identitiesOf(c.get('world'), c.get('account'))))

  api.post('/auth/oauth/bind', async (c) => {
    const world = c.get('world')
    const account = c.get('account')
    const identity = readIdentity(world, (await readBody(c)).as<SocialCredential>(credential))
    const holder = findIdentityHolder(world, identity)
    // Linking an identity that this account already holds is allowed and simply stores it again
    // with its current e-mail and name.
    if (holder && holder !== account) refuse(409, 'identityTaken', { reason: 'identity_taken' })
    // An account keeps one identity for each provider: whoever has the Google subject g1 and links
    // g2 ends up with g2 alone.
    const others = account.identities.filter(({ provider }) => provider !== identity.provider)
    account.identities = [...others, identity]
    return done(c, identitiesOf(world, account))
  })

  api.delete('/auth/oauth/identities/:provider', (c) => {
    const account = c.get('account')
    const rest = account.identities.filter(({ provider }) => provider !== c.req.param('provider'))
    // With only Apple linked and no password, rest is empty and the call is refused. With Apple
    // and Google linked, Google remains and it passes. A provider that was not linked changes
    // nothing.
    if (rest.length === 0 && account.passwordHash === null)
      refuse(409, 'lastWayIn', { reason: 'last_method' })
    account.identities = rest
    return done(c, identitiesOf(c.get('world'), account))
  })
}
