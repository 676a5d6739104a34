/** The id under which the phone keeps this app. */
export async function installedAppId(): Promise<string> {
  const { App } = await import('@capacitor/app')
  return (await App.getInfo()).id
}

/** Calls back whenever the merchant returns to the app. */
export async function onAppResume(callback: () => void): Promise<void> {
  const { App } = await import('@capacitor/app')
  await App.addListener('resume', callback)
}
