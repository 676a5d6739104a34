import { MEDIA } from './answers'
import { isTimeZone } from './time'

/** Gives where a value is not as it must be: a path into it, or the empty text for the value itself. */
export type Check = (value: unknown) => string | null

const when =
  (isRight: (value: unknown) => boolean): Check =>
  (value) =>
    isRight(value) ? null : ''

const isWithin = (size: number, min: number, max: number) => size >= min && size <= max

/** Long enough for anything that a merchant types. */
const TEXT_MAX = 20_000

export const text = ({ min = 0, max = TEXT_MAX } = {}): Check =>
  when((value) => typeof value === 'string' && isWithin([...value].length, min, max))

/** A text with more than blanks, and none around it. */
export const trimmed = (max = TEXT_MAX, min = 1): Check =>
  when(
    (value) => typeof value === 'string' && value === value.trim() && isWithin([...value].length, min, max),
  )

export const matching = (pattern: RegExp): Check =>
  when((value) => typeof value === 'string' && pattern.test(value))

/** Like "2026-12-23T15:00:00Z". */
export const moment: Check = when(
  (value) => /^\d{4}-\d\d-\d\dT[\d:.]+Z$/.test(String(value)) && !Number.isNaN(Date.parse(String(value))),
)

export const timeZone: Check = when((value) => typeof value === 'string' && isTimeZone(value))

/** Of a medium that others can open, too: an upload, or a page of the web. */
export const address = matching(new RegExp(`^(${MEDIA}|https?://)\\S+$`))

export const flag: Check = when((value) => typeof value === 'boolean')

export const number = (min = 0, max = Number.MAX_SAFE_INTEGER): Check =>
  when((value) => typeof value === 'number' && isWithin(value, min, max))

export const whole = (min = 0, max = Number.MAX_SAFE_INTEGER): Check =>
  when((value) => Number.isInteger(value) && isWithin(Number(value), min, max))

export const oneOf = (...choices: readonly unknown[]): Check => when((value) => choices.includes(value))

export const language = oneOf('zh-HK', 'zh-CN', 'en-US', 'ar')
export const currency = matching(/^[A-Z]{3}$/)

export const anyOf =
  (...checks: readonly Check[]): Check =>
  (value) =>
    checks.some((check) => check(value) === null) ? null : ''

export const addressOrNone = anyOf(address, oneOf(''))

/** The second is only asked when the first has nothing to say. */
export const both =
  (first: Check, second: Check): Check =>
  (value) =>
    first(value) ?? second(value)

const never: Check = () => ''

function firstWrong(parts: readonly (readonly [name: string | number, problem: string | null])[]) {
  const [name, problem] = parts.find(([, one]) => one !== null) ?? []
  return name === undefined ? null : [name, problem].filter((part) => part !== '').join('.')
}

export const listOf =
  (entry: Check, max = 1000): Check =>
  (value) =>
    Array.isArray(value) && value.length <= max
      ? firstWrong(value.map((one, index) => [index, entry(one)]))
      : ''

type Checks = Readonly<Record<string, Check>>

const fieldsOf = (value: unknown) =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? new Map(Object.entries(value)) : null

/** A record with these fields, whatever else it has. */
export const having =
  (needed: Checks): Check =>
  (value) => {
    const sent = fieldsOf(value)
    return sent
      ? firstWrong(Object.entries(needed).map(([name, check]) => [name, check(sent.get(name))]))
      : ''
  }

/** A record with all of the first fields, any of the second and no others. */
export const record = (needed: Checks, optional: Checks = {}): Check => {
  const known = new Map(Object.entries({ ...optional, ...needed }))
  return (value) =>
    having(needed)(value) ??
    firstWrong([...(fieldsOf(value) ?? [])].map(([name, field]) => [name, (known.get(name) ?? never)(field)]))
}

/** A record of one of several kinds, which one of its own fields names. */
export const kindBy = (field: string, kinds: Checks): Check => {
  const known = new Map(Object.entries(kinds))
  return (value) => {
    const right = known.get(String(fieldsOf(value)?.get(field)))
    return right ? right(value) : field
  }
}
