import type { Hono } from 'hono'
import type { RegisterRequest } from '@/account/register/api'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { record } from '../core/checks'
import type { World } from '../core/world'
import { code, email, nickname, password, token, username } from './accountChecks'
import { createAccount, refuseTaken, refuseWeak } from './accounts'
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

interface Named {
  challengeId: string
}

const registration = record({ username, password, email }, { nickname, previousChallengeId: token })

/** An account is made only when the code that went to its e-mail address comes back. */
export function openRegistrationRoutes(api: Hono<ServiceEnv>): void {
  const find = (world: World, challengeId = '') =>
    world.state.challenges.find(({ id, purpose }) => purpose === 'register' && id === challengeId)
  const named = record({ challengeId: token })

  api.post('/auth/register/code', async (c) => {
    const world = c.get('world')
    const sent = (await readBody(c)).as<RegisterRequest>(registration)
    const { username, password, email, nickname = username } = sent
    refuseWeak(password)
    refuseWithoutEmail(world)
    refuseTaken(world, { username, email })

    const given = find(world, sent.previousChallengeId)
    refuseHaste(world, [given, findChallenge(world, 'register', email)])
    removeChallenge(world, given)
    const form = { username, nickname, passwordHash: hashPassword(password) }
    return done(c, sendCode(world, { purpose: 'register', email, form }))
  })

  api.post('/auth/register/resend', async (c) => {
    const world = c.get('world')
    const challenge = find(world, (await readBody(c)).as<Named>(named).challengeId)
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
    const sent = (await readBody(c)).as<Named & { code: string }>(record({ challengeId: token, code }))
    const challenge = checkCode(world, find(world, sent.challengeId), sent.code)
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
    const challenge = find(c.get('world'), (await readBody(c)).as<Named>(named).challengeId)
    if (challenge) challenge.isCancelled = true
    return done(c)
  })
}
