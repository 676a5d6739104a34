/*
 * Checks the session in the user store against restarts, full or blocked storage, deleted accounts
 * and other tabs. A second Pinia over the same localStorage plays the restarted app or the
 * neighbouring tab, so the two stores share only what was written to storage. signInAs works on
 * whichever Pinia is active, while a store taken earlier keeps its own memory.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { signInAs } from './signInAs'
import { readLoginResult, useUserStore, type UserInfo } from './user'

/**
 * Makes the new Pinia the active one, so later calls of signInAs reach it and no longer the older
 * store.
 */
function restart() {
  setActivePinia(createPinia())
  return useUserStore()
}

/** The same phone's storage in a tab that was opened beside this one. */
const otherTab = restart

const inMemory = ({ token, refreshToken, userInfo }: ReturnType<typeof useUserStore>) => [
  token,
  refreshToken,
  userInfo?.id,
]
/**
 * In the order of inMemory: two empty tokens and no user id.
 */
const signedOut = ['', '', undefined]
const merchant = (id: number) => [`token-${id}`, `refresh-${id}`, id]

it('stays signed in through a restart, with fields that the app does not know', () => {
  signInAs(42, { favouriteNoodle: 'beef' } as Partial<UserInfo>)
  const user = restart()
  expect(inMemory(user)).toEqual(merchant(42))
  expect(user.userInfo).toEqual({ id: 42, favouriteNoodle: 'beef' })
})

it.each(['access_token', 'user_info'])('starts signed out where "%s" is missing', (key) => {
  signInAs(1)
  localStorage.removeItem(key)
  expect(inMemory(restart())).toEqual(signedOut)
})

it.each(['access_token', 'refresh_token', 'user_info'])(
  'signs in for this visit when the phone has no room for "%s", and keeps no half of a session',
  (refused) => {
    // Leaves a complete older session in storage. If the next sign-in replaced only part of it,
    // the restart below would find a mixture of both users.
    signInAs(1)
    const phone = localStorage
    // Passes everything on to the real storage, except writes of the one refused key.
    vi.stubGlobal('localStorage', {
      getItem: (key: string) => phone.getItem(key),
      removeItem: (key: string) => phone.removeItem(key),
      setItem(key: string, value: string) {
        if (key === refused) throw new DOMException('full', 'QuotaExceededError')
        phone.setItem(key, value)
      },
    })
    const user = signInAs(2)
    // Renewal succeeds in memory although the phone cannot keep the result.
    expect(user.renewTokens('refresh-2', { accessToken: 'a', refreshToken: 'r' })).toBe(true)
    expect(inMemory(user)).toEqual(['a', 'r', 2])
    expect(inMemory(restart())).toEqual(signedOut)
  },
)

it('works for this visit where storage is blocked', () => {
  // The getter itself throws, so even reaching for localStorage fails, not just a call on it.
  vi.spyOn(globalThis, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('blocked', 'SecurityError')
  })
  const user = signInAs(1)
  expect(inMemory(user)).toEqual(merchant(1))
  user.logout()
  expect(inMemory(user)).toEqual(signedOut)
})

it('refuses a session of which the service left out a part', () => {
  const tokens = { accessToken: 'a', refreshToken: 'r' }
  expect(readLoginResult({ ...tokens, user: { id: 1 } })).toEqual({ ...tokens, user: { id: 1 } })
  // First the user is missing, then the refresh token; either gap voids the whole result.
  expect(readLoginResult(tokens)).toBeNull()
  expect(readLoginResult({ accessToken: 'a', user: { id: 1 } })).toBeNull()
})

it('signs out without touching what the phone remembers', () => {
  localStorage.setItem('login-recent-accounts', '["mei"]')
  signInAs(1).logout()
  expect(inMemory(useUserStore())).toEqual(signedOut)
  // The exact list of keys also shows that nothing of the session stayed behind.
  expect(Object.keys(localStorage)).toEqual(['login-recent-accounts'])
})

