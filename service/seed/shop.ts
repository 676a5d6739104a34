import type { CanvasDoc } from '@/ads/canvas/canvasDoc'
import { officialCharacterMedia } from '../ads/officialCharacters'
import type { Ad, Generation } from '../ads/records'
import { composeCanvas } from '../canvas/compose'
import { MEDIA } from '../core/answers'
import type { State } from '../core/state'
import { DAY, HOUR } from '../core/time'
import { FILM_SECONDS, FILM_SIZES } from '../media/artwork/film'
import { filmOf } from '../media/mediaBytes'
import type { Medium } from '../media/records'
import { ownCharacterMedia } from './characters'
import { creationOf, filledLayoutOf, layoutPictureOf, ratioOf } from './creations'
import { deletedWorks } from './deletedWorks'
import { mallWorks } from './mallWorks'
import { LOGO, nathanRoad, tseungKwanO } from './stores'
import type { Making, Work } from './work'
import { meisWorks } from './works'

const works: readonly Work[] = [...meisWorks, ...deletedWorks, ...mallWorks]

const FILMS: readonly Making[] = ['ai film', 'uploaded film']
const UPLOADS: readonly Making[] = ['upload', 'uploaded film', 'canvas']
const LAYOUTS: readonly Making[] = ['layout', 'layout without pictures']
const GENERATED: readonly Making[] = ['ai', 'ai film', 'layout', 'still generating', 'failed']
const DRAFTS: readonly Making[] = ['layout without pictures', 'still generating', 'failed', 'unfinished']

const isFilm = ({ madeBy }: Work) => FILMS.includes(madeBy)
const shapeOf = ({ poster: { width, height } }: Work) => (width > height ? 'landscape' : 'portrait')
const fileOf = (work: Work) => `work-${work.id}.${isFilm(work) ? 'mp4' : 'png'}`
const urlOf = (work: Work) => MEDIA + fileOf(work)

/** The further pictures of a work, by their files. */
const othersOf = ({ id, poster, alsoIn = [] }: Work): (readonly [string, Medium])[] =>
  alsoIn.map((palette, index) => [
    `work-${id}-${index + 2}.png`,
    { kind: 'poster', poster: { ...poster, palette } },
  ])

function mediumOf(work: Work): Medium {
  const { poster } = work
  const layout = LAYOUTS.includes(work.madeBy) && layoutPictureOf(work)
  if (layout) return layout
  if (work.madeBy === 'canvas') return { kind: 'canvas', document: canvasOf(work) }
  return isFilm(work)
    ? { kind: 'film', picture: filmOf(poster.picture), shape: shapeOf(work) }
    : { kind: 'poster', poster }
}

function uploadOf(work: Work): object {
  const url = urlOf(work)
  if (isFilm(work)) {
    const [width, height] = FILM_SIZES[shapeOf(work)]
    const media = { kind: 'video', url, width, height, duration: FILM_SECONDS }
    return {
      refVideos: [url],
      library: { videos: [url], videoMeta: { [url]: { duration: FILM_SECONDS } } },
      creationUpload: { version: 2, media, parentAdId: 0, revision: 1 },
    }
  }
  const { width, height } = work.poster
  const media = { kind: 'image', url, width, height, duration: 0 }
  return { images: [url], creationUpload: { version: 2, media, parentAdId: 0, revision: 1 } }
}

/** What the canvas editor opens. The work's picture is drawn from the same. */
function canvasOf({ poster }: Work): CanvasDoc {
  const { width, height, picture, palette, headline, line, brand, items } = poster
  return composeCanvas({
    shape: width > height ? 'horizontal' : 'vertical',
    ground: palette,
    picture,
    headline,
    line,
    storeName: brand,
    price: items[0]?.price,
  })
}

/** What a work was made of. */
function sourceOf(work: Work, madeAt: number): Partial<Ad> {
  switch (work.madeBy) {
    case 'upload':
    case 'uploaded film':
      return { contentData: uploadOf(work) }
    case 'canvas':
      return {
        contentData: {
          ...uploadOf(work),
          canvasEditor: { version: 1, sourceKind: 'upload', doc: canvasOf(work) },
        },
      }
    case 'earlier release': {
      const products = [{ name: 'Iced lemon tea', displayLines: ['HK$22'] }]
      return { contentData: { headline: work.poster.headline, products } }
    }
    default:
      return LAYOUTS.includes(work.madeBy) ? filledLayoutOf(work) : creationOf(work, madeAt, isFilm(work))
  }
}

function asTexts({ contentData, templateData, ...others }: Partial<Ad>): Partial<Ad> {
  return {
    ...others,
    contentData: JSON.stringify(contentData),
    templateData: templateData && JSON.stringify(templateData),
  }
}

function adOf(work: Work, start: number): Ad {
  const { id, accountId, name, storeId, daysOld, madeBy, poster, deletedDaysAgo, earlierIds = [] } = work
  const time = start - daysOld * DAY
  const isUpload = UPLOADS.includes(madeBy)
  const isDraft = DRAFTS.includes(madeBy)
  const isPixels = madeBy === 'upload' || madeBy === 'uploaded film'
  return {
    id,
    accountId,
    workId: earlierIds[0] ?? id,
    versionNo: earlierIds.length + 1,
    requestId: '',
    name,
    storeId,
    adType: isUpload ? 'upload' : LAYOUTS.includes(madeBy) ? 'template_image' : 'classic',
    aspectRatio: isPixels ? `${poster.width}:${poster.height}` : ratioOf(work),
    coverUrl: isDraft || isFilm(work) || madeBy === 'earlier release' ? '' : urlOf(work),
    contentData: {},
    templateData: undefined,
    templateId: 0,
    templateKey: '',
    templateRevision: 0,
    ...(work.isKeptAsText ? asTexts(sourceOf(work, time)) : sourceOf(work, time)),
    status: work.status ?? 'draft',
    createdAt: time,
    updatedAt: time,
    publishedAt: work.status ? time + HOUR : null,
    editVersion: 1,
    ...(deletedDaysAgo && { deletedAt: start - deletedDaysAgo * DAY }),
    ...(work.isListedOnly && { isListedOnly: true }),
  }
}

function generationOf(work: Work, start: number): Generation {
  const { id, accountId, madeBy, daysOld, poster } = work
  const url = urlOf(work)
  return {
    id: 200 + id,
    accountId,
    adId: id,
    requestId: '',
    startedAt: start - daysOld * DAY,
    isEndless: madeBy === 'still generating',
    failure: madeBy === 'failed' ? 'HTTP 429' : '',
    images: isFilm(work) ? [] : [url, ...othersOf(work).map(([file]) => MEDIA + file)],
    videos: isFilm(work) ? [{ url, duration: FILM_SECONDS }] : [],
    visualBrief: [poster.headline, poster.line].filter(Boolean).join(' · '),
  }
}

export function seedShop(start: number): Pick<State, 'stores' | 'ads' | 'generations' | 'media'> {
  const media: Record<string, Medium> = {
    ...officialCharacterMedia,
    ...ownCharacterMedia,
    [LOGO]: { kind: 'picture', picture: 'noodles', palette: 'sun' },
  }
  for (const work of works) {
    media[fileOf(work)] = mediumOf(work)
    Object.assign(media, Object.fromEntries(othersOf(work)))
  }
  return {
    stores: structuredClone([nathanRoad, tseungKwanO]),
    ads: works.map((work) => adOf(work, start)),
    generations: works
      .filter(({ madeBy }) => GENERATED.includes(madeBy))
      .map((work) => generationOf(work, start)),
    media,
  }
}
