/** Times are milliseconds since 1970; the app reads them as texts. */
export const SECOND = 1000
export const MINUTE = 60 * SECOND
export const HOUR = 60 * MINUTE
export const DAY = 24 * HOUR

export const isoTime = (time: number): string => new Date(time).toISOString()
