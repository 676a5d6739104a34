import { computed, ref, shallowRef, watch } from 'vue'
import {
  haveMovedUp,
  NO_PAGES,
  nextRequest,
  PAGE_SIZE,
  reloadRequest,
  withoutRow,
  withAnswers,
  type ListedRow,
  type ListPage,
  type PagesRequest,
  type ReadPages,
} from '@/core/api/readPages'
import { useUserStore } from '@/core/stores/user'
import { comebacks } from './comebacks'
import { latestWins } from './latestWins'

/** Asks for one page, numbered from 1. `last` is the last row so far, for a service that goes on from there. */
type RequestPage<Row> = (
  page: { page: number; pageSize: number },
  last: Row | undefined,
) => Promise<{ data: ListPage<Row> }>

/**
 * A list that is read page by page, each row once. Nothing is read before `open` or `reload`. What is shown stays until
 * the next answer, also when that is a failure, and is gone with the user.
 */
export function usePagedList<Row extends ListedRow>(request: RequestPage<Row>, pageSize = PAGE_SIZE) {
  const user = useUserStore()
  const begin = latestWins()
  const pages = shallowRef<ReadPages<Row>>(NO_PAGES)
  const isLoading = ref(false)
  const failure = shallowRef<unknown>()
  let repeat: () => Promise<void> = reload

  const ask = (before: ReadPages<Row>, { numbers, pageSize }: PagesRequest) =>
    Promise.all(numbers.map(async (page) => (await request({ page, pageSize }, before.rows.at(-1))).data))

  /** Whether the answer has come and stands. */
  async function load(before: ReadPages<Row>, asked: PagesRequest): Promise<boolean> {
    const isCurrent = begin()
    isLoading.value = true
    try {
      const answers = await ask(before, asked)
      if (!isCurrent()) return false
      pages.value = withAnswers(before, answers, asked)
      failure.value = undefined
    } catch (error) {
      if (!isCurrent()) return false
      failure.value = error
    }
    isLoading.value = false
    return failure.value === undefined
  }

  function loadAnew(rows: number): Promise<boolean> {
    repeat = () => reload(rows)
    return load(NO_PAGES, reloadRequest(rows, pageSize))
  }

  /** From the top, as far as the merchant had read, or that many rows. */
  async function reload(rows = pages.value.rows.length): Promise<void> {
    await loadAnew(rows)
  }

  /** The same without a sign of it, not even of a failure: nobody has asked. */
  async function renew(): Promise<void> {
    // One that has failed comes by itself.
    if (isLoading.value || failure.value !== undefined) return
    const isCurrent = begin()
    const asked = reloadRequest(pages.value.rows.length, pageSize)
    const answers = await ask(NO_PAGES, asked).catch(() => null)
    if (answers && isCurrent()) pages.value = withAnswers(NO_PAGES, answers, asked)
  }

  /** The next page, or once more what did not come. */
  async function loadMore(): Promise<void> {
    if (isLoading.value) return
    if (failure.value !== undefined) return repeat()
    await readOn()
  }

  async function readOn(): Promise<void> {
    repeat = readOn
    const before = pages.value
    if (!(await load(before, nextRequest(before, pageSize))) || !haveMovedUp(before, pages.value)) return
    const isRead = await loadAnew(before.rows.length + pageSize)
    // The service counts rows that it doesn't send.
    if (isRead && pages.value.rows.length <= before.rows.length) pages.value = { ...pages.value, more: false }
  }

  /**
   * For a list that need not be read again just because somebody looks at it again. `rows` is how far it had been read
   * when its page was left.
   */
  async function open(rows = 0): Promise<void> {
    if (pages.value === NO_PAGES && !isLoading.value) await reload(rows)
  }

  /** A row that has been deleted. */
  function drop(id: Row['id']): void {
    pages.value = withoutRow(pages.value, id)
    // What is on its way may still have it.
    begin()
    if (isLoading.value) void repeat()
    else if (!pages.value.rows.length && pages.value.more) void reload()
  }

  /** Forgets everything; what is on its way comes to nothing. */
  function clear(): void {
    begin()
    pages.value = NO_PAGES
    isLoading.value = false
    failure.value = undefined
  }
  watch(() => user.userInfo?.id, clear, { flush: 'sync' })
  watch(comebacks, () => {
    if (failure.value !== undefined && !isLoading.value) void repeat()
  })

  return {
    rows: computed(() => pages.value.rows),
    /** Of all that there are; null while the service has not told. */
    total: computed(() => pages.value.total),
    hasMore: computed(() => pages.value.more),
    isLoading,
    /** How the last reading went. Rows may stand after "failed" too. */
    state: computed(() => {
      if (failure.value !== undefined) return 'failed'
      return pages.value === NO_PAGES ? 'loading' : 'ready'
    }),
    /** What the last reading failed with. */
    failure,
    open,
    reload,
    renew,
    loadMore,
    drop,
    clear,
  }
}

export type PagedList<Row extends ListedRow> = ReturnType<typeof usePagedList<Row>>
