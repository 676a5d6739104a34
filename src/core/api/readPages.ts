import type { PagedList } from '@/core/http/client'
import type { ApiEnvelope } from '@/core/http/errors'

export const PAGE_SIZE = 20
/** Of one request. */
const MOST_ROWS = 100

/** As much of a list as has been read. */
export interface ReadPages<Row> {
  rows: readonly Row[]
  /** Null while the service has not told it. */
  total: number | null
  more: boolean
  nextPage: number
}

export const NO_PAGES: ReadPages<never> = { rows: [], total: null, more: false, nextPage: 1 }

/** A number of things, or null for what is none. */
export function validCount(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : null
}

/** For requests that only ask how many rows there are. */
export const COUNT_ONLY = { page: 1, pageSize: 1 }

/** How many rows a list has; null where that could not be read. */
export function readTotal(answer: Promise<ApiEnvelope<PagedList<unknown>>>): Promise<number | null> {
  return answer.then(
    ({ data }) => validCount(data?.total),
    () => null,
  )
}

/** Some pages of one size, asked for at once. */
export interface PagesRequest {
  numbers: readonly number[]
  pageSize: number
}

/** Brings back as many rows as were shown, in few requests: whoever comes back finds the list as long as it was. */
export function reloadRequest(rows: number): PagesRequest {
  const count = Math.ceil(rows / MOST_ROWS) || 1
  const steps = Math.ceil(rows / count / PAGE_SIZE) || 1
  return {
    numbers: Array.from({ length: count }, (_, index) => index + 1),
    pageSize: steps * PAGE_SIZE,
  }
}

/** The pages read so far with the answer to the next request. A row that has moved from page to page stands once. */
export function withAnswer<Row extends { id: number }>(
  before: ReadPages<Row>,
  answer: PagedList<Row>,
  pageSize: number,
): ReadPages<Row> {
  // The service may send null for an empty list.
  const list = answer.list ?? []
  const newer = new Map(list.map((row) => [row.id, row]))
  const known = new Set(before.rows.map(({ id }) => id))
  const rows = [
    ...before.rows.map((row) => newer.get(row.id) ?? row),
    ...[...newer.values()].filter(({ id }) => !known.has(id)),
  ]
  const count = validCount(answer.total)
  return {
    rows,
    total: count,
    more: list.length > 0 && (count === null ? list.length >= pageSize : rows.length < count),
    nextPage: before.nextPage + pageSize / PAGE_SIZE,
  }
}

/** The pages without a row that is gone. */
export function withoutRow<Row extends { id: number }>(pages: ReadPages<Row>, id: number): ReadPages<Row> {
  const rows = pages.rows.filter((row) => row.id !== id)
  if (rows.length === pages.rows.length) return pages
  return { ...pages, rows, total: pages.total && pages.total - 1 }
}