it('removes the drafts of a deleted account and nobody else’s', () => {
  // A record belongs to the first part of its key that is all digits, so 'creator-draft:7:ad-42'
  // is user 7's, as 'ad-42' is no number. The template draft does carry 42 and is expected to stay
  // all the same.
  const kept = [
    'tarvo-feedback-draft-v1:42:template:9',
    'tarvo-feedback-draft-v1:43',
    'creator-draft:7:ad-42',
  ]
  const own = ['tarvo-feedback-draft-v1:42', 'creator-draft:42:ad-7', 'tarvo:task-batch:42:a1']
  for (const key of [...own, ...kept]) sessionStorage.setItem(key, '{}')
  localStorage.setItem('creator-pending:42:7', '{}')
  signInAs(42).logoutAfterDeletion()
  expect(Object.keys(sessionStorage).sort()).toEqual(kept.sort())
  // Empty, so both the pending record of user 42 and the session itself are gone.
  expect(Object.keys(localStorage)).toEqual([])
})

it('leaves whoever signed in after a deleted account alone', () => {
  sessionStorage.setItem('tarvo-feedback-draft-v1:42', '{}')
  const user = signInAs(7)
  // The id names the account whose records go, here not the one that is signed in.
  user.logoutAfterDeletion(42)
  expect(inMemory(user)).toEqual(merchant(7))
  expect(Object.keys(sessionStorage)).toEqual([])
})

it('drops renewed tokens and a record that come too late for their user', () => {
  signInAs(1)
  const user = signInAs(2)
  // The first argument is the refresh token that the renewal was made with. The store holds
  // refresh-2 by now, so the answer for refresh-1 is turned away.
  expect(user.renewTokens('refresh-1', { accessToken: 'x', refreshToken: 'y' })).toBe(false)
  user.setUserInfo({ id: 1 } as UserInfo)
  expect(inMemory(user)).toEqual(merchant(2))
})

it('leaves the session alone that somebody else began in another tab', () => {
  const older = signInAs(1)
  // Called only to make another Pinia active: user 2 signs in there, while the older tab still
  // holds user 1.
  otherTab()
  signInAs(2)
  older.renewTokens('refresh-1', { accessToken: 'a', refreshToken: 'r' })
  // The older tab keeps its renewed token in memory, but does not take over the tokens of user 2
  // from storage.
  expect([older.takeNewerTokens(), older.token]).toEqual([false, 'a'])
  older.logout()
  expect(inMemory(restart())).toEqual(merchant(2))
})

it('takes the tokens that another tab of the same user got', () => {
  const older = signInAs(1)
  otherTab().renewTokens('refresh-1', { accessToken: 'a', refreshToken: 'r' })
  // Evaluated from left to right: the first call takes the new pair, the second finds nothing
  // newer.
  expect([older.takeNewerTokens(), older.token, older.takeNewerTokens()]).toEqual([true, 'a', false])
})

it('keeps the tokens that another tab got when the record changes here', () => {
  const older = signInAs(1)
  otherTab().renewTokens('refresh-1', { accessToken: 'a', refreshToken: 'r' })
  // This tab still has token-1 in memory. Saving its tokens along with the record would overwrite
  // the newer pair.
  older.setUserInfo({ id: 1, nickname: 'Mei' } as UserInfo)
  expect(inMemory(restart())).toEqual(['a', 'r', 1])
})

it('never lets another tab find the new access token without the new refresh token', () => {
  const here = signInAs(1)
  const other = otherTab()
  const found = new Set<string>()
  const phone = localStorage
  // Lets the other tab look after every single write and notes the pair it then holds.
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => phone.getItem(key),
    setItem(key: string, value: string) {
      phone.setItem(key, value)
      other.takeNewerTokens()
      found.add(`${other.token} ${other.refreshToken}`)
    },
  })
  here.renewTokens('refresh-1', { accessToken: 'a', refreshToken: 'r' })
  // A half-renewed pair such as 'a refresh-1' would show up as an entry of its own. The set keeps
  // the order of first sight, so the old pair comes before the new one.
  expect([...found]).toEqual(['token-1 refresh-1', 'a r'])
})
