import { isRefused, serviceErrorText } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'

/** A request may still reach the service after the phone gave it up. */
const SECOND_LOOK = 3000
const LONGEST_LOOK = 10_000

interface Change {
  send: () => Promise<unknown>
  /** Reads the record again and tells whether it shows the change. */
  isDone: () => Promise<boolean>
  /** For a refusal without words of the service's own. */
  refused: string
}

/**
 * Sends a change, and gives the answer. No answer is no failure, and a repeat may be refused just because the first try
 * got through: so after any failure `find` looks at what stands there, and gives null when that shows no change. Of many
 * changes in a row, only the first without an answer has to wait for the second look.
 */
export async function sendOrFind<Answer>(
  send: () => Promise<Answer>,
  find: () => Promise<Answer | null>,
  looksTwice = true,
): Promise<Answer> {
  try {
    return await send()
  } catch (error) {
    const look = () => find().catch(() => null)
    const mayBeLate = looksTwice && !isRefused(error)
    const looks = async () => (await look()) ?? (mayBeLate ? pause(SECOND_LOOK).then(look) : null)
    const found = (await Promise.race([looks(), pause(LONGEST_LOOK)])) ?? null
    if (found !== null) return found
    throw error
  }
}

/** What to tell of a change that `sendOrFind` did not bring about: only what the service has refused has failed. */
export function changeErrorText(error: unknown, refused: string): string {
  return isRefused(error) ? serviceErrorText(error) || refused : t('common.unconfirmed')
}

/**
 * For what changes or ends something that stands already, and does no harm when it is asked for twice. True once it is
 * done, else why not.
 */
export async function applyChange({ send, isDone, refused }: Change): Promise<true | string> {
  try {
    await sendOrFind<unknown>(send, async () => (await isDone()) || null)
    return true
  } catch (error) {
    return changeErrorText(error, refused)
  }
}

const pause = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time))
