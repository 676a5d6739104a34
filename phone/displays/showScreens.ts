import { bluetooth } from '../bluetooth'
import { findDisplays, onDisplaysChange, wakeDisplays } from './nearby'

const SLOW = 25_000
const usualPace = bluetooth.displays.pace

/** Keeps the page with the displays' screens up to date, and does what somebody asks for there. */
export function showScreens(): void {
  const channel = new BroadcastChannel('phone.displays')
  const { displays } = bluetooth

  const show = () =>
    channel.postMessage({
      screens: bluetooth.screens(),
      on: bluetooth.on,
      isAllowed: bluetooth.permission === 'granted',
      isSlow: displays.pace >= SLOW,
      nextRefusal: displays.nextRefusal,
    })

  const settings: Record<string, (value: unknown) => void> = {
    on: (value) => (bluetooth.on = value === true),
    isAllowed: (value) => (bluetooth.permission = value === true ? 'granted' : 'denied'),
    isSlow: (value) => (displays.pace = value === true ? SLOW : usualPace),
    nextRefusal: (value) => (displays.nextRefusal = String(value)),
  }
  const calls: Record<string, () => unknown> = {
    show: findDisplays,
    dropLink: bluetooth.dropLink,
    resetDisplays: async () => {
      await bluetooth.resetDisplays()
      await findDisplays()
    },
  }

  channel.onmessage = async ({ data }: MessageEvent<{ set?: string; value?: unknown; call?: string }>) => {
    // The app in another tab tells the same page about its displays.
    if (!data.set && !data.call) return
    settings[data.set ?? '']?.(data.value)
    await calls[data.call ?? '']?.()
    show()
  }
  onDisplaysChange(show)
  wakeDisplays()
}
