import { onScopeDispose } from 'vue'

const PAUSE = 300

/** For what need not follow every letter: `act` runs once the typing has rested for a moment. */
export function whenTypingRests(act: () => unknown) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const cancel = () => clearTimeout(timer)
  onScopeDispose(cancel)
  return {
    /** To be called with each letter. */
    typed(): void {
      cancel()
      timer = setTimeout(act, PAUSE)
    },
    cancel,
  }
}
