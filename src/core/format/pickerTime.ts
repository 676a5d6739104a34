const MINUTE = 60_000

/** The whole minute at or after this moment, as a native picker writes it: "YYYY-MM-DDTHH:mm" of the phone's clock. */
export function pickerTime(moment: number): string {
  const minute = Math.ceil(moment / MINUTE) * MINUTE
  const offset = new Date(minute).getTimezoneOffset() * MINUTE
  return new Date(minute - offset).toISOString().slice(0, 16)
}

/** The moment that a picker's text names, or NaN. No clock shows an hour that its change skips. */
export function pickedMoment(text: string): number {
  const moment = /^\d{4}-\d\d-\d\dT\d\d:\d\d$/.test(text) ? new Date(text).getTime() : NaN
  return Number.isNaN(moment) || pickerTime(moment) !== text ? NaN : moment
}
