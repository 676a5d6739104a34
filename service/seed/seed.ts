import { AI_CONSENT_VERSION } from '../../src/core/http/aiConsentVersion'
import { accountOf } from '../account/accounts'
import { hashPassword } from '../account/passwords'
import type { Account } from '../account/records'
import { MEDIA } from '../core/answers'
import type { State } from '../core/state'
import { DAY, isoTime } from '../core/time'
import { replyNoticeId } from '../notices/events'
import { ownCharacters } from './characters'
import { seedDisplays, seedMall } from './displays'
import { seedFeedback } from './feedback'
import { seedOrders, seedPointsHistory } from './orders'
import { seedPlans } from './plans'
import { seedProducts } from './products'
import { seedReviews } from './reviews'
import { seedSettingsLocks } from './settingsLocks'
import { seedShop } from './shop'
import { cornerCafe, LOGO, nathanRoad, tseungKwanO } from './stores'

/** Raise it whenever the seed or the form of the state changes: an older state file is then replaced. */
export const SEED_VERSION = 30

const hashes = new Map<string, string>()

/** Hashing takes a while by design, and every test begins with a world of its own. */
function seededHash(password: string): string {
  const hash = hashes.get(password) ?? hashPassword(password)
  hashes.set(password, hash)
  return hash
}

function owner(given: Partial<Account> & Pick<Account, 'id' | 'username'>): Account {
  return accountOf({ email: `${given.username}@example.com`, emailVerified: true, ...given })
}

export function seedState(start: number): State {
  const lastMonth = isoTime(start - 30 * DAY)
  const mei = owner({
    id: 1,
    username: 'mei.noodles',
    passwordHash: seededHash('sovella-demo-1'),
    nickname: 'Mei',
    avatarUrl: MEDIA + LOGO,
    merchantName: 'Mei’s Noodles',
    phone: '+852 5555 0123',
  })
  const newOwner = owner({
    id: 2,
    username: 'new.owner',
    passwordHash: seededHash('sovella-demo-2'),
    nickname: 'Karim',
  })
  const mallOwner = owner({
    id: 3,
    username: 'harbour.mall',
    passwordHash: seededHash('sovella-demo-3'),
    nickname: 'Harbour Mall',
    merchantName: 'Harbour Mall',
  })
  // They look after the same shop, and nobody signs in as them.
  const mallTeam = ['Ada', 'Jun'].map((nickname, index) =>
    owner({
      id: 5 + index,
      username: `mall.${nickname.toLowerCase()}`,
      nickname,
      merchantName: 'Harbour Mall',
    }),
  )
  const formerOwner = owner({
    id: 4,
    username: 'old.bakery',
    passwordHash: seededHash('sovella-demo-4'),
    nickname: 'Rosa',
    merchantName: 'The Old Bakery',
  })
  const cafeOwner = owner({
    id: 7,
    username: 'corner.cafe',
    passwordHash: seededHash('sovella-demo-5'),
    nickname: 'Iris',
    merchantName: 'Corner Café',
  })
  const shop = seedShop(start)
  const displays = seedDisplays(start, nathanRoad, tseungKwanO)
  const mall = seedMall(start, mallOwner)
  const products = seedProducts(start, mallOwner)
  const feedback = seedFeedback(start)
  return {
    seedVersion: SEED_VERSION,
    clockAhead: 0,
    lastId: 1000,
    accounts: [mei, newOwner, mallOwner, formerOwner, ...mallTeam, cafeOwner],
    sessions: [],
    challenges: [],
    grants: [],
    legalConsents: [],
    // The new owner has not been asked yet.
    aiConsents: [mei, mallOwner, formerOwner, cafeOwner].map(({ id }) => ({
      accountId: id,
      version: AI_CONSENT_VERSION,
      choice: 'accepted',
      decidedAt: lastMonth,
      recordedAt: lastMonth,
    })),
    characters: structuredClone([...ownCharacters]),
    defaultCharacters: [],
    conversations: [],
    feedback,
    noticeBoxes: [
      {
        accountId: mei.id,
        // Mei has looked at what is older, and deleted what support answered.
        readUntil: start - 3 * DAY,
        deletedUntil: 0,
        marks: feedback.map(({ id }) => ({ noticeId: replyNoticeId(id), is: 'deleted' })),
        choices: [],
      },
    ],
    bindingAttempts: [],
    lostSubmissions: [],
    productPhotos: [],
    publishReviews: seedReviews(start),
    playbackChanges: displays.playbackChanges,
    subscriptions: seedPlans(start),
    orders: seedOrders(start),
    pointsHistory: seedPointsHistory(start),
    promotionDeclinedBy: [],
    templateFavorites: [],
    ...shop,
    ...products,
    media: { ...shop.media, ...products.media },
    stores: [...shop.stores, ...mall.stores, cornerCafe],
    displays: [...displays.displays, ...mall.displays],
    settingsLocks: seedSettingsLocks(start, seededHash('258036')),
    playbackTasks: [...displays.playbackTasks, ...mall.playbackTasks],
  }
}
