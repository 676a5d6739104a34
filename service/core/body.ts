import { MEDIA, mediaAddress, refuse, type Call } from './answers'
import type { Check } from './checks'

export async function readBody(c: Call): Promise<Fields> {
  try {
    const value: unknown = JSON.parse((await c.req.text()).replaceAll(mediaAddress(c), MEDIA) || '{}')
    if (typeof value === 'object' && value !== null && !Array.isArray(value)) return new Fields({ ...value })
  } catch {
    // Refused like any other body that is not a record.
  }
  return refuse(400, 'invalidRequest')
}

/** The fields of a record that may stand as JSON text; anything else has none. */
export function fieldsOf(value: unknown): Fields {
  if (typeof value !== 'string') return new Fields({ ...Object(value) })
  try {
    return new Fields({ ...Object(JSON.parse(value)) })
  } catch {
    return new Fields({})
  }
}

/** The fields of a body; each reader refuses the whole call when its field is not as it must be. */
export class Fields {
  constructor(private readonly values: Record<string, unknown>) {}

  /**
   * All of them at once: the call is refused when anything is missing, unknown or not as it must be. Some problems have
   * a reason that the app knows.
   */
  as<T>(right: Check, reasons: Readonly<Record<string, string>> = {}): T {
    const problem = right(this.values)
    return problem === null ? (this.values as T) : this.refuse(problem, reasons[problem])
  }

  has(name: string): boolean {
    return this.values[name] !== undefined && this.values[name] !== null
  }

  text(name: string, { min = 0, max = 500 } = {}): string {
    const value = this.values[name]
    if (typeof value !== 'string') return this.refuse(name)
    const length = [...value].length
    return length >= min && length <= max ? value : this.refuse(name)
  }

  choice<T extends string | boolean>(name: string, choices: readonly T[]): T {
    return choices.find((choice) => choice === this.values[name]) ?? this.refuse(name)
  }

  integer(name: string, { min = 0, max = Number.MAX_SAFE_INTEGER } = {}): number {
    const value = this.values[name]
    return Number.isInteger(value) && Number(value) >= min && Number(value) <= max
      ? Number(value)
      : this.refuse(name)
  }

  raw(name: string): unknown {
    return this.values[name]
  }

  record(name: string): Fields {
    return fieldsOf(this.values[name])
  }

  /** The entries that are records; a missing list is an empty one. */
  records(name: string): Fields[] {
    const value = this.values[name]
    return (Array.isArray(value) ? value : []).map(fieldsOf)
  }

  /** The entries that are texts; a missing list is an empty one. */
  texts(name: string): string[] {
    const value = this.values[name]
    return (Array.isArray(value) ? value : []).filter((entry): entry is string => typeof entry === 'string')
  }

  /** The text, or the empty text when there is none. */
  words(name: string): string {
    const value = this.values[name]
    return typeof value === 'string' ? value.trim() : ''
  }

  private refuse(field: string, reason = 'invalid_field'): never {
    return refuse(400, 'invalidRequest', { reason, field })
  }
}
