import { t, type Translate } from '@/core/messages/catalog'
import { hasClientErrorCode, refusalText } from '../changes/outcome'

/** Without a clear answer the task may have changed all the same: it must be read again. */
export function actionFailure(error: unknown, refused: Parameters<Translate>[0]) {
  const words = refusalText(error)
  const isCertain = words !== '' || hasClientErrorCode(error)
  return { isCertain, text: words || t(isCertain ? refused : 'td.unconfirmed') }
}
