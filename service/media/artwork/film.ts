import { pictures, type PictureName } from './pictures'
import { palettes, themeOf } from './themes'

export const FILM_SECONDS = 5
export type Shape = 'landscape' | 'portrait'
export const FILM_SIZES = { landscape: [1280, 720], portrait: [720, 1280] } as const

/** One moment of a short film without words: the dish turns a little while light moves behind it. */
export function filmFrame(picture: PictureName, shape: Shape, seconds: number): string {
  const [width, height] = FILM_SIZES[shape]
  const { ground, headline } = palettes[themeOf('', [pictureWords[picture]]).palette]
  const turn = (seconds / FILM_SECONDS) * 2 * Math.PI
  const side = Math.min(width, height) * (0.86 + 0.05 * Math.sin(turn))
  const x = (width - side) / 2
  const y = (height - side) / 2 + Math.cos(turn) * 8
  const rays = Array.from({ length: 12 }, (_, index) => {
    const angle = (index * 30 * Math.PI) / 180 + turn / 12
    const at = (offset: number) =>
      `${width / 2 + Math.cos(angle + offset) * width} ${height / 2 + Math.sin(angle + offset) * width}`
    return `<path d="M${width / 2} ${height / 2}L${at(-0.13)}L${at(0.13)}z"/>`
  })
  const sparks = Array.from({ length: 14 }, (_, index) => {
    const rise = (seconds / FILM_SECONDS + index * 0.37) % 1
    const cx = (((index * 0.618) % 1) * 0.92 + 0.04) * width
    return `<circle cx="${cx}" cy="${height * (1.05 - rise * 1.1)}" r="${4 + (index % 4) * 3}" opacity="${Math.sin(rise * Math.PI) * 0.5}"/>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <linearGradient id="ground" x2="1" y2="1"><stop stop-color="${ground[0]}"/><stop offset="1" stop-color="${ground[1]}"/></linearGradient>
    <rect width="100%" height="100%" fill="url(#ground)"/><g fill="#fff" opacity=".09">${rays.join('')}</g><g fill="${headline}">${sparks.join('')}</g>
    <svg x="${x}" y="${y}" width="${side}" height="${side}" viewBox="0 0 200 200" overflow="visible"><g transform="rotate(${Math.sin(turn) * 5} 100 100)">${pictures[picture]}</g></svg>
  </svg>`
}

const pictureWords: Record<PictureName, string> = {
  noodles: 'noodle',
  dumplings: 'dumpling',
  rice: 'rice',
  breakfast: 'breakfast',
  icedTea: 'iced',
  dessert: 'dessert',
  cupcake: 'cake',
  coffee: 'coffee',
  wonton: 'wonton',
  pineappleBun: 'pineapple bun',
  milkTea: 'milk tea',
  fishBalls: 'fish balls',
  clayPot: 'clay pot',
  offer: 'sale',
  gift: 'gift',
  clock: 'notice',
  shop: 'shop',
}
