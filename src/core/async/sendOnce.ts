import { shallowRef } from 'vue'
import { isClientError, isNonRetryableError, isUnread } from '@/core/http/errors'
import type { StoredRecord } from '@/core/storage/storedRecord'

/** A request may still reach the service this long after the phone gave it up. */
const LATE = 60_000
/** Before a call without an id is repeated, the failed try gets this long to arrive. */
const ARRIVAL = 5000
/** A page that was closed meanwhile cannot tell when its request ended. */
const LONGEST_TRY = 30_000

/** All that it takes to send the same once more, its request id among it. Passwords and codes are never kept. */
export interface Attempt {
  /** When "not found" begins to mean "not done", in ms. */
  certainFrom?: number
}

export type Outcome<Kept, Answer> =
  /** `sent` may be older than what was to be sent just now. */
  | { kind: 'done'; answer: Answer; sent: Kept }
  /** Nothing was done. */
  | { kind: 'refused'; error: unknown }
  /** It may be done, or still be on its way: only the same may be sent again. */
  | { kind: 'unknown'; error?: unknown }

interface Rules<Kept extends Attempt, Answer> {
  /** Where it is kept for whoever is signed in, from before it is sent until its outcome is known. */
  record: StoredRecord<Kept>
  /** Null for an answer that says success without what the app needs to go on. */
  send: (kept: Kept) => Promise<Answer | null>
  /** Asks the service what became of it; null when it knows nothing of it. */
  find?: (kept: Kept) => Promise<Answer | null>
  /** The call carries no request id: the service is asked what it has after each unclear try, and again before the next. */
  hasNoId?: boolean
  /**
   * What the service refuses once it refuses whenever it comes. A first try that it does not know after a refused
   * repeat is then not waited for, so that the merchant can put right what was wrong.
   */
  refusesAlike?: boolean
  /** The service has read the request and said no. */
  isRefusal?: (error: unknown) => boolean
}

/**
 * For what must not be made or paid twice. While nobody knows what became of the first attempt, every further one
 * sends exactly the same, whatever the merchant has typed since.
 */
export function sendOnce<Kept extends Attempt, Answer>({
  record,
  send,
  find,
  hasNoId = false,
  refusesAlike = false,
  isRefusal = isNonRetryableError,
}: Rules<Kept, Answer>) {
  /** What was sent without a known outcome. */
  const open = shallowRef(record.read())
  let running: Promise<Outcome<Kept, Answer>> | undefined
  /** When the last try ended, as far as this page can tell. */
  let lastTry = Date.now()

  function keep(attempt: Kept, certainFrom: number | undefined): void {
    open.value = { ...attempt, certainFrom }
    record.write(open.value)
  }

  /** Its outcome is known, or the merchant has settled it. */
  function settle(): void {
    record.remove()
    open.value = null
  }

  function done(answer: Answer, sent: Kept): Outcome<Kept, Answer> {
    settle()
    return { kind: 'done', answer, sent }
  }

  async function leaveOpen(kept: Kept, error?: unknown): Promise<Outcome<Kept, Answer>> {
    lastTry = Date.now()
    keep(kept, lastTry + LATE)
    const found = hasNoId ? await ask() : null
    return found?.kind === 'done' ? found : { kind: 'unknown', error }
  }

  async function attempt(fresh: Kept): Promise<Outcome<Kept, Answer>> {
    // Another window may have sent it.
    const earlier = record.read()
    const kept = earlier ?? fresh
    if (earlier && hasNoId) {
      open.value = earlier
      // The phone's clock may have been put back meanwhile.
      const left = Math.min(lastTry + ARRIVAL - Date.now(), ARRIVAL)
      await new Promise((resolve) => setTimeout(resolve, left))
      const found = await ask()
      if (found.kind === 'done' || found.error) return found
    }
    keep(kept, Date.now() + LONGEST_TRY + LATE)
    try {
      const answer = await send(kept)
      return answer === null ? await leaveOpen(kept) : done(answer, kept)
    } catch (error) {
      if (!isRefusal(error)) return leaveOpen(kept, error)
      if (earlier) {
        // This one was answered, and says nothing about the first.
        keep(kept, earlier.certainFrom)
        if (isUnread(error)) return { kind: 'unknown', error }
        const found = find && (await ask())
        if (found?.kind === 'done') return found
        if (found?.kind === 'unknown' && (found.error || !refusesAlike)) return { kind: 'unknown', error }
      } else if (hasNoId && !isClientError(error)) {
        // In a code of its own, the service may tell of trouble that came after it was done.
        const found = await ask()
        if (found.kind === 'done') return found
      }
      settle()
      return { kind: 'refused', error }
    }
  }

  /** Sends it, or once more what is still open. A second call meanwhile waits for the first. */
  function submit(fresh: Kept): Promise<Outcome<Kept, Answer>> {
    running ??= attempt(fresh).finally(() => (running = undefined))
    return running
  }

  /** Whether what the service does not know yet may still reach it. */
  const mayBeLate = () => Date.now() < (open.value?.certainFrom ?? 0)

  /** What became of the open one, without sending anything. "Refused" stands for: it was not done. */
  async function ask(): Promise<Outcome<Kept, Answer>> {
    const kept = open.value
    if (!kept || !find) return { kind: 'unknown' }
    try {
      const isCertain = !mayBeLate()
      const answer = await find(kept)
      if (answer !== null) return done(answer, kept)
      return isCertain ? { kind: 'refused', error: null } : { kind: 'unknown' }
    } catch (error) {
      return { kind: 'unknown', error }
    }
  }

  return { open, submit, ask, mayBeLate, settle }
}

export type SendOnce<Kept extends Attempt, Answer> = ReturnType<typeof sendOnce<Kept, Answer>>
