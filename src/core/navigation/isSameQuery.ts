/*
 * Compares one level deep by strict equality: 3 differs from '3', and arrays match only by
 * reference.
 */
import type { LocationQueryRaw } from 'vue-router'

export function isSameQuery(a: LocationQueryRaw, b: LocationQueryRaw): boolean {
  const keys = Object.keys(a)
  return keys.length === Object.keys(b).length && keys.every((key) => a[key] === b[key])
}
