/*
 * Keeps the last login names on the phone, newest first, and a separate flag for the guide. Each
 * change rewrites the whole list.
 */
import { phoneStorage } from '@/core/storage/phoneStorage'
import { storedRecord } from '@/core/storage/storedRecord'

const MOST_ACCOUNTS = 5
const GUIDE_KEY = 'tarvo-onboarding-seen-v1'

const accounts = storedRecord<string[]>({
  key: 'login-recent-accounts',
  // Filtered before the cut, so that unusable entries take no place.
  read: (value) =>
    Array.isArray(value)
      ? value.filter((name) => typeof name === 'string' && name.trim() !== '').slice(0, MOST_ACCOUNTS)
      : null,
})

export function readRecentAccounts(): string[] {
  return accounts.read() ?? []
}

/**
 * Returns the new list even where the phone refuses to store it.
 */
function keep(names: string[]): string[] {
  accounts.write(names)
  return names
}

export function rememberRecentAccount(username: string): string[] {
  const name = username.trim()
  if (!name) return readRecentAccounts()
  // A known name leaves its old place and moves to the front.
  return keep([name, ...readRecentAccounts().filter((known) => known !== name)].slice(0, MOST_ACCOUNTS))
}

export function forgetRecentAccount(username: string): string[] {
  return keep(readRecentAccounts().filter((known) => known !== username))
}

/** Whether this phone has met Sovella before: the guide was seen or somebody signed in here. */
export function onboardingSeen(): boolean {
  // Where reading is blocked the answer is '1', or the guide would count as unseen at each start.
  return phoneStorage.read(GUIDE_KEY, '1') === '1' || readRecentAccounts().length > 0
}

export function markOnboardingSeen(): void {
  phoneStorage.write(GUIDE_KEY, '1')
}
