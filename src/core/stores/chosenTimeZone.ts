import { phoneStorage } from '@/core/storage/phoneStorage'
import { userKey } from '@/core/storage/storedRecord'
import { useUserStore } from './user'

// Whoever signs in next on the same phone has not chosen it.
const storageKey = () => userKey('timezone', useUserStore().userInfo?.id)

/** The zone that the merchant set for the account on this phone. Only the service hears of it; no time is shown in it. */
export function chosenTimeZone(): string | null {
  return phoneStorage.read(storageKey())
}

/** Where the phone keeps nothing, it holds until the app closes. */
export function keepChosenTimeZone(zone: string): void {
  phoneStorage.write(storageKey(), zone)
}
