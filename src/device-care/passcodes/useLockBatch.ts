import { computed, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import type { Device } from '@/core/api/devices'
import { sendOrFind } from '@/core/async/applyChange'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { asText } from '@/core/records'
import { isUnclear, maintenanceErrorCode, maintenanceErrorData } from '../refusals'
import { noteSilence } from '../silence'
import type { CareRow } from '../useCareList'
import { getSettingsLock, updateSettingsLock } from './api'
import { lockErrorText } from './lockErrorText'
import { newPasscodeProblem } from './newPasscode'
import {
  hasArrived,
  hasMerchantPending,
  lockedUntil,
  needsProof,
  readSettingsLock,
  type SettingsLock,
  type SettingsLockChange,
} from './settingsLock'

interface Outcome {
  /** "retry": its passcode was wrong. "blocked": nothing that is typed here can help. */
  state: 'idle' | 'sending' | 'done' | 'retry' | 'locked' | 'blocked' | 'unknown'
  /** The name of what stands in the way. */
  error: string
  /** With "locked": when the next passcode is checked, if anybody knows. */
  until: string | null
}

export interface BatchItem extends Outcome {
  readonly id: number
  readonly device: Device
  /** As it was when the display was chosen. */
  readonly lock: SettingsLock
  /** The passcode that it has now, as typed. */
  current: string
  /** It was to be sent without that. */
  isMissing: boolean
}

/** A browser's timer cannot wait longer. */
const LONGEST_WAIT = 2_147_000_000

const outcome = (state: Outcome['state'], error = '', until: string | null = null): Outcome => ({
  state,
  error,
  until,
})

function firstOutcome(lock: SettingsLock): Outcome {
  if (hasMerchantPending(lock)) return outcome('blocked', 'settings_pending')
  const until = needsProof(lock) && lockedUntil(lock, Date.now())
  return until ? outcome('locked', 'settings_locked', until) : outcome('idle')
}

/** What became of a change that had no answer; null when it has not arrived. */
async function findOutcome(id: number, change: SettingsLockChange): Promise<Outcome | null> {
  try {
    const { data: lock } = await getSettingsLock(id)
    if (hasArrived(change, lock)) return outcome('done')
    return lock.revision === change.expectedRevision ? null : outcome('blocked', 'settings_changed')
  } catch (error) {
    return isUnclear(error) ? outcome('unknown', 'network') : outcome('blocked', maintenanceErrorCode(error))
  }
}

async function send(
  id: number,
  change: SettingsLockChange,
  isRepeat: boolean,
  looksTwice: boolean,
): Promise<Outcome> {
  const found = isRepeat && (await findOutcome(id, change))
  if (found) return found
  let mayStand = isRepeat
  try {
    await sendOrFind<unknown>(
      () =>
        updateSettingsLock(id, change).catch((error: unknown) => {
          mayStand ||= isUnclear(error)
          throw error
        }),
      // What a refused first try finds there is somebody else's.
      async () => (mayStand && hasArrived(change, (await getSettingsLock(id)).data)) || null,
      looksTwice,
    )
    return outcome('done')
  } catch (error) {
    if (isUnclear(error)) return outcome('unknown', 'network')
    const code = maintenanceErrorCode(error)
    const { status, lockedUntil: until } = maintenanceErrorData(error)
    const lock = readSettingsLock(status, id)
    if (code === 'settings_locked')
      return outcome('locked', code, asText(until) || (lock?.lockedUntil ?? null))
    return outcome(code === 'settings_password_invalid' ? 'retry' : 'blocked', code)
  }
}

/** One new passcode for several displays, which get it one after another and each once. */
export function useLockBatch(rows: readonly CareRow<SettingsLock>[], onDone: (id: number) => void) {
  const begin = latestWins()
  const items = reactive(
    rows.map(({ id, device, state: lock }): BatchItem => {
      return { id, device, lock, current: '', isMissing: false, ...firstOutcome(lock) }
    }),
  )
  const typed = reactive({ new: '', confirm: '' })
  const phase = ref<'editing' | 'submitting' | 'partial' | 'finished'>('editing')
  /** `field` is the one to mend. */
  const problem = shallowRef<{ text: string; field: string } | null>(null)
  const hasMissing = computed(() => items.some(({ isMissing }) => isMissing))
  watch([typed, hasMissing], () => {
    if (!hasMissing.value) problem.value = null
  })

  const now = ref(0)
  let timer: ReturnType<typeof setTimeout> | undefined
  /** A display that was locked out can be sent again as soon as that is over. */
  function look(): void {
    clearTimeout(timer)
    now.value = Date.now()
    const ends = items.map(({ until }) => Date.parse(until ?? '')).filter((end) => end > now.value)
    if (ends.length) timer = setTimeout(look, Math.min(Math.min(...ends) - now.value + 500, LONGEST_WAIT))
  }
  look()
  onScopeDispose(() => clearTimeout(timer))

  const isSendable = ({ state, until }: BatchItem) =>
    ['idle', 'retry', 'unknown'].includes(state) ||
    (state === 'locked' && !(Date.parse(until ?? '') > now.value))
  const sendable = computed(() => items.filter(isSendable))
  const done = computed(() => items.filter(({ state }) => state === 'done').length)
  /** All get the same, and one may have it without anybody knowing. */
  const isFixed = computed(() => items.some(({ state }) => state === 'done' || state === 'unknown'))
  const hasInput = computed(() =>
    [typed.new, typed.confirm, ...items.map(({ current }) => current)].some(Boolean),
  )

  function forget(): void {
    typed.new = typed.confirm = ''
    for (const item of items) item.current = ''
  }

  function findProblem(due: readonly BatchItem[]) {
    const wrong = newPasscodeProblem(typed.new, typed.confirm)
    if (wrong) return { text: lockErrorText(wrong.code), field: wrong.field }
    for (const item of items) item.isMissing = due.includes(item) && needsProof(item.lock) && !item.current
    const missing = items.find(({ isMissing }) => isMissing)
    return missing ? { text: t('lock.batch.currentMissing'), field: `${missing.id}` } : null
  }

  async function submit(): Promise<void> {
    if (phase.value === 'submitting') return
    look()
    const due = sendable.value
    problem.value = findProblem(due)
    if (problem.value || !due.length) return

    const isCurrent = begin()
    const isSilent = noteSilence()
    let isHeard = true
    phase.value = 'submitting'
    for (const item of due) {
      const isRepeat = item.state === 'unknown'
      item.state = 'sending'
      const change = {
        enabled: true,
        password: typed.new,
        expectedRevision: item.lock.revision,
        ...(needsProof(item.lock) ? { currentPassword: item.current } : {}),
      }
      const result = await send(item.id, change, isRepeat, isHeard)
      if (!isCurrent()) return
      Object.assign(item, result)
      isHeard = result.state !== 'unknown'
      // Only what may have to be sent once more as it is stays.
      if (isHeard) item.current = ''
      if (result.state === 'done') onDone(item.id)
      if (isSilent(isHeard)) break
    }
    phase.value = done.value === items.length ? 'finished' : 'partial'
    if (phase.value === 'finished') forget()
    look()
  }

  return {
    items,
    typed,
    phase,
    problem,
    sendable,
    done,
    isFixed,
    hasInput,
    isSendable,
    submit,
    forget,
    /** Nothing more is sent, and no answer counts. */
    stop(): void {
      begin()
      forget()
    },
  }
}
