/** Times are milliseconds since 1970; the app reads them as texts. */
export const SECOND = 1000
export const MINUTE = 60 * SECOND
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

/** How far a time zone is ahead of UTC at some moment. */
function offsetOf(zone: string, moment: number): number {
  const fields = new Intl.DateTimeFormat('en-US', { timeZone: zone, timeZoneName: 'longOffset' })
  const name = fields.formatToParts(moment).find(({ type }) => type === 'timeZoneName')?.value ?? ''
  const [, sign = '+', hours = 0, minutes = 0] = /([+-])(\d\d):(\d\d)/.exec(name) ?? []
  return (Number(hours) * HOUR + Number(minutes) * MINUTE) * (sign === '-' ? -1 : 1)
}

/** The moment that a text like "2026-12-23 15:00:00" names in a time zone; NaN when either is not valid. */
export function momentIn(zone: string, text: string): number {
  const asUTC = /^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/.test(text) ? Date.parse(`${text.replace(' ', 'T')}Z`) : NaN
  if (Number.isNaN(asUTC)) return NaN
  try {
    // The second time with the offset of the moment itself, which a clock change may have moved.
    return asUTC - offsetOf(zone, asUTC - offsetOf(zone, asUTC))
  } catch {
    return NaN
  }
}

export const isoTime = (time: number): string => new Date(time).toISOString()
