import type { Hono } from 'hono'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { type Fields, readBody } from '../core/body'
import type { World } from '../core/world'
import { createAccount, readEmail, readNewPassword, readNickname, refuseTaken } from './accounts'
import {
  checkCode,
  findChallenge,
  refuseHaste,
  refuseWithoutEmail,
  removeChallenge,
  sendCode,
} from './challenges'
import { hashPassword } from './passwords'
import { signIn } from './sessions'

/** An account is made only when the code that went to its e-mail address comes back. */
export function openRegistrationRoutes(api: Hono<ServiceEnv>): void {
  const find = (world: World, body: Fields, field = 'challengeId') =>
    world.state.challenges.find(({ id, purpose }) => purpose === 'register' && id === body.text(field))

  api.post('/auth/register/code', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    const username = body.text('username').trim()
    // A name with "@" would be taken for an e-mail address at sign-in.
    if (username.length < 3 || username.length > 50 || username.includes('@'))
      refuse(400, 'invalidRequest', { field: 'username' })
    const password = readNewPassword(body, 'password')
    const email = readEmail(body)
    const nickname = body.has('nickname') ? readNickname(body) : username
    refuseWithoutEmail(world)
    refuseTaken(world, { username, email })

    const given = body.has('previousChallengeId') ? find(world, body, 'previousChallengeId') : undefined
    refuseHaste(world, [given, findChallenge(world, 'register', email)])
    removeChallenge(world, given)
    const form = { username, nickname, passwordHash: hashPassword(password) }
    return done(c, sendCode(world, { purpose: 'register', email, form }))
  })

  api.post('/auth/register/resend', async (c) => {
    const world = c.get('world')
    const challenge = find(world, await readBody(c))
    if (!challenge || challenge.isCancelled || challenge.usedAt) {
      return refuse(400, 'codeGone', { reason: 'gone' })
    }
    refuseWithoutEmail(world)
    refuseHaste(world, [challenge])
    removeChallenge(world, challenge)
    return done(c, sendCode(world, challenge))
  })

  api.post('/auth/register/verify', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    const challenge = checkCode(world, find(world, body), body.text('code'))
    const made = world.state.accounts.find(({ id }) => id === challenge.accountId)
    if (made) return done(c, signIn(world, made))
    const { email, form } = challenge
    if (!form) return refuse(400, 'codeGone', { reason: 'gone' })
    refuseTaken(world, { username: form.username, email })
    const account = createAccount(world, { ...form, email, emailVerified: true })
    challenge.accountId = account.id
    return done(c, signIn(world, account))
  })

  api.post('/auth/register/cancel', async (c) => {
    const challenge = find(c.get('world'), await readBody(c))
    if (challenge) challenge.isCancelled = true
    return done(c)
  })
}
