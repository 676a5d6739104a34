import type { Context } from 'hono'
import type { LocaleCode } from '@/core/messages/catalog'
import { messages, type MessageKey } from './messages'
import type { Account, Session } from '../account/records'
import type { World } from './world'

export interface ServiceEnv {
  Variables: { world: World; account: Account; session: Session }
}
export type Call = Context<ServiceEnv>

type Details = Record<string, unknown> | null

/** Thrown by a route that refuses a call; the app of the service turns it into an answer. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    readonly text: MessageKey,
    readonly details: Details,
    readonly status: number,
  ) {
    super(text)
  }
}

/** A refusal is HTTP 200 with a code of its own, unless the app relies on a real HTTP status. */
export function refuse(code: number, text: MessageKey, details: Details = null, status = 200): never {
  throw new Refusal(code, text, details, status)
}

/** Addresses of media are kept without host and world, so that they hold wherever the service runs. */
export const MEDIA = 'media://'

function mediaAddress(c: Call): string {
  return `${new URL(c.req.url).origin}/media/${c.get('world').id}/`
}

export function answer(c: Call, code: number, message: string, data: unknown, status = 200): Response {
  const text = JSON.stringify({ code, message, data }).replaceAll(MEDIA, mediaAddress(c))
  return new Response(text, { status, headers: { 'Content-Type': 'application/json; charset=utf-8' } })
}

export const done = (c: Call, data: unknown = null): Response => answer(c, 0, '', data)

/** A page of a list, as the query asks for it. */
export function donePage(c: Call, list: readonly unknown[]): Response {
  const number = (name: string, fallback: number, max: number) => {
    const value = Number(c.req.query(name) ?? fallback)
    return Number.isInteger(value) && value > 0 && value <= max
      ? value
      : refuse(400, 'invalidRequest', { field: name })
  }
  const size = number('pageSize', 20, 100)
  const start = (number('page', 1, 1_000_000) - 1) * size
  return done(c, { list: list.slice(start, start + size), total: list.length })
}

/** The record that a path or body names, if it belongs to the merchant who asks. */
export function own<T extends { id: number; accountId: number | null }>(
  c: Call,
  list: readonly T[],
  id: unknown,
): T {
  const found = list.find((record) => record.id === Number(id) && record.accountId === c.get('account').id)
  return found ?? refuse(404, 'notFound', { reason: 'not_found' })
}

/** A record without the fields that are the service's own affair. */
export function without<T extends object, K extends keyof T>(record: T, ...fields: K[]): Omit<T, K> {
  const hidden: readonly string[] = fields.map(String)
  return Object.fromEntries(Object.entries(record).filter(([field]) => !hidden.includes(field))) as Omit<T, K>
}

export function localeOf(c: Call): LocaleCode {
  const locale = c.req.header('X-Locale')
  return locale === 'zh-CN' || locale === 'en-US' || locale === 'ar' ? locale : 'zh-HK'
}

export function messageIn(c: Call, key: MessageKey): string {
  return messages[key][localeOf(c)]
}

export async function readBody(c: Call): Promise<Fields> {
  try {
    const value: unknown = JSON.parse((await c.req.text()).replaceAll(mediaAddress(c), MEDIA) || '{}')
    if (typeof value === 'object' && value !== null && !Array.isArray(value)) return new Fields({ ...value })
  } catch {
    // Refused like any other body that is not a record.
  }
  return refuse(400, 'invalidRequest')
}

/** The fields of a body; each reader refuses the whole call when its field is not as it must be. */
export class Fields {
  constructor(private readonly values: Record<string, unknown>) {}

  has(name: string): boolean {
    return this.values[name] !== undefined && this.values[name] !== null
  }

  text(name: string, { min = 0, max = 500 } = {}): string {
    const value = this.values[name]
    if (typeof value !== 'string') return this.refuse(name)
    const length = [...value].length
    return length >= min && length <= max ? value : this.refuse(name)
  }

  choice<T extends string>(name: string, choices: readonly T[]): T {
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
    const value = this.values[name]
    return new Fields(typeof value === 'object' && value !== null ? { ...value } : {})
  }

  /** The entries that are records; a missing list is an empty one. */
  records(name: string): Fields[] {
    const value = this.values[name]
    return (Array.isArray(value) ? value : []).map((entry: unknown) => new Fields(Object(entry)))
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

  private refuse(field: string): never {
    return refuse(400, 'invalidRequest', { reason: 'invalid_field', field })
  }
}
