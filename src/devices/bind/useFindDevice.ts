import { computed, ref, shallowRef } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { lookupDevice, type DeviceLookup } from '../api'
import { deviceCodeProblem, lookupRefusal, reportedScreen, type ReportedScreen, type Wording } from './lookup'

export interface FoundDevice {
  code: string
  /** False when the service could not say whether the display is free. It can be bound all the same. */
  isVerified: boolean
  screen: ReportedScreen | null
}

export type DeviceFinder = ReturnType<typeof useFindDevice>

/** Looks a display up by the ID that was typed, scanned or handed over. */
export function useFindDevice(hasStore: () => boolean) {
  const begin = latestWins()
  const deviceCode = ref('')
  const findError = ref('')
  /** The code that the service is being asked about; empty for none. */
  const askedCode = ref('')
  const isAsked = () => deviceCode.value.trim() === askedCode.value
  /** False as soon as the code is edited: the new one can be looked up without waiting for the old one. */
  const lookingUp = computed(() => askedCode.value !== '' && isAsked())
  const found = shallowRef<FoundDevice | null>(null)

  function refuse([key, params = {}]: Wording): void {
    findError.value = t(key, params)
  }

  function validateDeviceCode(): boolean {
    // One that was copied from a message may carry marks that nobody sees.
    deviceCode.value = deviceCode.value.replace(/\p{Cf}/gu, '').trim()
    const problem = deviceCodeProblem(deviceCode.value)
    if (problem) refuse(problem)
    return !problem
  }

  async function findDevice(): Promise<void> {
    findError.value = ''
    if (!hasStore()) return refuse(['dev.storeRequired'])
    if (validateDeviceCode() && !isAsked()) await runDeviceLookup(deviceCode.value)
  }

  async function runDeviceLookup(code: string): Promise<void> {
    const isCurrent = begin()
    askedCode.value = code
    const answer = await lookupDevice(code).catch(() => null)
    if (!isCurrent()) return
    const isWanted = isAsked()
    askedCode.value = ''
    if (!isWanted) return

    const lookup: Partial<DeviceLookup> = answer?.data ?? {}
    const refusal = lookupRefusal(lookup)
    if (refusal) refuse(refusal)
    else found.value = { code, isVerified: lookup.status === 'bindable', screen: reportedScreen(lookup) }
  }

  function forgetDevice(): void {
    findError.value = ''
    deviceCode.value = ''
    found.value = null
  }

  return { deviceCode, findError, lookingUp, found, findDevice, forgetDevice }
}
