import { getCurrency } from '@/core/format/money'
import { currentLocale } from '@/core/messages/catalog'
import { getTemplateRegion } from './region'

interface CachedList<Row> {
  /** Who asks for the same shares one request. A failed one is asked again by the next call. */
  load: (
    subject: readonly (string | number)[],
    request: () => Promise<Row[]>,
    force: boolean,
  ) => Promise<Row[]>
  clear: () => void
}

/** Lists as the service gave them for one language, currency and region. */
export function listCache<Row>({ entries = Infinity } = {}): CachedList<Row> {
  const kept = new Map<string, Promise<Row[]>>()
  return {
    load(subject, request, force) {
      const key = [...subject, currentLocale(), getCurrency(), getTemplateRegion()].join(':')
      const known = kept.get(key)
      if (known && !force) return known
      if (kept.size >= entries) kept.clear()
      const rows = request()
      kept.set(key, rows)
      rows.catch(() => {
        if (kept.get(key) === rows) kept.delete(key)
      })
      return rows
    },
    clear: () => kept.clear(),
  }
}
