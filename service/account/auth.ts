import type { Hono } from 'hono'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { readBody, type Fields } from '../core/body'
import { LOCALES } from '../core/headers'
import { isTimeZone } from '../core/time'
import { findAccount, readEmail, readNickname, refuseTaken, sameText } from './accounts'
import { isPassword } from './passwords'
import type { Account } from './records'
import { renewSession, signIn, signOut, userInfoOf } from './sessions'

function readTimeZone(body: Fields): string {
  const zone = body.text('timezone')
  return isTimeZone(zone) ? zone : refuse(400, 'invalidRequest', { field: 'timezone' })
}

export function openAuthRoutes(api: Hono<ServiceEnv>): void {
  api.post('/auth/login', async (c) => {
    const body = await readBody(c)
    const account = findAccount(c.get('world'), body.text('username', { max: 254 }).trim())
    const isRight = await isPassword(body.text('password'), account?.passwordHash ?? null)
    if (!account || !isRight) return refuse(400, 'wrongPassword', { reason: 'wrong_password' })
    return done(c, signIn(c.get('world'), account))
  })

  api.post('/auth/refresh', async (c) => {
    const body = await readBody(c)
    return done(c, renewSession(c.get('world'), body.text('refreshToken')))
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
    const body = await readBody(c)
    const changes: Partial<Account> = {}
    if (body.has('nickname')) changes.nickname = readNickname(body)
    if (body.has('avatarUrl')) changes.avatarUrl = body.text('avatarUrl', { max: 2000 })
    if (body.has('locale')) changes.locale = body.choice('locale', LOCALES)
    if (body.has('timezone')) changes.timezone = readTimeZone(body)
    if (body.has('email')) {
      const email = readEmail(body)
      refuseTaken(c.get('world'), { email }, account)
      if (!sameText(email, account.email)) Object.assign(changes, { email, emailVerified: false })
    }
    const expected = body.has('expectedProfileVersion') ? body.integer('expectedProfileVersion') : null
    if (expected !== null && expected !== account.profileVersion) {
      refuse(409, 'profileConflict', { reason: 'profile_conflict' })
    }
    Object.assign(account, changes, { profileVersion: account.profileVersion + 1 })
    return done(c, userInfoOf(account))
  })
}
