import { clientErrorText } from '@/core/http/clientErrorText'
import { isNonRetryableError } from '@/core/http/errors'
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
 * For what changes or ends something that stands already, and does no harm when it is asked for twice. True once it is
 * done, else why not. No answer is no failure, and a repeat may be refused just because the first try got through: so
 * after any failure, what stands there tells.
 */
export async function applyChange({ send, isDone, refused }: Change): Promise<true | string> {
  try {
    await send()
    return true
  } catch (error) {
    const isRefused = isNonRetryableError(error)
    const look = () => isDone().catch(() => false)
    const looks = async () => (await look()) || (!isRefused && (await pause(SECOND_LOOK), await look()))
    if (await Promise.race([looks(), pause(LONGEST_LOOK)])) return true
    return isRefused ? clientErrorText(error, refused) : t('common.unconfirmed')
  }
}

const pause = (time: number) => new Promise<void>((resolve) => setTimeout(resolve, time))
