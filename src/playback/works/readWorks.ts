import type { Ad } from '@/core/api/adRecord'
import { getAd, getAdPlayableMedia } from '@/core/api/ads'
import { isClientError } from '@/core/http/errors'
import { playableMedia, resolvePlayableMedia } from './playableMedia'

interface FoundWorks {
  /** Those that can be played, in the order that was asked for. */
  works: Ad[]
  /** These may still come: nobody answered, or they are being made. */
  awaitedIds: number[]
  /** At least one is missing, for whatever reason. */
  isIncomplete: boolean
}

/** One that is deleted, or still being generated, does not keep the others away. */
export async function readWorks(ids: readonly number[]): Promise<FoundWorks> {
  const answers = await Promise.all(ids.map(readWork))
  const works = answers.filter((answer) => typeof answer === 'object')
  return {
    works,
    awaitedIds: ids.filter((_, index) => answers[index] === 'awaited'),
    isIncomplete: works.length < ids.length,
  }
}

async function readWork(id: number): Promise<Ad | 'awaited' | 'gone'> {
  try {
    const { data } = await getAd(id)
    const work = await resolvePlayableMedia(data, getAdPlayableMedia)
    return playableMedia(work) ? work : 'awaited'
  } catch (error) {
    return isClientError(error) ? 'gone' : 'awaited'
  }
}
