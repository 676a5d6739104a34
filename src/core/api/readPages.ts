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
  /** The places of the service's list that are behind. A row that leaves gives its place to the next. */
  places: number
}

export interface ListedRow {
  id: number | string
}

/** A page as its call reads it. A service that goes on from the last row tells `hasMore` in place of a total. */
export interface ListPage<Row> {
  list: readonly Row[]
  total?: number
  hasMore?: boolean
}

export const NO_PAGES: ReadPages<never> = { rows: [], total: null, more: false, places: 0 }

/** A number of things, or null for what is none. */
export function validCount(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : null
}

/** For requests that only ask how many rows there are. */
export const COUNT_ONLY = { page: 1, pageSize: 1 }

/** How many rows a list has; null where that could not be read. */
export function readTotal(answer: Promise<ApiEnvelope<PagedList<unknown>>>): Promise<number | null> {
  return answer.then(
    ({ data }) => validCount(data.total),
    () => null,
  )
}

/** Some pages of one size, asked for at once. */
export interface PagesRequest {
  numbers: readonly number[]
  pageSize: number
}

/** Brings back as many rows as were shown, in few requests: whoever comes back finds the list as long as it was. */
export function reloadRequest(rows: number, pageSize = PAGE_SIZE): PagesRequest {
  const most = Math.floor(MOST_ROWS / pageSize) * pageSize
  const count = Math.ceil(rows / most) || 1
  const steps = Math.ceil(rows / count / pageSize) || 1
  return {
    numbers: Array.from({ length: count }, (_, index) => index + 1),
    pageSize: steps * pageSize,
  }
}

/** The next page. After some rows have left, part of it has been seen before, and the one after it comes along. */
export function nextRequest({ places, total }: ReadPages<unknown>, pageSize = PAGE_SIZE): PagesRequest {
  const next = Math.floor(places / pageSize) + 1
  const isPartlySeen = places % pageSize > 0 && next * pageSize < (total ?? Infinity)
  return { numbers: isPartlySeen ? [next, next + 1] : [next], pageSize }
}

/**
 * The pages read so far with the answers to the next request. A row that has moved from page to page stands once, as
 * the newest answer has it.
 */
export function withAnswers<Row extends ListedRow>(
  before: ReadPages<Row>,
  answers: readonly ListPage<Row>[],
  { numbers, pageSize }: PagesRequest,
): ReadPages<Row> {
  const known = [...before.rows, ...answers.flatMap(({ list }) => list)]
  const rows = [...new Map(known.map((row) => [row.id, row])).values()]
  const { list, total, hasMore } = answers.at(-1) ?? { list: [] }
  const count = validCount(total)
  const places = (numbers.at(-1) ?? 0) * pageSize
  // What has moved down since stands on no page that is still to come: then the rows count, not the pages.
  const behind = before === NO_PAGES ? places : rows.length
  const isOpen = count === null ? list.length >= pageSize : behind < count
  return {
    rows,
    total: count,
    more: list.length > 0 && (hasMore ?? isOpen),
    places,
  }
}

/** Rows have left the service's list meanwhile, and others taken their places, which are behind already. */
export function haveMovedUp(before: ReadPages<unknown>, { rows, total }: ReadPages<unknown>): boolean {
  if (total === null) return false
  return total < (before.total ?? 0) || (rows.length === before.rows.length && rows.length < total)
}

/** The pages without a row that is gone. */
export function withoutRow<Row extends ListedRow>(pages: ReadPages<Row>, id: Row['id']): ReadPages<Row> {
  const rows = pages.rows.filter((row) => row.id !== id)
  if (rows.length === pages.rows.length) return pages
  return { ...pages, rows, total: pages.total && pages.total - 1, places: pages.places - 1 }
}
