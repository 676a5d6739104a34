import { afterPaint } from '@/core/async/afterPaint'

/** After an action whose button has gone, the keyboard and whoever listens go on from here. */
export async function keepFocus(place: HTMLElement | null): Promise<void> {
  // What was hidden while the work was read again takes no focus before.
  await afterPaint()
  if (document.activeElement === document.body) place?.focus({ preventScroll: true })
}
