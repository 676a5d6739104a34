/** Closes the Android app. iOS lets no app close itself. */
export async function exitApp(): Promise<void> {
  const { App } = await import('@capacitor/app')
  await App.exitApp()
}
