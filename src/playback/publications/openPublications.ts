import { shallowRef } from 'vue'
import type { RouteLocationRaw } from 'vue-router'

/** What was published without an answer, until the merchant or the service settles it. */
export interface OpenPublication {
  /** That of its request. */
  id: string
  /** The task. */
  name: string
  deviceIds: readonly number[]
  /** "missing": it never reached the service. "unreviewed": a review may hold it. */
  state: 'unknown' | 'missing' | 'unreviewed'
  /** Where it is settled. */
  to: RouteLocationRaw
}

/** Those of the merchant. The tasks, which know them, hand them in. */
export const openPublications = shallowRef<readonly OpenPublication[]>([])
