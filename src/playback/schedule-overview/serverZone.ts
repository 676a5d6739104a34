/** The service's time zone in words, where the phone's clock tells another time; else empty. */
export function serverZone(utcOffsetMinutes: number, now: number): string {
  const phoneOffset = -new Date(now).getTimezoneOffset()
  if (utcOffsetMinutes === phoneOffset) return ''
  const distance = Math.abs(utcOffsetMinutes)
  const minutes = distance % 60
  const sign = utcOffsetMinutes < 0 ? '-' : '+'
  return `UTC${sign}${Math.floor(distance / 60)}${minutes ? `:${String(minutes).padStart(2, '0')}` : ''}`
}
