import type { RouteLocationRaw } from 'vue-router'
import { path } from '@/core/http/path'

/** `unknown`: the answer to the submission was lost, and the page finds out what became of it. */
export function taskChangeRoute(deviceId: number, operationId: string, unknown = false): RouteLocationRaw {
  return {
    path: path`/devices/${deviceId}/changes/${operationId}`,
    query: unknown ? { unknown: '1' } : {},
  }
}
