import { t } from '@/core/messages/catalog'
import { formErrorText, tooFrequentError, type WaitKey } from './formError'

/** A button's text: the wait as long as there is one, then what the button does. */
export function waitLabel(countdown: number, waitKey: WaitKey, key: string): string {
  return countdown > 0 ? formErrorText(tooFrequentError(waitKey, countdown)) : t(key)
}
