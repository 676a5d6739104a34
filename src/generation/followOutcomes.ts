import { ref, watch } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'

/** Grows with everything that was being made and is there now, or has failed. */
export const outcomes = ref(0)

interface Place {
  /** A list may be out of sight on a page that is seen. */
  isShown?: () => boolean
  /** What is new comes in at the top, and must not move what somebody further down is looking at. */
  isAtTop?: () => boolean
}

const always = () => true

/**
 * For lists of what the AI makes: they are read whenever they come into sight, and again when something has been made
 * while somebody looks at them.
 */
export function followOutcomes(
  read: (isCurrent: () => boolean) => Promise<unknown>,
  { isShown = always, isAtTop = always }: Place = {},
): void {
  let isDue = false
  const refresh = pollWhileSeen(
    async (isCurrent) => {
      if (!isShown()) return
      isDue = !isAtTop()
      if (!isDue) await read(isCurrent)
    },
    0,
    () => false,
  )
  watch([isShown, outcomes], () => void refresh())
  watch(isAtTop, () => isDue && void refresh())
}
