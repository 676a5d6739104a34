import { isRecord } from '@/core/records'

function sorted(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(sorted)
  if (!isRecord(value)) return value
  const keys = Object.keys(value).sort()
  return Object.fromEntries(keys.map((key) => [key, sorted(value[key])]))
}

/** JSON with sorted keys at every depth, so that records with the same content give the same text. */
export function stableStringify(value: unknown): string {
  return JSON.stringify(sorted(value))
}
