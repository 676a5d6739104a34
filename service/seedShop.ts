import type { Poster } from './artwork/poster'
import { MEDIA } from './answers'
import { officialCharacterMedia } from './characters'
import type { Ad, Display, Medium, State, Store } from './state'

const MEI = 1
export const NATHAN_ROAD = 11
export const TSEUNG_KWAN_O = 12
const HOUR = 3_600_000
const DAY = 24 * HOUR

const stores: Store[] = [
  {
    id: NATHAN_ROAD,
    accountId: MEI,
    name: 'Nathan Road',
    industry: 'food',
    address: '九龍油麻地彌敦道 530 號地下',
    intro: '手打麵，午市最忙。',
    logoUrl: `${MEDIA}logo.png`,
    images: [`${MEDIA}logo.png`],
  },
  {
    id: TSEUNG_KWAN_O,
    accountId: MEI,
    name: 'Tseung Kwan O',
    industry: 'food',
    address: '將軍澳唐德街 9 號商場 2 樓 215 舖',
    intro: '',
    logoUrl: `${MEDIA}logo.png`,
    images: [`${MEDIA}logo.png`],
  },
]

const landscape = { width: 1920, height: 1080 } as const
const portrait = { width: 1080, height: 1920 } as const

interface Work {
  id: number
  name: string
  storeId: number
  daysOld: number
  poster: Poster
}

/** What Mei made in the last weeks. The first ones play on her displays. */
const works: readonly Work[] = [
  {
    id: 101,
    name: 'Beef noodles, lunch',
    storeId: NATHAN_ROAD,
    daysOld: 6,
    poster: {
      ...landscape,
      picture: 'noodles',
      palette: 'ember',
      brand: '',
      headline: 'Beef noodles',
      line: '12:00 to 15:00',
      items: [{ name: 'Beef noodles', price: 'HK$52' }],
    },
  },
  {
    id: 102,
    name: 'Tea time set',
    storeId: NATHAN_ROAD,
    daysOld: 5,
    poster: {
      ...landscape,
      picture: 'coffee',
      palette: 'cocoa',
      brand: '美姐麵家',
      headline: '下午茶餐',
      line: '每日 15:00 至 17:30',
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
    storeId: NATHAN_ROAD,
    daysOld: 3,
    poster: {
      ...portrait,
      picture: 'icedTea',
      palette: 'mint',
      brand: '',
      headline: 'Iced lemon tea',
      line: 'Freshly pressed, all day',
      items: [{ name: 'Iced lemon tea', price: 'HK$22' }],
    },
  },
  {
    id: 104,
    name: '紅豆冰，消暑甜品',
    storeId: TSEUNG_KWAN_O,
    daysOld: 2,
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
    storeId: TSEUNG_KWAN_O,
    daysOld: 12,
    poster: {
      ...landscape,
      picture: 'breakfast',
      palette: 'cream',
      brand: '',
      headline: 'Morning set',
      line: 'Until 11:00, with coffee or tea',
      items: [{ name: 'Morning set', price: 'HK$32' }],
    },
  },
  {
    id: 106,
    name: 'Cake o’clock',
    storeId: 0,
    daysOld: 18,
    poster: {
      ...portrait,
      picture: 'cupcake',
      palette: 'night',
      brand: '',
      headline: 'Cake o’clock',
      line: 'Fresh from 3 pm',
      items: [{ name: 'Cupcake', price: 'HK$34' }],
    },
  },
]

const logo: Poster = {
  width: 512,
  height: 512,
  picture: 'noodles',
  palette: 'sun',
  brand: '',
  headline: '美',
  line: '',
  items: [],
}

const fileOf = ({ id }: Work) => `work-${id}.png`

function adOf(work: Work, start: number): Ad {
  const { id, name, storeId, daysOld, poster } = work
  const { width, height } = poster
  const url = MEDIA + fileOf(work)
  const time = start - daysOld * DAY
  return {
    id,
    accountId: MEI,
    workId: id,
    versionNo: 1,
    requestId: '',
    name,
    storeId,
    adType: 'upload',
    aspectRatio: `${width}:${height}`,
    coverUrl: url,
    contentData: {
      images: [url],
      creationUpload: {
        version: 2,
        media: { kind: 'image', url, width, height, duration: 0 },
        parentAdId: 0,
        revision: 1,
      },
    },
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

function display(given: Partial<Display> & Pick<Display, 'id' | 'name' | 'uniqueCode'>): Display {
  return {
    accountId: MEI,
    storeId: NATHAN_ROAD,
    placement: '',
    orientation: 'landscape',
    screenResolution: '1920x1080',
    versionName: '3.8.2',
    firmwareVersion: 'RK3566-11.0.4',
    serialHash: given.id.toString(16).padStart(64, '5e'),
    offlineSince: null,
    ...given,
  }
}

export function seedShop(start: number): Pick<State, 'stores' | 'displays' | 'ads' | 'media'> {
  const media: Record<string, Medium> = {
    ...officialCharacterMedia,
    'logo.png': { kind: 'poster', poster: logo },
  }
  for (const work of works) media[fileOf(work)] = { kind: 'poster', poster: work.poster }
  return {
    stores: structuredClone(stores),
    displays: [
      display({ id: 21, name: 'Window left', uniqueCode: 'SV-7K2M9A', placement: '門口左邊櫥窗' }),
      display({
        id: 22,
        name: 'Entrance',
        uniqueCode: 'SV-3F8Q1D',
        placement: '入口',
        orientation: 'portrait',
        screenResolution: '1080x1920',
      }),
      display({
        id: 23,
        name: 'Counter',
        uniqueCode: 'SV-9T4X6B',
        placement: '收銀處',
        offlineSince: start - 2 * HOUR,
      }),
      display({
        id: 24,
        name: 'Queue',
        uniqueCode: 'SV-5R1W8C',
        storeId: TSEUNG_KWAN_O,
        placement: '輪候區',
      }),
      display({
        id: 25,
        name: 'Back wall',
        uniqueCode: 'SV-2H6N4E',
        storeId: TSEUNG_KWAN_O,
        orientation: '',
        screenResolution: '',
      }),
    ],
    ads: works.map((work) => adOf(work, start)),
    media,
  }
}
