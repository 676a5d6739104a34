/*
 * Plays the system around the app: its methods emit what a phone would report, and the plugin
 * calls leave their traces in the same object, where the console and tests read them.
 */
import { definePlugin, emit } from './bridge'

/** Back button, leaving and coming back, and the browser inside the app. */
export const lifecycle = {
  exited: false,
  openedPages: [] as string[],
  back(): void {
    // The state is null until something sets one for this page, which counts as no way back.
    const state = history.state as { back?: unknown } | null
    emit('App', 'backButton', { canGoBack: Boolean(state?.back) })
  },
  pause(): void {
    emit('App', 'appStateChange', { isActive: false })
    emit('App', 'pause')
  },
  resume(): void {
    emit('App', 'appStateChange', { isActive: true })
    emit('App', 'resume')
  },
}

definePlugin('App', {
  exitApp: () => void (lifecycle.exited = true),
  minimizeApp: () => void lifecycle.pause(),
  getInfo: () => ({ name: 'Sovella', id: 'com.example.sovella', build: '11200', version: '1.12.0' }),
  getState: () => ({ isActive: true }),
  getLaunchUrl: () => undefined,
})

definePlugin('InAppBrowser', {
  openInWebView: ({ url }: { url: string }) => void lifecycle.openedPages.push(url),
  close: () => emit('InAppBrowser', 'browserClosed'),
})
