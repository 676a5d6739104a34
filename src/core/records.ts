/** What values from outside are: the service's, the phone's storage and the address bar's. */

export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** The record, or an empty one for anything else. */
export function asRecord(value: unknown): Record<string, unknown> {
  return isRecord(value) ? value : {}
}

/** The text, or the empty one for anything else. */
export function asText(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

/** The number, also where it came as its text. */
export function asNumber(value: unknown, otherwise = 0): number {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : otherwise
}

/** The value, when it is one of these. */
export function oneOf<T extends string>(values: readonly T[], given: unknown): T | undefined {
  return values.find((value) => value === given)
}

/** The texts of a list that say something; anything but a list has none. */
export function asTexts(value: unknown): string[] {
  return Array.isArray(value)
    ? value.filter((entry): entry is string => typeof entry === 'string' && entry.trim() !== '')
    : []
}

/** A record as it came: whoever needs a field of it looks whether that is there. */
export function readAsIs<T>(value: unknown): T | null {
  return isRecord(value) ? (value as T) : null
}

export function isId(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) > 0
}

/** A record that the service can be asked about. Whatever else it lacks counts as empty. */
export function hasId(value: unknown): value is { id: number } {
  return isRecord(value) && isId(value.id)
}

/** Some records and lists arrive as such or as their JSON text. A text that is no JSON reads as null. */
export function fromJson(value: unknown): unknown {
  if (typeof value !== 'string') return value
  try {
    return JSON.parse(value)
  } catch {
    return null
  }
}

/** The entries of a list that read; anything but a list has none. */
export function readEach<T>(list: unknown, read: (entry: unknown) => T | null): T[] {
  return Array.isArray(list) ? list.map((entry) => read(entry)).filter((entry) => entry !== null) : []
}

/** A copy that shares nothing with the original and holds plain values only, none of them reactive. */
export function plainCopy<T extends object>(value: T): T {
  return JSON.parse(JSON.stringify(value)) as T
}
