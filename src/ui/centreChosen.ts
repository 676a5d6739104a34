import { isCalm } from './gestures/isCalm'

const CHOSEN = '[aria-pressed="true"], [aria-selected="true"], :checked'

/** What is chosen may lie beyond the edge of a strip. The page stays where it is. */
export function centreChosen(strip: HTMLElement, behavior: 'smooth' | 'instant'): void {
  const found = strip.querySelector(CHOSEN)
  const chosen = found?.closest('label') ?? found
  if (!chosen || strip.scrollWidth <= strip.clientWidth) return
  const entry = chosen.getBoundingClientRect()
  const frame = strip.getBoundingClientRect()
  const left = entry.left + entry.width / 2 - frame.left - frame.width / 2
  strip.scrollBy({ left, behavior: isCalm() ? 'instant' : behavior })
}
