import type { HttpBindings } from '@hono/node-server'
import type { Context } from 'hono'
import type { PagedList } from '@/core/http/client'
import type { LocaleCode } from '@/core/messages/catalog'
import type { Account, Session } from '../account/records'
import { messages, type MessageKey } from './messages'
import type { World } from './world'

export interface ServiceEnv {
  Bindings: HttpBindings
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

export function mediaAddress(c: Call): string {
  return `${new URL(c.req.url).origin}/media/${c.get('world').id}/`
}

export function answer(c: Call, code: number, message: string, data: unknown, status = 200): Response {
  const text = JSON.stringify({ code, message, data }).replaceAll(MEDIA, mediaAddress(c))
  return new Response(text, { status, headers: { 'Content-Type': 'application/json; charset=utf-8' } })
}

export const done = (c: Call, data: unknown = null): Response => answer(c, 0, '', data)

/** The page of a list that the query asks for, each record as the app is to see it. */
export function donePage<T>(c: Call, list: readonly T[], show: (record: T) => object): Response {
  const number = (name: string, fallback: number, max: number) => {
    const value = Number(c.req.query(name) ?? fallback)
    return Number.isInteger(value) && value > 0 && value <= max
      ? value
      : refuse(400, 'invalidRequest', { field: name })
  }
  const size = number('pageSize', 20, 200)
  const start = (number('page', 1, 1_000_000) - 1) * size
  const page: PagedList<object> = { list: list.slice(start, start + size).map(show), total: list.length }
  return done(c, page)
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
