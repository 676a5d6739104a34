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

/** A place's name, like "Asia/Hong_Kong", or "UTC". */
export function isTimeZone(name: string): boolean {
  try {
    return /^[A-Z]/.test(name) && Boolean(new Intl.DateTimeFormat('en-US', { timeZone: name }))
  } catch {
    return false
  }
}

/** The moment that a text like "2026-12-23 15:00:00" names in a time zone; NaN when no clock there shows it. */
export function momentIn(zone: string, text: string): number {
  const written = text.replace(' ', 'T')
  const asUTC = Date.parse(`${written}Z`)
  if (Number.isNaN(asUTC) || isoTime(asUTC) !== `${written}.000Z`) return NaN
  // The second time with the offset of the moment itself, which a clock change may have moved.
  const moment = asUTC - offsetOf(zone, asUTC - offsetOf(zone, asUTC))
  return moment + offsetOf(zone, moment) === asUTC ? moment : NaN
}

export const isoTime = (time: number): string => new Date(time).toISOString()
