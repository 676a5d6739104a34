import { refuse } from '../core/answers'
import { nextId, type World } from '../core/world'
import type { Account } from './records'

const PASSWORD_RULE = /^(?=.*[A-Za-z])(?=.*\d).{8,64}$/

export const sameText = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase()

export function findAccount(world: World, nameOrEmail: string): Account | undefined {
  return world.state.accounts.find(
    ({ username, email }) => sameText(username, nameOrEmail) || (email && sameText(email, nameOrEmail)),
  )
}

export function accountOf(given: Partial<Account> & Pick<Account, 'id' | 'username'>): Account {
  return {
    passwordHash: null,
    nickname: given.username,
    avatarUrl: '',
    email: '',
    emailVerified: false,
    phone: '',
    role: 'member',
    merchantName: '',
    profileVersion: 1,
    locale: 'zh-HK',
    timezone: 'Asia/Hong_Kong',
    deletionScheduledAt: null,
    identities: [],
    ...given,
  }
}

export function createAccount(world: World, given: Partial<Account> & Pick<Account, 'username'>): Account {
  const account = accountOf({ id: nextId(world), ...given })
  world.state.accounts.push(account)
  return account
}

export function refuseTaken(world: World, { username = '', email = '' }, owner?: Account): void {
  const nameHolder = username && findAccount(world, username)
  if (nameHolder && nameHolder !== owner) refuse(409, 'usernameTaken', { reason: 'username_taken' })
  const emailHolder = email && findAccount(world, email)
  if (emailHolder && emailHolder !== owner) refuse(409, 'emailTaken', { reason: 'email_taken' })
}

export function refuseWeak(password: string): void {
  if (!PASSWORD_RULE.test(password)) refuse(400, 'weakPassword', { reason: 'weak_password' })
}
