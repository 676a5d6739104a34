/*
 * Holds the state behind the consent row and its sheet: it loads the status for each user, derives
 * the position from it, and records an agreement or a withdrawal. Every load brings a new
 * `isCurrent`; a choice keeps the one it started under, and so can tell after waiting whether the
 * screen has moved on to another load.
 */
import { computed, ref, shallowRef } from 'vue'
import { showToast } from 'vant'
import { fetchAIConsentStatus, getAIConsentSnapshot, recordAIConsentChoice } from '@/consents/ai/consent'
import { showAIConsentUpdateDialog } from '@/consents/ai/updateDialog'
import { latestWins } from '@/core/async/latestWins'
import { PRODUCT_EMAIL } from '@/core/contact'
import { t } from '@/core/messages/catalog'
import { forEachUser } from '@/settings/forEachUser'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { consentPosition } from './consentPosition'

/** Whether the merchant lets AI process the shop's data, and changing one's mind about it. */
export function useAIConsent() {
  const view = ref<'loading' | 'ready' | 'failed'>('loading')
  const position = computed(() => consentPosition(view.value, getAIConsentSnapshot()))
  /** What the sheet was opened with. A choice shows in the row, and not in a sheet that slides away. */
  const opened = shallowRef(position.value)
  const isOpen = ref(false)
  const isBusy = ref(false)
  const error = ref('')

  const begin = latestWins()
  let isCurrent = () => false

  async function load(): Promise<void> {
    const isMine = begin()
    isCurrent = isMine
    isOpen.value = false
    // An agreement overtaken by this load returns without clearing the flag, so it is cleared
    // here; otherwise `agree` and `withdraw` would stay blocked.
    isBusy.value = false
    view.value = 'loading'
    const status = await fetchAIConsentStatus(true)
    // No status is a failure only where the service keeps consents; elsewhere the choice of this
    // session is shown.
    if (isMine()) view.value = status || getAIConsentSnapshot().unsupported ? 'ready' : 'failed'
  }
  forEachUser(load)

  function press(): void {
    if (position.value.state === 'loading') return
    // After a failure the row serves as the retry button and opens no sheet.
    if (position.value.state === 'failed') return void load()
    error.value = ''
    opened.value = position.value
    isOpen.value = true
  }

  async function agree(): Promise<void> {
    if (isBusy.value) return
    // Copied before the wait, since a load in the meantime replaces `isCurrent`.
    const isMine = isCurrent
    isBusy.value = true
    error.value = ''
    const outcome = await recordAIConsentChoice('accepted')
    if (!isMine()) return
    isBusy.value = false
    if (outcome === 'failed') {
      error.value = t('aiConsent.settings.failed')
      return
    }
    isOpen.value = false
    // An outdated notice closes the sheet too, but leads to the update dialog instead of a toast.
    // "unsupported" counts as agreed.
    if (outcome === 'outdated') void showAIConsentUpdateDialog()
    else showToast(t('aiConsent.settings.accepted'))
  }

  async function withdraw(): Promise<void> {
    if (isBusy.value) return
    const isMine = isCurrent
    error.value = ''
    const isWithdrawn = await useConfirmSheet({
      title: t('aiConsent.settings.revokeTitle'),
      message: t('aiConsent.settings.revokeBody'),
      confirmText: t('aiConsent.settings.revokeConfirm'),
      errorText: t('aiConsent.settings.revokeFailed', { email: PRODUCT_EMAIL }),
      danger: true,
      run: async () => {
        // Busy only once the merchant has confirmed, so a confirm sheet that is merely closed
        // leaves no flag behind.
        isBusy.value = true
        const outcome = await recordAIConsentChoice('revoked')
        isBusy.value = false
        return outcome === 'ok' || outcome === 'unsupported'
      },
    })
    if (!isWithdrawn || !isMine()) return
    isOpen.value = false
    showToast(t('aiConsent.settings.revoked'))
  }

  return { position, opened, isOpen, isBusy, error, load, press, agree, withdraw }
}
