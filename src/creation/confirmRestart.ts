import { t } from '@/core/messages/catalog'
import { useConfirmSheet } from '@/ui/sheets/confirm'

/** Asks before an unfinished work gives way to a new one. */
export function confirmRestart(): Promise<boolean> {
  return useConfirmSheet({
    title: t('tplForm.restartTitle'),
    message: t('tplForm.restartHint'),
    cancelText: t('creatorFlow.keepEditing'),
    confirmText: t('tplForm.discard'),
    danger: true,
  })
}
