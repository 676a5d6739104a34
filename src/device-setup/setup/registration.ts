import { gotNoAnswer } from '@/core/http/errors'
import { BleError, type BleSession } from '../link/deviceLink'
import {
  clearPassword,
  closeLink,
  isManaged,
  show,
  type NetworkPage,
  type NetworkPageState,
} from './networkPage'

const LOOKUPS = 15
const LOOKUP_PAUSE_MS = 2000

/** What the service's answers mean; with any other it is asked again. */
const REGISTERED: Partial<Record<string, NetworkPageState>> = {
  bindable: 'success',
  bound_to_you: 'mine',
  bound: 'bound',
}

/** Waits until the service knows the display that has just come online. */
export async function awaitRegistration(
  page: NetworkPage,
  bindingCode: string,
  isCurrent: () => boolean,
): Promise<void> {
  page.deviceBindingCode = bindingCode
  page.progressStage = 'register'
  show(page, 'wifiConnecting')
  let isPhoneOffline = true
  for (let lookup = 0; lookup < LOOKUPS; lookup++) {
    let status: string | undefined
    try {
      status = await page.tools.lookUp(bindingCode)
      isPhoneOffline = false
    } catch (error) {
      isPhoneOffline &&= gotNoAnswer(error)
    }
    if (!isCurrent()) return
    const outcome = REGISTERED[status ?? '']
    if (outcome) {
      closeLink(page)
      return show(page, outcome)
    }
    await page.tools.pause(LOOKUP_PAUSE_MS)
    if (!isCurrent()) return
  }
  page.errorCode = isPhoneOffline ? 'phone_offline' : 'verify'
  show(page, 'wifiError')
}

/** A bound display is where it should be. The rest of the app learns that it is online as soon as the service knows. */
function finishManagedChange(page: NetworkPage, isCurrent: () => boolean): void {
  const { asked, tools } = page
  show(page, 'switched')
  tools
    .loadDevice(asked.deviceId)
    .then((device) => device && isCurrent() && tools.keepDevice(device))
    // The next list of displays tells it, too.
    .catch(() => {})
}

/** The display is on its new network. A new one has to be found at the service, for which its device ID is needed. */
export async function afterWifiApplied(
  page: NetworkPage,
  session: BleSession,
  isCurrent: () => boolean,
): Promise<void> {
  clearPassword(page)
  if (isManaged(page)) return finishManagedChange(page, isCurrent)
  const { bindingCode } = await session.info()
  if (!isCurrent()) return
  if (!bindingCode) throw new BleError('protocol')
  await awaitRegistration(page, bindingCode, isCurrent)
}
