import { beforeEach, expect, it, vi } from 'vitest'
import { prepareImageFile, readImageSize, type PreparedImage } from '@/core/media/imageIntake'
import { probeVideoMetadata } from '@/core/media/videoMetadata'
import { fileBaseName, inspectUploadMedia } from './pickedMedia'

vi.mock('@/core/media/videoMetadata')
vi.mock('@/core/media/imageIntake', async (load) => ({
  ...(await load<object>()),
  prepareImageFile: vi.fn(),
  readImageSize: vi.fn(),
}))

const shown = new Set<string>()
beforeEach(() => {
  shown.clear()
  vi.spyOn(URL, 'createObjectURL').mockImplementation(() => {
    shown.add('blob:1')
    return 'blob:1'
  })
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation((url) => void shown.delete(url))
})

const outcome = async (file: File) => {
  const inspected = await inspectUploadMedia(file)
  return 'problem' in inspected ? inspected.problem : inspected.media
}
const film = (content = 'x') => new File([content], 'a.mov', { type: 'video/quicktime' })
const size = { width: 1920, height: 1080 }

it.each<[string, Awaited<ReturnType<typeof probeVideoMetadata>>, string | number]>([
  ['just under a minute', { ...size, duration: 59.6 }, 60],
  ['just over a minute', { ...size, duration: 60.4 }, 'up.errVideoTooLong'],
  ['without an end', { ...size, duration: Infinity }, 'up.errVideoDuration'],
  ['of sound alone', { width: 0, height: 0, duration: 9 }, 'up.errVideoFrame'],
  ['that does not play', 'error', 'up.errVideoPlay'],
  ['that does not load', 'timeout', 'up.errVideoTimeout'],
])('looks at a film %s', async (_, metadata, expected) => {
  vi.mocked(probeVideoMetadata).mockResolvedValue(metadata)
  const isTaken = typeof expected === 'number'
  expect(await outcome(film())).toEqual(
    isTaken ? { kind: 'video', url: 'blob:1', ...size, duration: expected } : expected,
  )
  expect(shown.size).toBe(isTaken ? 1 : 0)
})

const photo = new File(['x'], 'a.jpg', { type: 'image/jpeg' })
const refused = (problem: 'type' | 'pixels' | 'unsupported'): PreparedImage => ({ ok: false, problem })
const passed: PreparedImage = { ok: true, file: photo, prepared: false }

it.each<[string, File, PreparedImage, typeof size | null, unknown]>([
  ['that fits', photo, passed, size, { kind: 'image', url: 'blob:1', ...size, duration: 0 }],
  ['that nothing can show', photo, passed, null, 'up.errDecode'],
  ['of 101 megapixels', photo, passed, { width: 10_100, height: 10_000 }, 'up.errImagePixels'],
  ['of a phone behind another name', photo, refused('unsupported'), size, 'up.errDecode'],
  ['in a format of other phones', new File(['x'], 'a.heic'), refused('unsupported'), size, 'up.errType'],
])('looks at a picture %s', async (_, file, prepared, measured, expected) => {
  vi.mocked(prepareImageFile).mockResolvedValue(prepared)
  vi.mocked(readImageSize).mockResolvedValue(measured)
  expect(await outcome(file)).toEqual(expected)
})

it('refuses an empty film', async () => {
  expect(await outcome(film(''))).toBe('up.errVideoEmpty')
})

it.each([
  ['summer.sale.mp4', 'summer.sale'],
  ['poster', 'poster'],
  ['Lunch menu 👩‍🍳.png', 'Lunch menu '],
])('names a work after its file %s', (name, expected) => {
  expect(fileBaseName(new File([], name), 13)).toBe(expected)
})
