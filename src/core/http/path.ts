/** Builds a service path; every value is encoded, so that no id can lead to another call. */
export function path(parts: TemplateStringsArray, ...values: (string | number)[]): string {
  return String.raw({ raw: parts }, ...values.map(encodeSegment))
}

// Dots are not encoded by encodeURIComponent, and ".." would climb to another path.
function encodeSegment(value: string | number): string {
  const text = encodeURIComponent(value)
  return /^\.+$/.test(text) ? text.replaceAll('.', '%252E') : text
}
