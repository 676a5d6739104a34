/*
 * Signs users in with Google, Apple or Facebook identities and describes the identities of an
 * account. A credential goes through readIdentity, which checks it and splits it up, and then
 * through findIdentityHolder, which looks for the account it belongs to. Login signs that account
 * in or creates one; the bind route for signed-in users shares both helpers. One feature switch
 * governs all providers together.
 */
import type { Hono } from 'hono'
import type { OAuthIdentities } from '@/account/linked/api'
import type { OAuthConfig, SocialCredential } from '@/core/platform/oauthConfig'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { nextId, type World } from '../core/world'
import { credential } from './accountChecks'
import { createAccount, findAccount } from './accounts'
import type { Account, Identity } from './records'
import { signIn } from './sessions'

const PROVIDERS = ['google', 'apple', 'facebook'] as const

/** "me@shop.hk" as "m***@shop.hk". */
export const maskEmail = (email: string): string => email.replace(/^(.)[^@]*/, '$1***')

/** No provider can be asked here, so only the credentials that the app makes up for a trial are taken. */
export function readIdentity(world: World, { provider, idToken = '' }: SocialCredential): Identity {
  if (!world.features.social) refuse(400, 'socialRefused', { reason: 'oauth_disabled' })
  // The provider is part of the prefix, so a token made for Google is refused when it is sent as
  // Apple.
  const prefix = `devmock:${provider}:`
  // What follows the prefix is subject, e-mail and name with bars between them:
  // "devmock:apple:a1||Tea" gives a1, no e-mail and Tea. Only the subject is required, and a
  // missing idToken fails the check below.
  const [subject = '', email = '', displayName = ''] = idToken.slice(prefix.length).split('|')
  if (!idToken.startsWith(prefix) || !subject)
    return refuse(400, 'socialRefused', { reason: 'oauth_token_invalid' })
  return { provider, subject, email, displayName }
}

/**
 * Compares provider and subject together and never the e-mail, since two providers may use the
 * same subject for different people.
 */
export function findIdentityHolder(world: World, { provider, subject }: Identity): Account | undefined {
  return world.state.accounts.find(({ identities }) =>
    identities.some((known) => known.provider === provider && known.subject === subject),
  )
}

export function openSocialRoutes(api: Hono<ServiceEnv>): void {
  api.get('/auth/oauth/config', (c) => {
    const enabled = c.get('world').features.social
    const config: OAuthConfig = {
      enabled,
      devMock: enabled,
      providers: {
        google: { enabled, webClientId: '', iosClientId: '' },
        apple: { enabled, serviceId: '', redirectUrl: '', iosBundleId: '' },
        facebook: { enabled, appId: '', clientToken: '' },
      },
    }
    return done(c, config)
  })

  api.post('/auth/oauth/login', async (c) => {
    const world = c.get('world')
    const identity = readIdentity(world, (await readBody(c)).as<SocialCredential>(credential))
    const { provider, email, displayName } = identity
    const known = findIdentityHolder(world, identity)
    // A known identity is signed in before its e-mail is looked at, so the clash below concerns
    // new identities only.
    if (known) return done(c, signIn(world, known))
    // Having the same address is not enough to enter an existing account. The app is told the
    // masked address and has to sign in there another way.
    if (email && findAccount(world, email)) {
      refuse(409, 'emailTaken', { reason: 'email_exists', provider, maskedEmail: maskEmail(email) })
    }
    // The identity is stored with the account, so the next login with it finds this account.
    // Without a name the provider serves as nickname, and an address that comes with the
    // credential counts as verified.
    const account = createAccount(world, {
      username: `${provider}_${nextId(world)}`,
      nickname: displayName || provider,
      email,
      emailVerified: email !== '',
      identities: [identity],
    })
    return done(c, signIn(world, account))
  })
}

/**
 * The subject is left out of the answer. Every provider is listed with the same value, whether or
 * not the account has linked it.
 */
export function identitiesOf(world: World, { identities, passwordHash }: Account): OAuthIdentities {
  return {
    identities: identities.map(({ provider, email, displayName }) => ({ provider, email, displayName })),
    hasPassword: passwordHash !== null,
    providers: Object.fromEntries(PROVIDERS.map((provider) => [provider, world.features.social])),
  }
}
