import { onScopeDispose, ref, shallowRef } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { createBindingAttempt, deleteBindingAttempt } from '../api'

/** The service forgets an attempt a little later than this. */
export const BINDING_ATTEMPT_MAX_AGE = 150_000

interface HeldAttempt {
  id: string
  startedAt: number
}

/**
 * The pairing that the service holds for a display while the merchant fills in its details. At most one is held,
 * and none is left behind. Binding works without one, so none of its failures matters.
 */
export function useBindingAttempt() {
  const begin = latestWins()
  const held = shallowRef<HeldAttempt | null>(null)
  /** What the display itself shows about it. */
  const terminalNote = ref<'' | 'pending' | 'failed'>('')

  async function startBindingAttempt(code: string): Promise<void> {
    const isCurrent = begin()
    const answer = await createBindingAttempt(code).catch(() => null)
    if (!answer) return
    const { attemptId: id, terminalSupported } = answer.data
    if (!isCurrent()) return discard(id)
    held.value = { id, startedAt: Date.now() }
    terminalNote.value = terminalSupported ? 'pending' : ''
  }

  function dropBindingAttempt(): void {
    begin()
    if (held.value) discard(held.value.id)
    held.value = null
    terminalNote.value = ''
  }

  async function renewBindingAttempt(code: string): Promise<void> {
    if (held.value && Date.now() - held.value.startedAt <= BINDING_ATTEMPT_MAX_AGE) return
    dropBindingAttempt()
    await startBindingAttempt(code)
  }

  /** The service is done with the attempt, whichever way the bind went. Only a clear failure stands on the display. */
  function endBindingAttempt(outcome: 'bound' | 'failed' | 'unclear'): void {
    if (!held.value) return
    terminalNote.value = outcome === 'failed' && terminalNote.value ? 'failed' : ''
    held.value = null
  }

  onScopeDispose(dropBindingAttempt)

  return {
    held,
    terminalNote,
    startBindingAttempt,
    dropBindingAttempt,
    renewBindingAttempt,
    endBindingAttempt,
  }
}

function discard(id: string): void {
  deleteBindingAttempt(id).catch(() => {})
}
