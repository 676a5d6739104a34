import { t } from '@/core/messages/catalog'

/** Shows a page over the app, which stays as it is below. Rejects when the phone has no browser for it. */
export async function openInAppBrowser(url: string): Promise<void> {
  const { DefaultWebViewOptions, InAppBrowser } = await import('@capacitor/inappbrowser')
  await InAppBrowser.openInWebView({
    url,
    options: {
      ...DefaultWebViewOptions,
      showURL: false,
      showNavigationButtons: false,
      closeButtonText: t('u.close'),
    },
  })
}
