import { officialCharacterMedia } from '../ads/characters'
import type { Ad, Generation } from '../ads/records'
import { MEDIA } from '../core/answers'
import type { State } from '../core/state'
import { DAY, HOUR } from '../core/time'
import type { Poster } from '../media/artwork/poster'
import type { Medium } from '../media/records'
import type { Store } from '../shop/records'

const MEI = 1
const LOGO = 'logo.png'

const store = { accountId: MEI, industry: 'food', logoUrl: MEDIA + LOGO, images: [MEDIA + LOGO] }

export const nathanRoad: Store = {
  ...store,
  id: 11,
  name: 'Nathan Road',
  address: '九龍油麻地彌敦道 530 號地下',
  intro: '手打麵，午市最忙。',
}
export const tseungKwanO: Store = {
  ...store,
  id: 12,
  name: 'Tseung Kwan O',
  address: '將軍澳唐德街 9 號商場 2 樓 215 舖',
  intro: '',
}

const landscape = { width: 1920, height: 1080, brand: '', ratio: '16:9' } as const
const portrait = { width: 1080, height: 1920, brand: '', ratio: '9:16' } as const

interface Work {
  id: number
  accountId?: number
  name: string
  storeId: number
  daysOld: number
  madeBy: 'ai' | 'upload'
  poster: Poster & { ratio: string }
}

const works: readonly Work[] = [
  {
    id: 101,
    name: 'Beef noodles, lunch',
    storeId: nathanRoad.id,
    daysOld: 6,
    madeBy: 'ai',
    poster: {
      ...landscape,
      picture: 'noodles',
      palette: 'ember',
      headline: 'Beef noodles',
      line: 'With a free cold drink',
      items: [{ name: 'Beef noodles', price: 'HK$52' }],
    },
  },
  {
    id: 102,
    name: 'Tea time set',
    storeId: nathanRoad.id,
    daysOld: 5,
    madeBy: 'ai',
    poster: {
      ...landscape,
      picture: 'coffee',
      palette: 'cocoa',
      brand: '美姐麵家',
      headline: '下午茶餐',
      line: '每日新鮮製作',
      items: [
        { name: '蔥油拌麵', price: 'HK$38' },
        { name: '小籠包（四件）', price: 'HK$36' },
        { name: '菠蘿油', price: 'HK$18' },
        { name: '凍奶茶', price: 'HK$20' },
      ],
    },
  },
  {
    id: 103,
    name: 'Iced lemon tea',
    storeId: nathanRoad.id,
    daysOld: 3,
    madeBy: 'ai',
    poster: {
      ...portrait,
      picture: 'icedTea',
      palette: 'mint',
      headline: 'Iced lemon tea',
      line: 'Freshly pressed, all day',
      items: [{ name: 'Iced lemon tea', price: 'HK$22' }],
    },
  },
  {
    id: 104,
    name: '紅豆冰，消暑甜品',
    storeId: tseungKwanO.id,
    daysOld: 2,
    madeBy: 'upload',
    poster: {
      ...portrait,
      picture: 'dessert',
      palette: 'rose',
      brand: '美姐麵家',
      headline: '紅豆冰',
      line: '消暑甜品，全日供應',
      items: [{ name: '紅豆冰', price: 'HK$28' }],
    },
  },
  {
    id: 105,
    name: 'Morning set',
    storeId: tseungKwanO.id,
    daysOld: 12,
    madeBy: 'ai',
    poster: {
      ...landscape,
      picture: 'breakfast',
      palette: 'cream',
      headline: 'Morning set',
      line: 'With coffee or tea',
      items: [{ name: 'Morning set', price: 'HK$32' }],
    },
  },
  {
    id: 106,
    name: 'Cake o’clock',
    storeId: 0,
    daysOld: 18,
    madeBy: 'upload',
    poster: {
      ...portrait,
      picture: 'cupcake',
      palette: 'night',
      headline: 'Cake o’clock',
      line: 'Fresh from our oven',
      items: [{ name: 'Cupcake', price: 'HK$34' }],
    },
  },
  {
    id: 111,
    accountId: 3,
    name: 'Winter sale',
    storeId: 13,
    daysOld: 4,
    madeBy: 'upload',
    poster: {
      ...landscape,
      picture: 'offer',
      palette: 'sky',
      headline: 'Winter sale',
      line: 'Up to half price',
      items: [],
    },
  },
]

const fileOf = ({ id }: Work) => `work-${id}.png`

function contentOf(work: Work): unknown {
  const url = MEDIA + fileOf(work)
  const { width, height, headline, line, ratio } = work.poster
  if (work.madeBy === 'upload') {
    const media = { kind: 'image', url, width, height, duration: 0 }
    return { images: [url], creationUpload: { version: 2, media, parentAdId: 0, revision: 1 } }
  }
  const brief = {
    schemaVersion: 2,
    method: 'ai',
    storeId: work.storeId,
    theme: headline,
    timing: line,
    ratio,
  }
  return {
    storeId: work.storeId,
    outputType: 'image',
    creation: { ...brief, items: [], images: [], characters: [] },
  }
}

function adOf(work: Work, start: number): Ad {
  const { id, name, storeId, daysOld, madeBy, poster } = work
  const time = start - daysOld * DAY
  return {
    id,
    accountId: work.accountId ?? MEI,
    workId: id,
    versionNo: 1,
    requestId: '',
    name,
    storeId,
    adType: madeBy === 'ai' ? 'classic' : 'upload',
    aspectRatio: madeBy === 'ai' ? poster.ratio : `${poster.width}:${poster.height}`,
    coverUrl: MEDIA + fileOf(work),
    contentData: contentOf(work),
    templateData: undefined,
    templateId: 0,
    templateKey: '',
    templateRevision: 0,
    status: 'published',
    createdAt: time,
    updatedAt: time,
    publishedAt: time + HOUR,
    editVersion: 1,
  }
}

function generationOf(work: Work, start: number): Generation {
  return {
    id: 200 + work.id,
    accountId: MEI,
    adId: work.id,
    requestId: '',
    startedAt: start - work.daysOld * DAY,
    failure: '',
    images: [MEDIA + fileOf(work)],
    videos: [],
    visualBrief: `${work.poster.headline}, ${work.poster.line}`,
  }
}

export function seedShop(start: number): Pick<State, 'stores' | 'ads' | 'generations' | 'media'> {
  const media: Record<string, Medium> = {
    ...officialCharacterMedia,
    [LOGO]: { kind: 'picture', picture: 'noodles', palette: 'sun' },
  }
  for (const work of works) media[fileOf(work)] = { kind: 'poster', poster: work.poster }
  return {
    stores: structuredClone([nathanRoad, tseungKwanO]),
    ads: works.map((work) => adOf(work, start)),
    generations: works.filter(({ madeBy }) => madeBy === 'ai').map((work) => generationOf(work, start)),
    media,
  }
}
