/*
 * Runs the sign-in page as one state: a mode, and within login a view that is either social or
 * password. Both start from the address, the mode is written back to it, and back() undoes one
 * step at a time. Password and social sign-in share one account form and end in the same finishing
 * step, while registering and recovery bring their own flows. Switching between modes goes through
 * switchMode, which clears errors and passwords on the way.
 */
import { computed, onMounted, onScopeDispose, reactive, ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useForgotPassword } from '@/account/recovery/useForgotPassword'
import { useRegisterFlow } from '@/account/register/useRegisterFlow'
import { formErrorFrom } from '@/account/shared/formError'
import { useAccountForm } from '@/account/shared/useAccountForm'
import { previousEntry } from '@/core/navigation/previousEntry'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { forgetRecentAccount, readRecentAccounts } from '@/core/stores/recentAccounts'
import type { LoginResult } from '@/core/stores/user'
import { passwordLogin } from './api'
import { readSessionEnd } from './sessionEnd'
import { useFinishSignIn } from './useFinishSignIn'
import { useSocialSignIn } from './useSocialSignIn'

type LoginMode = 'login' | 'register' | 'forgot'
type LoginView = 'social' | 'password'

/**
 * An unknown or repeated parameter, which arrives as an array, falls back to login.
 */
const readMode = (query: unknown): LoginMode => (query === 'register' || query === 'forgot' ? query : 'login')

/**
 * Focus alone counts, even in an empty field.
 */
const isTyping = () => document.activeElement instanceof HTMLInputElement

