import type { Call } from './answers'
import { Fields } from './body'
import { matching, record, type Check } from './checks'

type Checks = Readonly<Record<string, Check>>

export const idText = matching(/^[1-9]\d{0,14}$/)

/** What a call adds to its address. Refused when a name is missing, unknown or there twice. */
export function readQuery<T>(c: Call, needed: Checks, optional: Checks = {}): T {
  const sent = Object.entries(c.req.queries()).map(([name, texts]) => [
    name,
    texts.length > 1 ? texts : texts[0],
  ])
  return new Fields(Object.fromEntries(sent)).as(
    record(needed, { page: idText, pageSize: idText, ...optional }),
  )
}
