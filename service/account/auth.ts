import type { Hono } from 'hono'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { address, anyOf, language, oneOf, record, timeZone, trimmed, whole } from '../core/checks'
import { email, nickname, password, token } from './accountChecks'
import { findAccount, refuseTaken, sameText } from './accounts'
import { isPassword } from './passwords'
import type { Account } from './records'
import { renewSession, signIn, signOut, userInfoOf } from './sessions'

interface Login {
  username: string
  password: string
}
const login = record({ username: trimmed(254), password })

type ProfileChange = Partial<Pick<Account, 'nickname' | 'avatarUrl' | 'email' | 'locale' | 'timezone'>> & {
  expectedProfileVersion?: number
}
/** One thing at a time; only the name and the picture are saved together. */
const profileChange = anyOf(
  record({ nickname }, { avatarUrl: anyOf(oneOf(''), address), expectedProfileVersion: whole() }),
  record({ email }),
  record({ locale: language }),
  record({ timezone: timeZone }),
)

export function openAuthRoutes(api: Hono<ServiceEnv>): void {
  api.post('/auth/login', async (c) => {
    const body = (await readBody(c)).as<Login>(login)
    const account = findAccount(c.get('world'), body.username)
    const isRight = await isPassword(body.password, account?.passwordHash ?? null)
    if (!account || !isRight) return refuse(400, 'wrongPassword', { reason: 'wrong_password' })
    return done(c, signIn(c.get('world'), account))
  })

  api.post('/auth/refresh', async (c) => {
    const { refreshToken } = (await readBody(c)).as<{ refreshToken: string }>(record({ refreshToken: token }))
    return done(c, renewSession(c.get('world'), refreshToken))
  })
}

export function authRoutes(api: Hono<ServiceEnv>): void {
  api.post('/auth/logout', (c) => {
    signOut(c.get('world'), c.get('session'))
    return done(c)
  })

  api.get('/auth/profile', (c) => done(c, userInfoOf(c.get('account'))))

  api.put('/auth/profile', async (c) => {
    const account = c.get('account')
    const sent = (await readBody(c)).as<ProfileChange>(profileChange)
    const { expectedProfileVersion = account.profileVersion, ...changes } = sent
    refuseTaken(c.get('world'), { email: changes.email }, account)
    if (expectedProfileVersion !== account.profileVersion) {
      refuse(409, 'profileConflict', { reason: 'profile_conflict' })
    }
    const isOtherAddress = changes.email !== undefined && !sameText(changes.email, account.email)
    if (isOtherAddress) account.emailVerified = false
    Object.assign(account, changes, { profileVersion: account.profileVersion + 1 })
    return done(c, userInfoOf(account))
  })
}