/** The ways into the app on one page: signing in, registering, and a forgotten password. */
export function useLoginPage() {
  const route = useRoute()
  const router = useRouter()
  const writeQuery = usePageQuery()

  const mode = ref(readMode(route.query.mode))
  const endedBecause = ref(readSessionEnd(route.query.reason))
  const recent = ref(readRecentAccounts())
  // The first recent name is filled in for login alone; registering and recovery start with an
  // empty one.
  const account = useAccountForm(mode.value === 'login' ? (recent.value[0] ?? '') : '')
  const finishSignIn = useFinishSignIn(account)
  const hideNotice = () => (endedBecause.value = null)
  // Another call may learn first that a deletion ended the session, and lead here before its receipt is there.
  watch(
    () => route.query.reason,
    () => (endedBecause.value = readSessionEnd(null) ?? endedBecause.value),
  )

  const social = useSocialSignIn(account, {
    onStart: hideNotice,
    finish: (result) => finishSignIn(result, { remember: false }),
  })
  const hasProviders = () => social.providers.length > 0
  // Set when the merchant chose the password form, so that a provider list that arrives late does
  // not take it away.
  let prefersPassword = route.query.view === 'password'
  // Chosen at once from the cached providers; the fresh answer after mounting may correct it.
  const view = ref<LoginView>(!prefersPassword && hasProviders() ? 'social' : 'password')

  // An error with an empty text clears the form but shows no message.
  const registration = useRegisterFlow((error) => {
    account.clearPasswords()
    account.clearErrors()
    if (error && !('text' in error && error.text === '')) account.formError = error
  })
  const recovery = useForgotPassword()
  if (mode.value === 'forgot') recovery.start(route.query.step === 'identify' ? 'identify' : undefined)

  onMounted(async () => {
    // False means that the page was left while the answer was under way, so nothing here may
    // change any more.
    if (!(await social.refreshConfig())) return
    // Without providers the social view would have nothing to offer, so this switch happens even
    // while somebody types.
    if (!hasProviders()) view.value = 'password'
    else if (!prefersPassword && !account.form.password && !isTyping()) view.value = 'social'
  })

  function showView(next: LoginView): void {
    prefersPassword = next === 'password'
    view.value = next
    // Fills in a name where there is none; one already typed stays.
    account.form.username ||= recent.value[0] ?? ''
    account.clearErrors()
    if (next === 'social') account.clearPasswords()
  }

  function switchMode(next: LoginMode, nextView?: LoginView): void {
    // Must come before the mode changes, since it asks for the mode being left.
    if (mode.value === 'register' && next !== 'register') registration.abandon()
    mode.value = next
    if (next === 'forgot') recovery.start()
    else recovery.wipe()
    if (next === 'login') {
      showView(nextView ?? (hasProviders() ? 'social' : 'password'))
      // Undoes what showView just noted unless the password view was asked for. With no providers
      // known and no nextView, showView('password') sets this to true; back at false, providers
      // that arrive later can still bring up the social view.
      prefersPassword = nextView === 'password'
    }
    // A known name belongs to an account that exists.
    if (next === 'register' && recent.value.includes(account.form.username)) account.form.username = ''
    account.clearErrors()
    account.clearPasswords()
  }

  // The address keeps the place, so that a reload finds it again.
  const modeInAddress = computed(() => (mode.value === 'login' ? undefined : mode.value))
  // Of the recovery stages, just "identify" is kept in the address; a reload at another one starts
  // recovery without a given step.
  const stepInAddress = computed(() =>
    mode.value === 'forgot' && recovery.stage === 'identify' ? 'identify' : undefined,
  )
  watch([modeInAddress, stepInAddress], ([mode, step]) => {
    void writeQuery((query) => ({ ...query, mode, step }))
  })

  async function submitPasswordSignIn(): Promise<void> {
    if (account.busy) return
    // Stays set until finishSignIn has settled, so a second submit during the page change does
    // nothing.
    account.busy = true
    hideNotice()
    try {
      // The name is trimmed, but the password is sent exactly as typed, since spaces may belong to
      // it.
      const { data } = await passwordLogin(account.form.username.trim(), account.form.password)
      await finishSignIn(data)
    } catch (error) {
      account.clearPasswords()
      account.formError = formErrorFrom(error, 'login.loginFailed')
    }
    account.busy = false
  }

  /** The code is used up: its step rests until the next page stands. */
  async function enterNewAccount(result: LoginResult): Promise<void> {
    registration.busy = true
    await finishSignIn(result)
    registration.busy = false
  }

  // Read once during setup, while the previous entry is still the page that led here.
  const cameFromGuide = previousEntry()?.startsWith('/welcome') ?? false
  const canLeaveView = computed(() => mode.value === 'login' && view.value === 'password' && hasProviders())
  const canGoBack = computed(() => mode.value !== 'login' || canLeaveView.value || cameFromGuide)
  const backIsHeld = computed(
    () =>
      recovery.resetting ||
      registration.busy ||
      social.loadingProvider !== '' ||
      (mode.value === 'register' && account.busy),
  )

  function back(): void {
    // Leaving now would pull the page away from under a request that is still running.
    if (backIsHeld.value) return
    if (mode.value === 'forgot') {
      // Recovery steps back through its own stages and answers "login" once there is none left to
      // return to.
      if (recovery.back() === 'login') switchMode('login', 'password')
    } else if (mode.value === 'register') {
      // From a later stage, back leads to the form first; a second back then leaves registering.
      if (registration.stage === 'form') switchMode('login', 'password')
      else registration.changeEmail()
    } else if (canLeaveView.value) showView('social')
    else if (cameFromGuide) router.back()
  }

  // Not when the page is merely covered: the merchant may be fetching the code out of the mail app.
  function forgetSecrets(): void {
    account.clearPasswords()
    recovery.wipe()
    registration.wipe()
  }
  function startAfresh({ persisted }: PageTransitionEvent): void {
    // True when the browser brings the page back from its back/forward cache: the state is still
    // there, but pagehide has wiped the secrets. Steps that relied on them therefore begin again.
    // On an ordinary load, setup has already done this work.
    if (!persisted) return
    if (mode.value === 'forgot') recovery.start()
    if (mode.value === 'register' && registration.stage !== 'form') registration.changeEmail()
  }
  window.addEventListener('pagehide', forgetSecrets)
  window.addEventListener('pageshow', startAfresh)
  // The window outlives the page, so its listeners would otherwise go on acting on a form that is
  // gone.
  onScopeDispose(() => {
    window.removeEventListener('pagehide', forgetSecrets)
    window.removeEventListener('pageshow', startAfresh)
  })

  // Being reactive, the object unwraps its refs, so users read page.mode without .value.
  return reactive({
    mode,
    view,
    account,
    recent,
    endedBecause,
    social,
    registration,
    recovery,
    canGoBack,
    canLeaveView,
    backIsHeld,
    back,
    showView,
    switchMode,
    submitPasswordSignIn,
    enterNewAccount,
    forgetAccount: (name: string) => (recent.value = forgetRecentAccount(name)),
  })
}
