import { refuse } from '../core/answers'
import type { Fields } from '../core/body'
import { nextId, type World } from '../core/world'
import type { Account } from './records'

const EMAIL_RULE = /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/
const PASSWORD_RULE = /^(?=.*[A-Za-z])(?=.*\d).{8,64}$/
const NICKNAME_RULE = /^\P{Cc}{1,30}$/u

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

export function readEmail(body: Fields): string {
  const email = body.text('email', { max: 100 }).trim()
  return EMAIL_RULE.test(email) ? email : refuse(400, 'invalidRequest', { field: 'email' })
}

export function readNewPassword(body: Fields, field: string): string {
  const password = body.text(field)
  return PASSWORD_RULE.test(password) ? password : refuse(400, 'weakPassword', { field })
}

export function readNickname(body: Fields): string {
  const nickname = body.text('nickname').trim()
  return NICKNAME_RULE.test(nickname) ? nickname : refuse(400, 'invalidRequest', { field: 'nickname' })
}
