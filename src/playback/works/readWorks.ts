import type { Ad } from '@/core/api/adRecord'
import { getAd, getAdPlayableMedia } from '@/core/api/ads'
import type { ApiRequestOptions } from '@/core/http/client'
import { isClientError, isUnread } from '@/core/http/errors'
import { playableMedia, resolvePlayableMedia } from './playableMedia'

/** A work that cannot be played: it is being made, that failed, it is deleted, or nobody answered. */
export interface MissingWork {
  id: number
  /** Empty when it could not be read. */
  name: string
  reason: 'making' | 'failed' | 'gone' | 'unread'
}

/** Those that can be played, in the order that was asked for, and why the others are missing. */
export async function readWorks(
  ids: readonly number[],
  options?: ApiRequestOptions,
): Promise<{ works: Ad[]; missing: readonly MissingWork[] }> {
  const answers = await Promise.all(ids.map((id) => readWork(id, options)))
  return {
    works: answers.filter((answer) => !('reason' in answer)),
    missing: answers.filter((answer) => 'reason' in answer),
  }
}

/** It may be there later. */
export const isAwaited = ({ reason }: MissingWork) => reason === 'making' || reason === 'unread'

const GENERATION = new Map<string, MissingWork['reason']>([
  ['pending', 'making'],
  ['processing', 'making'],
  ['failed', 'failed'],
])

async function readWork(id: number, options?: ApiRequestOptions): Promise<Ad | MissingWork> {
  try {
    const { data } = await getAd(id, options)
    const work = await resolvePlayableMedia(data, getAdPlayableMedia)
    if (playableMedia(work)) return work
    const { name, latestGenStatus = '' } = work
    return { id, name, reason: GENERATION.get(latestGenStatus) ?? 'unread' }
  } catch (error) {
    return { id, name: '', reason: isClientError(error) && !isUnread(error) ? 'gone' : 'unread' }
  }
}
