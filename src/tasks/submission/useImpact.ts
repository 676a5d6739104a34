import { ref, shallowRef } from 'vue'
import type { ImpactView } from '../impact/impactView'
import type { PendingChange } from './pendingChange'

/** What the merchant is asked to confirm: what it does to the display, and exactly what is sent then. */
export interface Question {
  change: Omit<PendingChange, 'deviceId' | 'returnTo' | 'legacyKey'> & { kind: 'task' | 'insert' }
  view: ImpactView
  /** Why it is asked again. */
  notice?: string
  /** What is different since it was asked last. */
  diff?: readonly string[]
}

export function useImpact() {
  const isShown = ref(false)
  const question = shallowRef<Question | null>(null)
  /** Why the service refused it. */
  const refusal = ref('')

  function ask(next: Question): void {
    question.value = next
    refusal.value = ''
    isShown.value = true
  }

  return { isShown, question, refusal, ask }
}
