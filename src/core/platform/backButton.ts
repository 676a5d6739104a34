import type { Router } from 'vue-router'
import { previousEntry } from '@/core/navigation/previousEntry'
import { isNativePlatform } from './platform'

const holds = new Set<symbol>()

/** Switches the phone's back button off, for a dialog that must not be left. Call the result to let go. */
export function holdBack(): () => void {
  const hold = Symbol('back')
  holds.add(hold)
  return () => void holds.delete(hold)
}

export function isBackHeld(): boolean {
  return holds.size > 0
}

function topVisibleLayer(selector: string): HTMLElement | null {
  let top: HTMLElement | null = null
  let highest = -Infinity
  for (const layer of document.querySelectorAll<HTMLElement>(selector)) {
    const { display, zIndex } = getComputedStyle(layer)
    const level = Number(zIndex) || 0
    if (display === 'none' || level < highest) continue
    top = layer
    highest = level
  }
  return top
}

/** The page's own back button. With several, the last one stands on top. */
export function lastVisibleAppBack(): HTMLElement | null {
  const marked = Array.from(document.querySelectorAll<HTMLElement>('[data-app-back]'))
  return marked.findLast((element) => element.getClientRects().length > 0) ?? null
}

/** Closes what lies over the page. True when something took the press, even if it stays open. */
export function dismissTopLayer(): boolean {
  const escape = new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true })
  const wasTaken = !(document.activeElement ?? document.body).dispatchEvent(escape)
  if (wasTaken) return true

  const dialog = topVisibleLayer('.van-dialog')
  if (dialog) {
    dialog.querySelector<HTMLElement>('.van-dialog__cancel')?.click()
    return true
  }
  const overlay = topVisibleLayer('.van-overlay')
  overlay?.click()
  return overlay !== null
}

function pressBack(router: Router, canGoBack: boolean, leaveApp: () => void): void {
  if (isBackHeld() || dismissTopLayer()) return

  const pageBack = lastVisibleAppBack()
  if (pageBack) {
    pageBack.click()
    return
  }
  const page = router.currentRoute.value.name
  const isBeforeSignIn = page === 'welcome' || page === 'login'
  // The web view would also go back to the pages before sign-in, and those only lead here again.
  const hasPrevious = canGoBack && previousEntry() !== null
  if (isBeforeSignIn) leaveApp()
  else if (hasPrevious) router.back()
  else if (page === 'home') leaveApp()
  else void router.replace('/')
}

/** Gives Android's back button its meaning in the app. */
export async function installBackButtonHandler(router: Router): Promise<void> {
  if (!isNativePlatform()) return
  try {
    const { App } = await import('@capacitor/app')
    await App.addListener('backButton', ({ canGoBack }) => {
      pressBack(router, canGoBack, () => void App.exitApp())
    })
  } catch {
    // The system's own back button then works as in any other app.
  }
}
