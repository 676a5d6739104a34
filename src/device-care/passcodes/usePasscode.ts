import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { showToast } from 'vant'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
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
  let unanswered: { change: SettingsLockChange; until: number } | null = null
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

  const isOpen = computed(() => !!lock.value?.supported && !hasMerchantPending(lock.value))
  const isProven = computed(() => !!lock.value && needsProof(lock.value))
  /** Until then no passcode is checked. It counts as it was when the display was read. */
  const lockout = computed(() => lock.value && lockedUntil(lock.value, Date.now()))

  function forget(): void {
    Object.assign(typed, NOTHING)
    unanswered = null
  }
  forgetOnPageHide(forget)

  function finish(): void {
    forget()
    proof.value = 'current'
    problem.value = null
    showToast(t('lock.submitted'))
  }

  // At once, so that whoever takes a state over knows what followed from it.
  const sync = { flush: 'sync' } as const
  watch(
    lock,
    (known, before) => {
      if (known && unanswered && hasArrived(unanswered.change, known)) finish()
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

  function tell(code: string, field = FIELDS[code]): void {
    problem.value = { text: lockErrorText(code), field }
  }

  /** Shows what a refusal tells of the display, else reads it. */
  function takeFrom(error: unknown): void {
    const known = readSettingsLock(maintenanceErrorData(error).status, id)
    if (known) care.take(known)
    else void care.refresh()
  }

  async function run(
    action: NonNullable<typeof underWay.value>,
    call: (known: SettingsLock) => Promise<{ data: SettingsLock }>,
    done: () => void,
    fail: (error: unknown, code: string) => void,
  ): Promise<void> {
    if (underWay.value || !lock.value) return
    const isHere = begin()
    underWay.value = action
    problem.value = null
    try {
      const { data } = await call(lock.value)
      if (!isHere()) return
      done()
      care.take(data)
    } catch (error) {
      if (isHere()) fail(error, maintenanceErrorCode(error))
    }
    underWay.value = null
  }

  function send(action: 'save' | 'disable', asked: Pick<SettingsLockChange, 'enabled' | 'password'>) {
    const proofs = {
      current: { currentPassword: typed.current },
      account: { accountPassword: typed.account },
    }
    let change: SettingsLockChange
    return run(
      action,
      ({ revision }) => {
        change = { ...asked, expectedRevision: revision, ...(isProven.value ? proofs[proof.value] : {}) }
        // Another passcode than the one that may still arrive.
        if (unanswered?.change.password !== change.password) unanswered = null
        return updateSettingsLock(id, change)
      },
      finish,
      (error, code) => {
        const { expectedRevision } = change
        if (isUnclear(error))
          unanswered = { change: { ...asked, expectedRevision }, until: Date.now() + LATE }
        const awaited = unanswered
        typed.current = typed.account = ''
        takeFrom(error)
        hasMoved.value = false
        const hasArrivedSince = awaited !== null && unanswered === null
        const isTold = code === 'settings_locked' && lockout.value !== null
        if (!hasArrivedSince && !isTold) tell(isUnclear(error) ? 'network' : code)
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
    else if (!isProofMissing()) void send('save', { enabled: true, password: typed.new })
  }

  function withdraw(): Promise<void> {
    return run(
      'withdraw',
      ({ revision }) => withdrawPendingSettingsLock(id, revision),
      () => showToast(t('lock.withdrawn')),
      (error, code) => {
        takeFrom(error)
        if (lock.value && hasMerchantPending(lock.value)) tell(code)
      },
    )
  }

  return {
    ...{ care, lock, typed, isDirty, proof, underWay, problem, hasMoved, isOpen, isProven, lockout },
    isProofMissing,
    save,
    disable: () => send('disable', { enabled: false }),
    withdraw,
    switchProof(): void {
      proof.value = proof.value === 'current' ? 'account' : 'current'
      typed.current = typed.account = ''
      problem.value = null
    },
  }
}

export type Passcode = ReturnType<typeof usePasscode>
