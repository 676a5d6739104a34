import type { RouterScrollBehavior } from 'vue-router'

/** How long a page may take to read what it shows, in milliseconds. */
const PATIENCE = 8000
const TOUCHES = ['pointerdown', 'wheel', 'keydown'] as const

let stopFollowing = () => {}

/**
 * A page begins at its top, and one that the merchant comes back to where it was left. Such a page first reads what it
 * shows: it is followed while it grows, until the merchant takes over.
 */
export const scrollBehavior: RouterScrollBehavior = (to, from, left) => {
  const state = history.state as { staysInPlace?: boolean } | null
  if (!left && state?.staysInPlace && to.path === from.path) return false
  stopFollowing()
  if (left?.top) follow(left.top)
  return left ?? { left: 0, top: 0 }
}

function follow(top: number): void {
  const { style } = document.documentElement
  // The browser would hold on to whatever is in sight, and move away with it when something above grows.
  style.overflowAnchor = 'none'
  const growth = new ResizeObserver(() => window.scrollTo({ top }))
  const end = new AbortController()
  const timer = setTimeout(() => stopFollowing(), PATIENCE)
  stopFollowing = () => {
    growth.disconnect()
    end.abort()
    clearTimeout(timer)
    style.overflowAnchor = ''
  }
  growth.observe(document.body)
  for (const touch of TOUCHES) {
    window.addEventListener(touch, stopFollowing, { signal: end.signal, capture: true, passive: true })
  }
}
