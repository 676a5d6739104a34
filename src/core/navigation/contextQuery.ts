/*
 * Picks the context keys out of a page's query as strings, and can add a store where the query
 * names none.
 */
import type { LocationQuery } from 'vue-router'
import { isId } from '@/core/records'

const CONTEXT_KEYS = ['storeId', 'deviceId', 'flow'] as const

/** The store, the display and the hand-off that pages carry from one to the next. */
export type ContextQuery = Partial<Record<(typeof CONTEXT_KEYS)[number], string>>

export function contextQuery(query: LocationQuery | Record<string, unknown>): ContextQuery {
  const kept: ContextQuery = {}
  for (const key of CONTEXT_KEYS) {
    const value = query[key]
    // A repeated parameter is an array and a bare one null; their keys stay absent.
    if (typeof value === 'string' || typeof value === 'number') kept[key] = String(value)
  }
  return kept
}

export function contextQueryWithStore(
  query: LocationQuery | Record<string, unknown>,
  storeId: unknown,
): ContextQuery {
  const kept = contextQuery(query)
  // A store in the query wins, even an empty string, since only undefined counts as none.
  if (kept.storeId !== undefined || !isId(storeId)) return kept
  return { storeId: String(storeId), ...kept }
}
