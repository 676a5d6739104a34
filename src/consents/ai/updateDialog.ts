import { t } from '@/core/messages/catalog'

let open: Promise<void> | null = null

/** Tells that the service requires a newer notice than this app can show. Everybody waits for the same dialog. */
export function showAIConsentUpdateDialog(): Promise<void> {
  open ??= show().finally(() => (open = null))
  return open
}

export function isAIConsentUpdateDialogOpen(): boolean {
  return open !== null
}

async function show(): Promise<void> {
  try {
    const { openKitDialog } = await import('@/ui/dialog/kitDialog')
    await openKitDialog({
      title: t('aiConsent.updateTitle'),
      message: t('aiConsent.updateBody'),
      confirmText: t('aiConsent.updateOk'),
    })
  } catch {
    // The request is refused all the same; the next one tells again.
  }
}
