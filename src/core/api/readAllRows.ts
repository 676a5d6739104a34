import type { PagedList } from '@/core/http/client'
import type { ApiEnvelope } from '@/core/http/errors'

/** As many as the service gives at once. */
const PAGE_SIZE = 100

export type PageRequest<Row> = (page: {
  page: number
  pageSize: number
}) => Promise<ApiEnvelope<PagedList<Row>>>

/** A whole list, page by page, for as long as somebody waits for it. */
export async function readAllRows<Row>(request: PageRequest<Row>, isCurrent = () => true): Promise<Row[]> {
  const rows: Row[] = []
  for (let page = 1; isCurrent(); page++) {
    const { list, total } = (await request({ page, pageSize: PAGE_SIZE })).data
    rows.push(...list)
    if (!list.length || rows.length >= (Number(total) || rows.length)) break
  }
  return rows
}
