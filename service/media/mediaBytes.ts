/*
 * Turns the record of a medium into bytes with a content type. openMedium is the way in: it finds
 * the record in the world or among the samples, then has it read whole or processed to an
 * instruction. Reading draws, loads a file or opens further media through openMedium again, and
 * processing first opens the plain medium the same way, so one request can pass through it several
 * times. Except for whole uploads, results go through a map of promises that all worlds share.
 */
import { readFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import sharp from 'sharp'
import { MEDIA } from '../core/answers'
import type { World } from '../core/world'
import { templateMedium } from '../templates/samples'
import { drawCanvas } from './artwork/canvas'
import { drawCharacter } from './artwork/characters'
import { drawCharacterStyle, isCharacterStyle } from './artwork/characterStyles'
import { dishPhoto } from './artwork/dishes'
import { filmFrame } from './artwork/film'
import { goodsPhoto } from './artwork/goods'
import { drawCutout, drawGround } from './artwork/grounds'
import type { PictureName } from './artwork/pictures'
import { drawPicture, drawPoster } from './artwork/poster'
import { isPlace, scenery } from './artwork/scenery'
import { drawMarked, drawSharePoster } from './artwork/sharing'
import { drawFilled, drawShowcase } from './artwork/showcase'
import type { Medium } from './records'

export interface MediaBytes {
  type: string
  bytes: Uint8Array
}

const FILMS = join(dirname(fileURLToPath(import.meta.url)), 'films')
const DRINKS: readonly PictureName[] = ['icedTea', 'milkTea', 'coffee', 'dessert']
const OCCASIONS: readonly PictureName[] = ['offer', 'gift', 'clock', 'shop']

/** The film that comes closest to a picture. */
export function filmOf(picture: PictureName): PictureName {
  // Gives one of three names that the encoder makes films for: milkTea becomes icedTea, offer
  // becomes shop, rice becomes noodles.
  if (DRINKS.includes(picture)) return 'icedTea'
  return OCCASIONS.includes(picture) ? 'shop' : 'noodles'
}

const png = (bytes: Uint8Array): MediaBytes => ({ type: 'image/png', bytes })

async function photo(drawing: string): Promise<MediaBytes> {
  return { type: 'image/jpeg', bytes: await sharp(Buffer.from(drawing)).jpeg({ quality: 88 }).toBuffer() }
}

/** The same drawing is asked for again and again, also by worlds that begin with the same seed. */
const drawn = new Map<string, Promise<MediaBytes | null>>()
const DRAWN_KEPT = 150

function once(key: string, draw: () => Promise<MediaBytes | null>): Promise<MediaBytes | null> {
  // Keeps the promise and not the finished bytes, so a second request during the drawing waits for
  // the first instead of drawing again.
  const bytes = drawn.get(key) ?? draw()
  // A Map keeps the order of insertion, so taking the key out and putting it back makes it the
  // newest. The loop then removes from the front, where the least recently asked for stand: a
  // 151st key pushes out one.
  drawn.delete(key)
  drawn.set(key, bytes)
  for (const oldest of drawn.keys()) {
    if (drawn.size <= DRAWN_KEPT) break
    drawn.delete(oldest)
  }
  return bytes
}

async function read(world: World, name: string, medium: Medium): Promise<MediaBytes | null> {
  switch (medium.kind) {
    case 'picture':
      return png(await drawPicture(medium.picture, medium.palette))
    case 'dish':
      return photo(dishPhoto(medium.dish))
    case 'goods':
      return photo(goodsPhoto(medium.picture, medium.room))
    // The braces give this case's photo a scope of its own; without them it would hide the photo
    // function from the other cases.
    case 'poster': {
      const photo = medium.photo ? await openMedium(world, medium.photo, 'image/resize,w_1200,h_1200') : null
      return png(await drawPoster(medium.poster, photo ?? undefined))
    }
    case 'character':
      return png(await drawCharacter(medium.figure))
    case 'characterStyle':
      return png(await drawCharacterStyle(medium.style))
    case 'scenery':
      return photo(scenery(medium.place))
    case 'showcase':
      return png(await drawShowcase(medium.showcase))
    case 'filled': {
      const open = (photo: string) => (photo ? openMedium(world, photo, 'image/resize,w_600,h_600') : null)
      // Results keep the order of the names, so the first two are the logo and the character, and
      // an empty name leaves a null in its place among the offers.
      const [logo, character, ...offers] = await Promise.all(
        [medium.logo, medium.character, ...medium.photos].map(open),
      )
      return png(
        await drawFilled(medium.showcase, { offers, logo: logo ?? null, character: character ?? null }),
      )
    }
    case 'cutout':
      return png(await drawCutout(medium.picture))
    case 'ground':
      return png(await drawGround(medium.ground, medium.shape))
    case 'canvas':
      return png(
        await drawCanvas(medium.document, (address) => openMedium(world, address.replace(MEDIA, ''))),
      )
    case 'film':
      return {
        type: 'video/mp4',
        bytes: await readFile(join(FILMS, `${medium.picture}-${medium.shape}.mp4`)),
      }
    case 'upload': {
      const bytes = await world.files.read(name)
      return bytes && { type: medium.type, bytes }
    }
    case 'marked': {
      const picture = await openMedium(world, medium.of)
      return picture && png(await drawMarked(picture.bytes))
    }
    case 'sharePoster': {
      const picture = await openMedium(world, medium.of, 'image/resize,w_1200,h_1200/quality,q_95')
      return picture && png(await drawSharePoster(picture.bytes, medium.title, medium.line))
    }
  }
}

/** Stands for an uploaded film, which nothing here can decode. */
const FILM_STILL = `<svg xmlns="http://www.w3.org/2000/svg" width="1280" height="720"><rect width="1280" height="720" fill="#1b1f27"/>
  <circle cx="640" cy="360" r="96" fill="#fff" opacity=".16"/><path d="M610 304l92 56-92 56z" fill="#fff"/></svg>`

const FORMATS: Readonly<Record<string, 'webp' | 'jpeg' | 'png'>> = { webp: 'webp', jpg: 'jpeg', png: 'png' }

/** Follows an instruction such as "image/resize,w_240,h_240,m_lfit,limit_1/quality,q_80/format,webp". */
async function process(source: Uint8Array | string, instruction: string): Promise<MediaBytes> {
  // A missing number gives NaN, and that or 0 becomes undefined, so a side without a number sets
  // no bound and quality falls to 85.
  const number = (name: string) =>
    Number(new RegExp(`,${name}_(\\d{1,5})`).exec(instruction)?.[1]) || undefined
  const [, wanted = ''] = /format,(\w+)/.exec(instruction) ?? []
  const format = FORMATS[wanted] ?? 'jpeg'
  // Turned upright by its EXIF orientation first, since the output drops that tag. It then fits
  // inside the box without growing: 800 by 400 with w_240,h_240 becomes 240 by 120, while 100 by
  // 50 keeps its size.
  const picture = sharp(typeof source === 'string' ? Buffer.from(source) : source)
    .rotate()
    .resize(number('w'), number('h'), { fit: 'inside', withoutEnlargement: true })
    .toFormat(format, { quality: Math.min(100, number('q') ?? 85) })
  return { type: `image/${format}`, bytes: await picture.toBuffer() }
}

async function openProcessed(world: World, name: string, medium: Medium, instruction: string) {
  if (medium.kind === 'film') {
    const time = Number(/t_(\d+)/.exec(instruction)?.[1] ?? 1000) / 1000
    return process(filmFrame(medium.picture, medium.shape, time), instruction)
  }
  // Opened without an instruction, which ends the recursion and lets several sizes of a drawn
  // medium share one drawing.
  const source = await openMedium(world, name)
  if (!source) return null
  return process(source.type.startsWith('video/') ? FILM_STILL : source.bytes, instruction)
}

export const characterStyleFile = (style: string) => `character-styles/v1/${style}.webp`

/** What the app asks for by itself, the same in every world and kept in none. */
function sampleMedium(name: string): Medium | undefined {
  const [, place = ''] = /^templates\/scenery\/(\w+)\.jpg$/.exec(name) ?? []
  if (isPlace(place)) return { kind: 'scenery', place }
  const [, style = ''] = /([^/]+)\.webp$/.exec(name) ?? []
  // The pattern takes just the last part of the path, so the whole name is compared too:
  // other/3d.webp is no sample.
  const isSample = isCharacterStyle(style) && name === characterStyleFile(style)
  return isSample ? { kind: 'characterStyle', style } : templateMedium(name)
}

/** A medium as it is stored, or as an instruction wants it. */
export async function openMedium(world: World, name: string, instruction = ''): Promise<MediaBytes | null> {
  // Looks at own keys only, so a name like toString can't reach the prototype. A stored record
  // comes before a sample of the same name.
  const medium = Object.hasOwn(world.state.media, name) ? world.state.media[name] : sampleMedium(name)
  if (!medium) return null
  const open = () =>
    instruction ? openProcessed(world, name, medium, instruction) : read(world, name, medium)
  // Whole uploads, which may be videos of up to 500 MB, stay out of the map, as its limit counts
  // entries and not bytes.
  if (medium.kind === 'upload' && !instruction) return open()
  // A record with photo, photos or of depends on names in its world, so its key is the world and
  // the name, as for an upload. Other records are their own key: the same dish in two worlds is
  // drawn once.
  const isShared = medium.kind !== 'upload' && !('photo' in medium || 'photos' in medium || 'of' in medium)
  return once(JSON.stringify([isShared ? medium : `${world.id}/${name}`, instruction]), open)
}
