import type { PictureName } from '../media/artwork/pictures'
import type { PaletteName } from '../media/artwork/themes'
import { tall, wide, worksOf, type Work } from './work'

const SHOPS: readonly (readonly [name: string, picture: PictureName, palette: PaletteName])[] = [
  ['Harbour Books', 'gift', 'sky'],
  ['Lin Optical', 'offer', 'mint'],
  ['Pier Bakery', 'breakfast', 'cream'],
  ['朗廷茶室', 'milkTea', 'jade'],
  ['Harbour Outdoor', 'offer', 'night'],
  ['Café Lumière', 'coffee', 'cocoa'],
  ['小月餃子館', 'dumplings', 'ember'],
  ['Toy Harbour', 'gift', 'sun'],
  ['Star Watches', 'clock', 'night'],
  ['Sweet Corner', 'cupcake', 'rose'],
]
const OCCASIONS = [
  'New arrivals',
  'Members’ evening',
  'Buy two, get one free',
  '冬季減價',
  'Open until ten',
  'Weekend treats',
  'Late night shopping',
  '新春優惠',
  'Last days of the sale',
  'Find us on level 3',
] as const
const WAYS = ['upload', 'upload', 'canvas', 'uploaded film', 'upload', 'canvas', 'upload'] as const

const mall = worksOf(3, 13)

/** Two hundred of them, for screens that must stay smooth. */
export const mallWorks: readonly Work[] = [
  mall(111, 4, 'upload', 'Winter sale', wide('offer', 'sky', 'Winter sale', 'Up to half price')),
  ...Array.from({ length: 199 }, (_, index) => {
    const [shop, picture, palette] = SHOPS[index % SHOPS.length] ?? ['Harbour Mall', 'shop', 'sky']
    const occasion = OCCASIONS[Math.floor(index / SHOPS.length) % OCCASIONS.length] ?? ''
    const draw = index % 4 ? tall : wide
    const year = index < 100 ? '' : ', last year'
    return mall(
      ...([701 + index, 5 + index * 2, WAYS[index % WAYS.length] ?? 'upload'] as const),
      `${shop}: ${occasion}${year}`,
      draw(picture, palette, occasion, shop),
      year ? { status: 'expired' } : {},
    )
  }),
]
