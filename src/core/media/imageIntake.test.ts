/*
 * Runs picked files through `prepareImageFile` with a made-up codec in place of the browser's, so
 * that picture size, orientation and encoded byte counts are chosen by each test. The files hold
 * just the few leading bytes that tell a format, or too many zero bytes where size matters. The
 * cases follow the intake's order: refusal by type, passing on unchanged, encoding anew,
 * shrinking, turning upright. The last table reads orientation from hand-written JPEG headers,
 * without a codec.
 */
import { expect, it, vi } from 'vitest'
import { jpegOrientation } from './fileBytes'
import type { ImageCodec } from './imageCodec'
import { checkImageType, MAX_IMAGE_BYTES, prepareImageFile } from './imageIntake'

/**
 * One byte per character code. A plain string in a `File` would be stored as UTF-8, which turns
 * `\xff` into two bytes and spoils the headers below.
 */
const bytes = (text: string) => Uint8Array.from(text, (character) => character.charCodeAt(0))
const file = (name: string, type = '', content = '') => new File([bytes(content)], name, { type })
/**
 * One byte over the limit, which is enough to force encoding anew.
 */
const big = (name: string, type: string) => new File([new Uint8Array(MAX_IMAGE_BYTES + 1)], name, { type })

/** A phone that knows every picture, of this size, and writes files of these sizes one after the other. */
function phone(width: number, height: number, sizes: number[] = [1], orientation = 1) {
  const release = vi.fn()
  // Each call takes the next size off the list. Once the list is used up the blob is empty, which
  // the intake treats as a failed encoding.
  const encode = vi.fn<ImageCodec['encode']>(
    async (_image, _width, _height, type) => new Blob([new Uint8Array(sizes.shift() ?? 0)], { type }),
  )
  return {
    decode: vi.fn(async () => ({ width, height, source: document.createElement('canvas'), release })),
    encode,
    orientation: async () => orientation,
    release,
  } satisfies ImageCodec & { release: unknown }
}

it.each([
  ['a film that calls itself a photo', file('a.jpg', 'image/jpeg', '\0\0\0\x18ftypisom'), 'type'],
  ['an old film', file('a.png', '', 'RIFF\0\0\0\0AVI '), 'type'],
  ['an animation', file('a.gif', 'image/gif'), 'type'],
  ['a phone photo in another format', file('a.HEIC', '', '\0\0\0\x18ftypheic'), 'type'],
  ['an unknown type despite its name', file('a.jpg', 'application/pdf'), 'type'],
  ['more than 100 megapixels', big('a.jpg', 'image/jpeg'), 'pixels'],
])('refuses %s', async (_, picked, problem) => {
  // 10,001 × 10,000 is 100,010,000 pixels, just over the limit. The last row alone gets as far as
  // decoding; the others stop at the type.
  expect(await prepareImageFile(picked, {}, phone(10_001, 10_000))).toEqual({ ok: false, problem })
})

it('passes a small upright picture on, under a name that fits', async () => {
  const photo = file('Lunch.JPEG', 'image/pjpeg')
  expect(await prepareImageFile(photo, {}, phone(1, 1))).toEqual({ ok: true, file: photo, prepared: false })
  // The declared type wins over the name: `image/jpg` is read as JPEG, so just the last ending
  // changes and `menu.v2` stays whole.
  const renamed = await prepareImageFile(file('menu.v2.png', 'image/jpg'), {}, phone(1, 1))
  expect(renamed).toMatchObject({ ok: true, file: { name: 'menu.v2.jpg', type: 'image/jpeg' } })
  expect(checkImageType(file('photo.webp'))).toBeNull()
})

it.each([
  ['avif', 'image/avif'],
  ['heic', 'image/heic'],
])('encodes a photo anew that is %s behind another name', async (brand, type) => {
  const codec = phone(4000, 3000)
  const photo = file('IMG_1.jpg', 'image/jpeg', `\0\0\0\x18ftyp${brand}`)
  expect(await prepareImageFile(photo, {}, codec)).toMatchObject({
    prepared: true,
    file: { name: 'IMG_1.webp', type: 'image/webp' },
  })
  // The decoder is handed the type found in the bytes, not the `image/jpeg` that the file claims.
  expect(codec.decode).toHaveBeenCalledWith(expect.objectContaining({ type }))
  const blind = { ...codec, decode: () => Promise.reject(new Error('unknown')) }
  // A decoder that fails here means an unknown format, not a damaged file, so the answer is not
  // `corrupt`.
  expect(await prepareImageFile(photo, {}, blind)).toMatchObject({ problem: 'unsupported' })
})

