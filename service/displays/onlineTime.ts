import type { Display } from './records'

/**
 * When a display has had a connection for so long since some moment: a way to let it take its time, and stand still while
 * it is offline. Infinity when it must come back first.
 */
export function afterOnline(
  { outages = [], offlineSince }: Display,
  since: number,
  duration: number,
): number {
  const current = offlineSince === null ? [] : [{ from: offlineSince, to: Infinity }]
  let at = since
  let left = duration
  for (const { from, to } of [...outages, ...current]) {
    if (to <= at) continue
    if (at + left <= from) break
    left -= Math.max(0, from - at)
    at = to
  }
  return at + left
}
