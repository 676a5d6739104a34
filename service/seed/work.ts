import type { Ad } from '../ads/records'
import type { PictureName } from '../media/artwork/pictures'
import type { Poster } from '../media/artwork/poster'
import type { PaletteName } from '../media/artwork/themes'

/** Each way in which a work can have come about, and what can have gone wrong with it. */
export type Making =
  | 'ai'
  | 'ai film'
  | 'layout'
  | 'layout without pictures'
  | 'upload'
  | 'uploaded film'
  | 'canvas'
  | 'earlier release'
  | 'unfinished'
  | 'still generating'
  | 'failed'

export interface Work {
  id: number
  accountId: number
  name: string
  /** 0 for a work of no store. */
  storeId: number
  daysOld: number
  madeBy: Making
  poster: Poster
  /** How far it has come, where that does not follow from how it was made. */
  status?: Ad['status']
  /** The versions before this one, from the first. */
  earlierIds?: readonly number[]
  /** The AI made more pictures of it, in these colours. */
  alsoIn?: readonly PaletteName[]
  deletedDaysAgo?: number
  isListedOnly?: boolean
  /** Its records are kept as texts, as earlier services did it. */
  isKeptAsText?: boolean
}

export type Item = readonly [name: string, price: string]

const poster =
  (width: number, height: number) =>
  (
    picture: PictureName,
    palette: PaletteName,
    headline: string,
    line: string,
    items: readonly Item[] = [],
    brand = '',
  ): Poster => ({
    width,
    height,
    picture,
    palette,
    headline,
    line,
    brand,
    items: items.map(([name, price]) => ({ name, price })),
  })
export const wide = poster(1920, 1080)
export const tall = poster(1080, 1920)

export const worksOf =
  (accountId: number, storeId: number) =>
  (
    id: number,
    daysOld: number,
    madeBy: Making,
    name: string,
    poster: Poster,
    more: Partial<Work> = {},
  ): Work => ({ id, accountId, storeId, daysOld, madeBy, name, poster, ...more })