it('shrinks a picture until it is small enough', async () => {
  // The first result is one byte too large, the second exactly at the limit, which still passes.
  const codec = phone(8000, 6000, [MAX_IMAGE_BYTES + 1, MAX_IMAGE_BYTES])
  const result = await prepareImageFile(big('a.png', 'image/png'), {}, codec)
  expect(result).toMatchObject({ ok: true, prepared: true, file: { name: 'a.webp' } })
  // The scale starts at 4096 / 8000 = 0.512. The second try uses 0.512 × 0.72 = 0.36864, so 8000
  // becomes 2949 and 6000 becomes 2212.
  expect(codec.encode.mock.calls.map(([, ...request]) => request)).toEqual([
    [4096, 3072, 'image/webp', 0.86],
    [2949, 2212, 'image/webp', 0.8],
  ])
  expect(codec.release).toHaveBeenCalledOnce()

  const stubborn = phone(8000, 6000, Array(6).fill(MAX_IMAGE_BYTES + 1))
  expect(await prepareImageFile(big('a.jpg', 'image/jpeg'), {}, stubborn)).toMatchObject({
    problem: 'failed',
  })
  expect(stubborn.encode).toHaveBeenCalledTimes(6)
})

it('stands a photo upright, or takes it as it is when that fails', async () => {
  const photo = file('a.jpg', 'image/jpeg')
  // Orientation 6 is above 1, so even a small JPEG is encoded anew, and stays a JPEG.
  const upright = await prepareImageFile(photo, {}, phone(3000, 4000, [1], 6))
  expect(upright).toMatchObject({ ok: true, prepared: true, file: { type: 'image/jpeg' } })
  // An empty result counts as failure, yet the original already fits and is passed on instead of
  // being refused.
  expect(await prepareImageFile(photo, {}, phone(3000, 4000, [0], 6))).toMatchObject({
    ok: true,
    file: photo,
  })
})

it('tries other formats and looks for damage only where asked', async () => {
  const blind = { ...phone(1, 1), decode: () => Promise.reject(new Error('unknown')) }
  const photo = file('a.heic', 'image/heic')
  expect(await prepareImageFile(photo, { anyImage: true }, phone(9, 9))).toMatchObject({
    file: { name: 'a.webp' },
  })
  expect(await prepareImageFile(photo, { anyImage: true }, blind)).toMatchObject({ problem: 'unsupported' })
  const cut = file('a.png', 'image/png')
  expect(await prepareImageFile(cut, { verifyDecode: true }, blind)).toMatchObject({ problem: 'corrupt' })
  // Without `verifyDecode` a small PNG is never decoded, so the failing decoder goes unnoticed.
  expect(await prepareImageFile(cut, {}, blind)).toMatchObject({ ok: true })
})

/**
 * The length `\x22` is 34 bytes and counts itself, yet the samples below end earlier. A reader
 * that insisted on the whole segment would not find their orientation.
 */
const exif = (tiff: string) => `\xff\xe1\0\x22Exif\0\0${tiff}`

it.each([
  ['little-endian', exif('II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0\x06\0\0\0'), 6],
  [
    'behind another segment',
    '\xff\xe0\0\x04ab' + exif('MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\x08\0\0'),
    8,
  ],
  ['out of range', exif('II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0\x09\0\0\0'), 1],
  ['cut short', exif('II*\0\x08\0\0\0\x01\0'), 1],
  [
    'behind the picture',
    '\xff\xda\0\x02' + exif('II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0\x06\0\0\0'),
    1,
  ],
])('reads how a photo was held: %s', async (_, segments, orientation) => {
  // What is out of range, cut short or placed after the picture data gives 1, which the intake
  // takes as already upright.
  expect(await jpegOrientation(file('a.jpg', '', `\xff\xd8${segments}`))).toBe(orientation)
})
