/*
 * Keeps the sessions of the service: signIn adds one, issueTokens gives it a token pair,
 * renewSession swaps that pair, and the signedIn middleware finds the session of a request. They
 * all work on world.state.sessions, newest first, and store digests, so the tokens themselves
 * exist only in the answer. A session ends either by removal, which looks like an expiry, or by
 * the endedElsewhere mark, which gives the HTTP 401 that signs the app out.
 */
import { createMiddleware } from 'hono/factory'
import type { AuthTokens, LoginResult, UserInfo } from '@/core/stores/user'
import { refuse, type ServiceEnv } from '../core/answers'
import { DAY, isoTime, MINUTE } from '../core/time'
import { now, type World } from '../core/world'
import { digest, newToken } from './passwords'
import type { Account, Session } from './records'

const ACCESS_LIFE = 15 * MINUTE
const REFRESH_LIFE = 60 * DAY
/** The answer with new tokens may be lost or still on its way: the old refresh token is taken this much longer. */
const REFRESH_GRACE = MINUTE
/**
 * This limit holds for the sessions of all accounts together; the oldest fall out first, even if
 * their tokens are still valid.
 */
const SESSIONS_KEPT = 50

/**
 * Tells whether there is a password but leaves the hash out. The deletionScheduledAt key is
 * missing altogether when no deletion is planned.
 */
export function userInfoOf(account: Account): UserInfo {
  const { id, username, nickname, avatarUrl, email, emailVerified, phone, role, profileVersion } = account
  return {
    id,
    username,
    nickname,
    avatarUrl,
    email,
    emailVerified,
    phone,
    role,
    profileVersion,
    hasPassword: account.passwordHash !== null,
    merchant: { name: account.merchantName },
    locale: account.locale,
    timezone: account.timezone,
    ...(account.deletionScheduledAt && {
      deletionScheduledAt: isoTime(account.deletionScheduledAt),
    }),
  }
}

/**
 * The digest in sentRefresh stays valid for one more minute. Say R1 was swapped for R2 but the
 * answer got lost: the app sends R1 again, gets R3, and R1 is kept for another minute while R2
 * ends. The default reads session.refresh before it is overwritten below.
 */
export function issueTokens(world: World, session: Session, sentRefresh = session.refresh): AuthTokens {
  session.previousRefresh = { digest: sentRefresh, until: now(world) + REFRESH_GRACE }
  const tokens = { accessToken: newToken(), refreshToken: newToken() }
  session.access = digest(tokens.accessToken)
  session.accessUntil = now(world) + ACCESS_LIFE
  session.refresh = digest(tokens.refreshToken)
  session.refreshUntil = now(world) + REFRESH_LIFE
  return tokens
}

/** Signs an account in; the answer of every call that ends with a signed-in user. */
export function signIn(world: World, account: Account): LoginResult {
  const { state } = world
  // This runs before the new session is put into the list, as it would otherwise be marked too.
  if (world.features.oneDevice) {
    for (const session of state.sessions) if (session.accountId === account.id) session.endedElsewhere = true
  }
  const session: Session = {
    accountId: account.id,
    access: '',
    accessUntil: 0,
    refresh: '',
    refreshUntil: 0,
    previousRefresh: null,
    endedElsewhere: false,
  }
  state.sessions = [session, ...state.sessions].slice(0, SESSIONS_KEPT)
  return { ...issueTokens(world, session), user: userInfoOf(account) }
}

export function signOut(world: World, session: Session): void {
  world.state.sessions = world.state.sessions.filter((other) => other !== session)
}

/**
 * Removes the sessions instead of marking them, so their next call is answered as expired and an
 * attempt to renew them fails as well.
 */
export function endOtherSessions(world: World, kept: Session): void {
  const isOther = (session: Session) => session.accountId === kept.accountId && session !== kept
  world.state.sessions = world.state.sessions.filter((session) => !isOther(session))
}

/**
 * Takes the current refresh token or, within its extra minute, the one before. Passing given on
 * makes the token that the app really holds the one that stays valid.
 */
export function renewSession(world: World, refreshToken: string): AuthTokens {
  const given = digest(refreshToken)
  const time = now(world)
  const session = world.state.sessions.find(
    ({ refresh, refreshUntil, previousRefresh }) =>
      (refresh === given && time < refreshUntil) ||
      (previousRefresh?.digest === given && time < previousRefresh.until),
  )
  if (!session) return refuse(401, 'sessionExpired')
  refuseEnded(session)
  return issueTokens(world, session, given)
}

/** The only HTTP 401 of the service: the app signs out on it, while a mere code 401 makes it refresh its tokens. */
function refuseEnded(session: Session): void {
  if (session.endedElsewhere) refuse(401, 'signedInElsewhere', { reason: 'signed_in_elsewhere' }, 401)
}

export const signedIn = createMiddleware<ServiceEnv>(async (c, next) => {
  const world = c.get('world')
  const token = c.req.header('Authorization')?.replace(/^Bearer /, '') ?? ''
  const access = digest(token)
  const session = world.state.sessions.find((candidate) => candidate.access === access)
  if (!session) return refuse(401, 'sessionExpired')
  // Checked before the expiry, so a phone that was idle for longer than 15 minutes still learns
  // that the account signed in elsewhere.
  refuseEnded(session)
  const account = world.state.accounts.find(({ id }) => id === session.accountId)
  // A token is no longer good at the exact second of accessUntil. A session whose account is gone
  // is treated the same way.
  if (!account || now(world) >= session.accessUntil) return refuse(401, 'sessionExpired')
  c.set('session', session)
  c.set('account', account)
  await next()
})
