import { AI_CONSENT_VERSION } from '../src/core/http/aiConsentVersion'
import { hashPassword } from './passwords'
import { seedShop } from './seedShop'
import type { Account, State } from './state'

/** Raise it whenever the seed or the form of the state changes: an older state file is then replaced. */
export const SEED_VERSION = 3

const DAY = 86_400_000
const hashes = new Map<string, string>()

/** Hashing takes a while by design, and every test begins with a world of its own. */
function seededHash(password: string): string {
  const hash = hashes.get(password) ?? hashPassword(password)
  hashes.set(password, hash)
  return hash
}

function owner(account: Partial<Account> & Pick<Account, 'id' | 'username' | 'nickname'>): Account {
  return {
    passwordHash: null,
    avatarUrl: '',
    email: `${account.username}@example.com`,
    emailVerified: true,
    phone: '',
    role: 'member',
    merchantName: '',
    profileVersion: 1,
    locale: 'zh-HK',
    timezone: 'Asia/Hong_Kong',
    deletionScheduledAt: null,
    identities: [],
    ...account,
  }
}

export function seedState(start: number): State {
  const lastMonth = new Date(start - 30 * DAY).toISOString()
  return {
    seedVersion: SEED_VERSION,
    clockAhead: 0,
    lastId: 1000,
    accounts: [
      owner({
        id: 1,
        username: 'mei.noodles',
        passwordHash: seededHash('sovella-demo-1'),
        nickname: 'Mei',
        merchantName: 'Mei’s Noodles',
        phone: '+852 5555 0123',
      }),
      owner({
        id: 2,
        username: 'new.owner',
        passwordHash: seededHash('sovella-demo-2'),
        nickname: 'Karim',
        merchantName: '',
      }),
    ],
    sessions: [],
    challenges: [],
    resets: [],
    legalConsents: [],
    generations: [],
    characters: [],
    defaultCharacters: [],
    feedback: [],
    ...seedShop(start),
    // Mei has used the AI before; the new owner is asked first.
    aiConsents: [
      {
        accountId: 1,
        version: AI_CONSENT_VERSION,
        choice: 'accepted',
        decidedAt: lastMonth,
        recordedAt: lastMonth,
      },
    ],
  }
}
