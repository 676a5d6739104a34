import { createPinia } from 'pinia'
import { setToastDefaultOptions, showToast } from 'vant'
import { createApp } from 'vue'
import { helpLostComponents } from '@/core/async/retriedComponent'
import { within } from '@/core/async/within'
import { ApiError } from '@/core/http/errors'
import { connectClient } from '@/core/http/links'
import { refreshMediaHosts } from '@/core/media/mediaHosts'
import { loadTexts, messageCatalog, t } from '@/core/messages/catalog'
import { redirectState } from '@/core/navigation/redirectOwner'
import { installBackButtonHandler } from '@/core/platform/backButton'
import { completeOAuthPopup } from '@/core/platform/oauthPopup'
import { getPlatform } from '@/core/platform/platform'
import { captureSiteLinks } from '@/core/platform/siteLinks'
import { forgetOldRecords } from '@/core/storage/storedRecord'
import { loadWork } from '@/core/storage/workStorage'
import App from './App.vue'
import { followMovedTaps } from './movedTaps'
import { reloadForNewerRelease } from './newerRelease'
import { followRemovedControls } from './removedControls'
import { router, startFailed } from './router'
import StartFailed from './StartFailed.vue'
import { retryLostMedia } from './retryLostMedia'
import { ignoreSecondTaps } from './secondTaps'
import { followStartPicture } from './startPicture'
import { installToastAnnouncer } from './toastAnnouncer'
import '@/ui/common'
import './style/index.css'

// These explain why the service refuses something. Where their code does not come, nobody else would say a word.
const tellOffline = () => void showToast(t('common.networkError'))
const aiConsentGate = () => import('@/consents/ai/gate').catch(tellOffline)
const planRefusal = () => import('./planRefusal/showBillingBlock').catch(tellOffline)

/** What never arrives is offered to be loaded again, like what fails. */
const ARRIVES_WITHIN = 30_000

/** Runs once, when the app's code has loaded. */
export async function startApp(): Promise<void> {
  setToastDefaultOptions({ wordBreak: 'break-word' })
  let extra = 0
  setToastDefaultOptions('text', {
    position: 'bottom',
    // The same words may come twice in a row, and the kit's clock starts anew only when something of them has changed.
    get duration() {
      return 2400 + (extra = 1 - extra)
    },
  })
  if (completeOAuthPopup()) return
  // An iPhone shows what is pressed only where something listens for touches.
  document.addEventListener('touchstart', () => {}, { passive: true })
  const { classList } = document.documentElement
  document.addEventListener('keydown', () => classList.add('has-keys'), { capture: true, once: true })
  ignoreSecondTaps()
  followMovedTaps()
  followRemovedControls()
  installToastAnnouncer()
  retryLostMedia()
  helpLostComponents((isSilent) => {
    void reloadForNewerRelease()
    if (isSilent) void import('./offerReload').then(({ offerReload }) => offerReload(), tellOffline)
  })

  connectClient({
    currentRoute: () => router.currentRoute.value,
    openSignIn: (query) => void router.push({ path: '/login', query, state: redirectState() }),
    requireAIConsent: async (...asked) => {
      const gate = await aiConsentGate()
      if (!gate) throw new ApiError('', { isTransportError: true })
      await gate.requireAIConsent(...asked)
    },
    handleAIConsentRequired: async (refusal) => (await aiConsentGate())?.handleAIConsentRequired(refusal),
    showBillingBlock: async (reason) => (await planRefusal())?.showBillingBlock(reason),
  })

  const app = createApp(App)
  // The router's first navigation asks the user store, so the stores come first. It fetches the page beside the texts.
  app.use(createPinia())
  app.use(router)
  try {
    await within(ARRIVES_WITHIN, Promise.all([loadTexts(), loadWork()]))
  } catch {
    createApp(StartFailed).mount('#app')
    return
  }
  app.use(messageCatalog)
  followStartPicture()
  app.mount('#app')
  within(ARRIVES_WITHIN, router.isReady()).catch(() => (startFailed.value = true))

  void installBackButtonHandler(router)
  captureSiteLinks()
  void refreshMediaHosts()
  forgetOldRecords()
  if (getPlatform() === 'android') {
    void import('@/app-update/checks').then(({ startUpdateChecks }) => startUpdateChecks())
  }
}
