import { effectScope } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { uploadImage, uploadVideo } from '@/core/api/upload'
import { prepareImageFile } from '@/core/media/imageIntake'
import { probeVideoDuration } from './mediaFiles'
import { useMediaUpload } from './useMediaUpload'

vi.mock('@/core/api/upload')
vi.mock('@/core/media/imageIntake', async (original) => ({
  ...(await original<object>()),
  prepareImageFile: vi.fn(),
}))
vi.mock('./mediaFiles', async (original) => ({
  ...(await original<object>()),
  probeVideoDuration: vi.fn(),
}))

const photo = new File(['p'], 'tea.jpg', { type: 'image/jpeg' })
const film = new File(['f'], 'tea.MP4')
const stored = (url: string) => ({ code: 0, message: '', data: { url } })

beforeEach(() => {
  vi.mocked(prepareImageFile).mockImplementation(async (file) => ({ ok: true, file, prepared: false }))
  vi.mocked(probeVideoDuration).mockResolvedValue(60)
  vi.mocked(uploadImage).mockReset().mockResolvedValue(stored('/photo'))
  vi.mocked(uploadVideo).mockReset().mockResolvedValue(stored('/film'))
})

async function pick(files: File[], present = 0) {
  const states: boolean[] = []
  const media = effectScope().run(() => useMediaUpload((uploading) => states.push(uploading)))
  if (!media) throw new Error('no rail')
  const added = await media.upload(files, present)
  const sent = vi.mocked(uploadImage).mock.calls.length + vi.mocked(uploadVideo).mock.calls.length
  return { added, sent, states, error: media.error.value }
}

it('adds photos and films in the order in which they were picked', async () => {
  expect(await pick([film, photo], 4)).toEqual({
    added: [
      { type: 'video', url: '/film' },
      { type: 'image', url: '/photo' },
    ],
    sent: 2,
    states: [true, false],
    error: '',
  })
})

it.each<[string, string, number, () => unknown, number?]>([
  ['there are too many', 'prod.mediaLimit', 0, () => {}, 5],
  ['a film is too long', 'prod.videoTooLong', 0, () => vi.mocked(probeVideoDuration).mockResolvedValue(61)],
  [
    'a film has no end',
    'prod.videoUnplayable',
    0,
    () => vi.mocked(probeVideoDuration).mockResolvedValue(Infinity),
  ],
  [
    'a photo is broken',
    'u.imageCorrupt',
    0,
    () => vi.mocked(prepareImageFile).mockResolvedValue({ ok: false, problem: 'corrupt' }),
  ],
  [
    'the second upload fails',
    'prod.uploadFailed',
    2,
    () => vi.mocked(uploadVideo).mockRejectedValue(new Error()),
  ],
])('adds nothing when %s', async (_, error, sent, arrange, present = 0) => {
  arrange()
  expect(await pick([photo, film], present)).toMatchObject({ added: null, error, sent })
})
