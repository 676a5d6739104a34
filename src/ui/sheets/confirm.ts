import { h } from 'vue'
import { t } from '@/core/messages/catalog'
import { askInSheet } from './askInSheet'
import UiConfirmSheet, { type UiConfirmSheetProps } from './UiConfirmSheet.vue'

/** Asks a yes-or-no question in a sheet of its own. True when the merchant confirmed, false however else it closed. */
export async function useConfirmSheet(question: UiConfirmSheetProps): Promise<boolean> {
  const isConfirmed = await askInSheet<true>((sheet, answer) =>
    h(UiConfirmSheet, { ...question, ...sheet, onConfirm: () => answer(true) }),
  )
  return isConfirmed ?? false
}

/** Asks before what was left unfinished gives way to something new. */
export function confirmRestart(): Promise<boolean> {
  return useConfirmSheet({
    title: t('tplForm.restartTitle'),
    message: t('tplForm.restartHint'),
    confirmText: t('u.discard'),
    cancelText: t('u.keepEditing'),
    danger: true,
  })
}

/** Asks before unsaved input is lost. True when it may be. */
export function confirmDiscard(): Promise<boolean> {
  return useConfirmSheet({
    title: t('u.unsavedTitle'),
    message: t('u.unsavedMsg'),
    confirmText: t('u.discard'),
    cancelText: t('u.keepEditing'),
    danger: true,
  })
}
