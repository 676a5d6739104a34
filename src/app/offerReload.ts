import { t } from '@/core/messages/catalog'
import { useConfirmSheet } from '@/ui/sheets/confirm'

let isAsked = false

/** For a page of which a part never arrives. Unsaved work there is kept, or the browser asks about it. */
export async function offerReload(): Promise<void> {
  if (isAsked) return
  isAsked = true
  const question = { title: t('misc.partMissing'), message: t('misc.partMissingHint') }
  if (await useConfirmSheet({ ...question, confirmText: t('u.retry') })) location.reload()
}
