import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { showToast } from 'vant'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { asText } from '@/core/records'
import { isUnclear, maintenanceErrorCode, maintenanceErrorData } from '../refusals'
import { useDisplayCare } from '../useDisplayCare'
import { getSettingsLock, updateSettingsLock, withdrawPendingSettingsLock } from './api'
import { forgetOnPageHide } from './forgetOnPageHide'
import { lockErrorText } from './lockErrorText'
import { newPasscodeProblem } from './newPasscode'
import {
  hasArrived,
  hasMerchantPending,
  isSameLock,
  lockedUntil,
  needsProof,
  readSettingsLock,
  type SettingsLock,
  type SettingsLockChange,
} from './settingsLock'

/** A request may still reach the service this long after the phone gave it up. */
const LATE = 60_000
const NOTHING = { current: '', account: '', new: '', confirm: '' }
type Field = keyof typeof NOTHING

const FIELDS: Record<string, Field> = {
  settings_password_invalid: 'current',
  account_password_invalid: 'account',
  invalid_settings_password: 'new',
}

/** A display's passcode and its change. What is typed for it lives in the open page only. */
export function usePasscode(id: number) {
  /** A change without an answer, until a reading tells whether it has arrived. */
  let unanswered: { change: SettingsLockChange; until: number; hasRival: boolean } | null = null
  const mayArrive = () => unanswered !== null && Date.now() < unanswered.until

  const care = useDisplayCare(
    id,
    () => getSettingsLock(id),
    (known) => known.pending !== null || mayArrive(),
  )
  const lock = care.record
  const begin = latestWins()

  const typed = reactive({ ...NOTHING })
  const isDirty = computed(() => Object.values(typed).some(Boolean))
  /** By which of the two a change is proven. */
  const proof = ref<'current' | 'account'>('current')
  const underWay = ref<'save' | 'disable' | 'withdraw' | null>(null)
  const problem = shallowRef<{ text: string; field?: Field } | null>(null)
  /** The display has moved on since something was typed. */
  const hasMoved = ref(false)
  /** One of two passcodes without an answer has arrived. */
  const isEither = ref(false)

  const isOpen = computed(() => !!lock.value?.supported && !hasMerchantPending(lock.value))
  const isProven = computed(() => !!lock.value && needsProof(lock.value))
  /** Until then no passcode is checked. It counts as it was when the display was read. */
  const lockout = computed(() => lock.value && lockedUntil(lock.value, Date.now()))

  function forget(): void {
    Object.assign(typed, NOTHING)
    unanswered = null
  }
  forgetOnPageHide(forget)

  function finish(hasRival = false): void {
    isEither.value = hasRival
    forget()
    proof.value = 'current'
    problem.value = null
    if (!hasRival) showToast(t('lock.submitted'))
  }

  // At once, so that whoever takes a state over knows what followed from it.
  const sync = { flush: 'sync' } as const
  watch(
    lock,
    (known, before) => {
      if (known && unanswered && hasArrived(unanswered.change, known)) finish(unanswered.hasRival)
      else if (known && before && isDirty.value && !isSameLock(known, before)) hasMoved.value = true
    },
    sync,
  )
  watch(isDirty, (is) => is || (hasMoved.value = false), sync)
  // Input that nobody sees would hold up whoever leaves.
  watch(
    isOpen,
    () => {
      Object.assign(typed, NOTHING)
      problem.value = null
    },
    sync,
  )

  function tell(code: string, field = FIELDS[code], until = ''): void {
    problem.value = { text: lockErrorText(code, until), field }
  }

  /** Shows what a refusal tells of the display, else reads it. */
  function takeFrom(error: unknown): void {
    const known = readSettingsLock(maintenanceErrorData(error).status, id)
    if (known) care.take(known)
    else void care.refresh()
  }

  async function run(
    action: NonNullable<typeof underWay.value>,
    call: () => Promise<{ data: SettingsLock }>,
    done: () => void,
    fail: (error: unknown) => void,
  ): Promise<void> {
    if (underWay.value) return
    const isHere = begin()
    underWay.value = action
    problem.value = null
    try {
      const { data } = await call()
      if (!isHere()) return
      done()
      care.take(data)
    } catch (error) {
      if (isHere()) fail(error)
    } finally {
      underWay.value = null
    }
  }

  async function send(action: 'save' | 'disable', enabled: boolean, password?: string): Promise<void> {
    if (!lock.value) return
    const asked: SettingsLockChange = { enabled, password, expectedRevision: lock.value.revision }
    const proofs = {
      current: { currentPassword: typed.current },
      account: { accountPassword: typed.account },
    }
    const change = isProven.value ? { ...asked, ...proofs[proof.value] } : asked
    // Should an earlier one with another passcode arrive now, this one has not.
    const earlier = mayArrive() ? unanswered : null
    const isOther = earlier?.change.password !== password
    const hasRival = earlier !== null && (isOther ? earlier.change.enabled && enabled : earlier.hasRival)
    if (isOther) unanswered = null

    await run(
      action,
      () => updateSettingsLock(id, change),
      finish,
      (error) => {
        const code = isUnclear(error) ? 'network' : maintenanceErrorCode(error)
        if (code === 'network') unanswered = { change: asked, until: Date.now() + LATE, hasRival }
        const awaited = unanswered
        typed.current = typed.account = ''
        takeFrom(error)
        hasMoved.value = false
        const hasSinceArrived = awaited !== null && unanswered === null
        const isTold = code === 'settings_locked' && lockout.value !== null
        if (!hasSinceArrived && !isTold)
          tell(code, undefined, asText(maintenanceErrorData(error).lockedUntil))
      },
    )
  }

  function isProofMissing(): boolean {
    if (!isProven.value || typed[proof.value]) return false
    tell(proof.value === 'current' ? 'currentRequired' : 'accountRequired', proof.value)
    return true
  }

  function save(): void {
    const wrong = newPasscodeProblem(typed.new, typed.confirm)
    if (wrong) tell(wrong.code, wrong.field)
    else if (!isProofMissing()) void send('save', true, typed.new)
  }

  async function withdraw(): Promise<void> {
    const { revision } = lock.value ?? {}
    if (revision === undefined) return
    const tellDone = () => {
      isEither.value = false
      showToast(t('lock.withdrawn'))
    }
    await run(
      'withdraw',
      () => withdrawPendingSettingsLock(id, revision),
      tellDone,
      (error) => {
        takeFrom(error)
        // Else the display has confirmed it, and there is nothing left to withdraw.
        if (lock.value && hasMerchantPending(lock.value)) tell(maintenanceErrorCode(error))
      },
    )
  }

  return {
    care,
    lock,
    typed,
    isDirty,
    proof,
    underWay,
    problem,
    hasMoved,
    isEither,
    isOpen,
    isProven,
    lockout,
    isProofMissing,
    save,
    async disable(): Promise<void> {
      // The question before it takes its time, in which the display may have moved on.
      if (isOpen.value && !isProofMissing()) await send('disable', false)
    },
    withdraw,
    switchProof(): void {
      proof.value = proof.value === 'current' ? 'account' : 'current'
      typed.current = typed.account = ''
      problem.value = null
    },
  }
}

export type Passcode = ReturnType<typeof usePasscode>
