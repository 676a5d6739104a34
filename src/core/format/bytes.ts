const UNITS = ['KB', 'MB', 'GB', 'TB']

/** "1.5 KB". The point stays a point in every language. */
export function formatBytes(bytes: number): string {
  if (bytes < 1024) return `${Math.round(bytes)} B`
  let value = bytes / 1024
  let unit = 0
  while (value >= 1024 && unit < UNITS.length - 1) {
    value /= 1024
    unit++
  }
  return `${value >= 100 ? Math.round(value) : value.toFixed(1)} ${UNITS[unit]}`
}

/** A size for a sentence of any direction: number and unit stay together and in order. */
export function sizeText(bytes: number): string {
  return `\u2066${formatBytes(bytes).replace(' ', '\u00a0')}\u2069`
}
