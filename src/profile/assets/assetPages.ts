import type { PagedList } from '@/core/http/client'

export const PROFILE_PAGE_SIZE = 20
export const PROFILE_RELOAD_MAX = 100

/** As much of a list as has been read. */
export interface AssetPages<Row> {
  rows: readonly Row[]
  /** Null while the service has not told it. */
  total: number | null
  more: boolean
  nextPage: number
}

export const NO_PAGES: AssetPages<never> = { rows: [], total: null, more: false, nextPage: 1 }

/** A number of things, or null for what is none. */
export function validCount(value: unknown): number | null {
  return typeof value === 'number' && Number.isFinite(value) && value >= 0 ? value : null
}

/** One request brings back as much as was known, so that coming back does not fall to the first page. */
export function reloadSize({ rows }: AssetPages<unknown>): number {
  const known = Math.ceil(rows.length / PROFILE_PAGE_SIZE) * PROFILE_PAGE_SIZE
  return Math.min(PROFILE_RELOAD_MAX, Math.max(PROFILE_PAGE_SIZE, known))
}

/** The pages read so far with the answer to the next request. A row that has moved from page to page stands once. */
export function withAnswer<Row extends { id: number }>(
  before: AssetPages<Row>,
  { list, total }: PagedList<Row>,
  pageSize: number,
): AssetPages<Row> {
  const newer = new Map(list.map((row) => [row.id, row]))
  const known = new Set(before.rows.map(({ id }) => id))
  const rows = [
    ...before.rows.map((row) => newer.get(row.id) ?? row),
    ...[...newer.values()].filter(({ id }) => !known.has(id)),
  ]
  const count = validCount(total)
  return {
    rows,
    total: count,
    more: list.length > 0 && (count === null ? list.length >= pageSize : rows.length < count),
    nextPage: before.nextPage + pageSize / PROFILE_PAGE_SIZE,
  }
}

/** The pages without a row that is gone. */
export function withoutRow<Row extends { id: number }>(pages: AssetPages<Row>, id: number): AssetPages<Row> {
  const rows = pages.rows.filter((row) => row.id !== id)
  if (rows.length === pages.rows.length) return pages
  return { ...pages, rows, total: pages.total && pages.total - 1 }
}
