/** Shows a page over the app, which stays as it is below. Rejects when the phone has no browser for it. */
export async function openInAppBrowser(url: string): Promise<void> {
  const { Browser } = await import('@capacitor/browser')
  await Browser.open({ url })
}
