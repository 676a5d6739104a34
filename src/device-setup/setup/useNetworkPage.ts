/*
 * Ties the set-up's logic to Vue, the router, the stores and the service. `provideNetworkPage`
 * creates the page state with its tools and provides it; `useNetworkPage` hands the same state to
 * the screens below. Tools are called by the set-up code, which knows nothing of the router or
 * toasts itself. When the page is left, the listeners go and whatever still runs is overtaken.
 */
import {
  computed,
  inject,
  onBeforeUnmount,
  onMounted,
  provide,
  shallowReactive,
  type InjectionKey,
} from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { useRouter } from 'vue-router'
import type { Device } from '@/core/api/devices'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { path } from '@/core/http/path'
import { previousEntry } from '@/core/navigation/previousEntry'
import { useSourceBack, type SourceBack } from '@/core/navigation/sourceBack'
import { useContextStore } from '@/core/stores/context'
import { useUserStore } from '@/core/stores/user'
import { getDevice, lookupDevice, sendDeviceCommand } from '@/devices/api'
import { deviceOrientation } from '@/devices/deviceScreen'
import { readStoresAgain } from '@/stores/readStoresAgain'
import { getBleLink } from '../link/deviceLink'
import { isPageLevelBack, pageLevelBack } from './back'
import {
  clearPassword,
  createNetworkPage,
  startOver,
  type NetworkPage,
  type NetworkRequest,
  type Shop,
} from './networkPage'

/**
 * One unique symbol shared by both functions, so only screens below the providing component find
 * the page.
 */
const pageKey: InjectionKey<{ page: NetworkPage; sourceBack: SourceBack }> = Symbol('networkPage')

/** One hanging answer must not hold up what comes next. */
const ANSWER_TIMEOUT = 5000
/** How long a display listens for Bluetooth when the service asks it to. */
const LISTENING_SECONDS = 300

async function loadDevice(id: number): Promise<Device | null> {
  try {
    return (await getDevice(id, { silent: true })).data
  } catch (error) {
    // For 403 and 404 the device counts as absent and the result is null. Other failures, also
    // those without a code, are thrown on, so callers can tell "not there" from "could not be
    // read".
    if ([403, 404].includes(errorCode(error) ?? 0)) return null
    throw error
  }
}

function wake({ id }: Device) {
  const options = { silent: true, timeout: ANSWER_TIMEOUT }
  return sendDeviceCommand(id, 'ble_open', { ttlSec: LISTENING_SECONDS }, options)
}

/** The set-up as its screens see it. */
export function useNetworkPage() {
  const provided = inject(pageKey)
  if (!provided) throw new Error('outside the network page')
  /** How the drawn display hangs, where it is known which one it is. */
  const orientation = computed(() => deviceOrientation(provided.page.managedDevice))
  return { ...provided, orientation }
}

/** Joins the set-up to the phone, the service and the router for as long as its page stands. */
export function provideNetworkPage(asked: NetworkRequest) {
  const { t } = useI18n()
  const router = useRouter()
  const context = useContextStore()
  const user = useUserStore()

  async function loadShop(): Promise<Shop> {
    // The context is read only after the stores have been fetched again. If that fails, the lists
    // it still holds are handed over with `failed` set.
    const isRead = await readStoresAgain(asked)
    const { stores, allDevices, currentStore } = context
    return { stores, devices: allDevices, currentStore, failed: !isRead }
  }

  // Only the page's own fields are tracked. A map or status has to be replaced as a whole, as
  // `initNetworkPage` does with `knownDevices`; a change inside it would not redraw anything.
  const page = shallowReactive(
    createNetworkPage(asked, {
      begin: latestWins(),
      getLink: getBleLink,
      loadShop,
      lookUp: async (code) => (await lookupDevice(code, { timeout: ANSWER_TIMEOUT })).data.status,
      loadDevice,
      keepDevice: context.upsertDevice,
      wake,
      // Asked at each call, because the user may be loaded after the page was created.
      userId: () => user.userInfo?.id,
      now: Date.now,
      pause: (time) => new Promise((over) => setTimeout(over, time)),
      tell: (key, params = {}) => void showToast(t(key, params)),
      manage: ({ id, status }) => {
        // Replaces the entry, so that back does not return to the scan. A device with status
        // 'online' opens as 'network', any other status as 'repair'.
        const mode = status === 'online' ? 'network' : 'repair'
        void router.replace({ path: '/devices/network', query: { deviceId: id, mode } })
      },
      // Without an entry behind it, as after opening the address directly, going back would lead
      // nowhere in the app.
      leave: () => (previousEntry() === null ? void router.replace(parent().to) : router.back()),
    }),
  )

  /** Where the merchant would have come from. */
  function parent() {
    const { managedDevice: device } = page
    if (device) return { label: t('dev.editTitle'), to: path`/devices/${device.id}` }
    return { label: t('dev.title'), to: '/devices' }
  }

  const sourceBack = useSourceBack({
    pageLevel: { active: () => isPageLevelBack(page), back: () => pageLevelBack(page) },
    entry: () =>
      page.pageStore && !page.managedDevice
        ? { label: t('dev.storeManage'), to: path`/stores/${page.pageStore.id}/manage` }
        : parent(),
  })

  function goBackByKey(event: KeyboardEvent): void {
    // A key press that something else has already handled is left alone, and it is marked as
    // handled here only if `back` did something.
    if (event.key === 'Escape' && !event.defaultPrevented && sourceBack.back()) event.preventDefault()
  }
  const forgetPassword = () => clearPassword(page)

  onMounted(() => {
    window.addEventListener('keydown', goBackByKey)
    // Leaving or reloading the document need not unmount the component, so the password is cleared
    // here as well.
    window.addEventListener('pagehide', forgetPassword)
  })
  onBeforeUnmount(() => {
    window.removeEventListener('keydown', goBackByKey)
    window.removeEventListener('pagehide', forgetPassword)
    // Begins a new run that nobody carries on: older ones find themselves outdated and stop
    // changing the page.
    startOver(page)
  })

  provide(pageKey, { page, sourceBack })
  return { page, sourceBack }
}
