import { isRecord } from '@/core/records'

/** JSON with sorted keys at every depth, so that records with the same content give the same text. */
export function stableStringify(value: unknown): string {
  return JSON.stringify(value, (_, inner: unknown) => {
    if (!isRecord(inner)) return inner
    return Object.fromEntries(Object.entries(inner).sort(([a], [b]) => (a < b ? -1 : 1)))
  })
}
