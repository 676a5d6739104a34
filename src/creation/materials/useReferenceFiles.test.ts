import { effectScope, reactive, ref } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { probeVideoMetadata } from '@/core/media/videoMetadata'
import { createCreationDraft } from '../engine/draft/creationDraft'
import { probeReferenceFile } from './referenceFile'
import { useReferenceFiles } from './useReferenceFiles'

vi.mock('@/core/media/videoMetadata')

const MB = 1024 * 1024
function fileOf(type: string, size = 1): File {
  return Object.defineProperty(new File([], 'x', { type }), 'size', { value: size })
}
const runsFor = (...seconds: number[]) => {
  for (const duration of seconds)
    vi.mocked(probeVideoMetadata).mockResolvedValueOnce({ width: 0, height: 0, duration })
}

let uploads: (string | ApiError)[]
beforeEach(() => {
  uploads = []
  vi.mocked(probeVideoMetadata).mockReset().mockResolvedValue('timeout')
  vi.spyOn(apiClient, 'post').mockImplementation(async () => {
    const outcome = uploads.shift()
    if (typeof outcome !== 'string') throw outcome
    return { code: 0, message: '', data: { url: outcome } } as never
  })
})

it.each([
  ['video', 'video/mp4', 30 * MB, 15, 15],
  ['video', 'video/mp4', 30 * MB + 1, 5, 'creatorFlow.referenceSize'],
  ['audio', 'audio/wav', 10 * MB + 1, 5, 'creatorFlow.referenceSize'],
  ['audio', 'audio/x-m4a', 10 * MB, 5, 5],
  ['video', 'video/x-matroska', 1, 5, 'creatorFlow.referenceType'],
  ['video', 'video/mp4', 1, 15.1, 'creatorFlow.referenceDuration'],
  ['video', 'video/webm', 1, Infinity, 'creatorFlow.referenceDecode'],
  ['audio', 'audio/mpeg', 1, null, 'creatorFlow.referenceDecode'],
] as const)(
  'takes a %s that the generator can use: %s, %i bytes, %s seconds',
  async (kind, type, size, seconds, found) => {
    if (seconds !== null) runsFor(seconds)
    expect(await probeReferenceFile(fileOf(type, size), kind)).toBe(found)
  },
)

const clip = fileOf('video/mp4')
const open = () => {
  const draft = reactive(createCreationDraft())
  const shown = ref(draft)
  const files = effectScope().run(() => useReferenceFiles(() => shown.value))
  if (!files) throw new Error('No scope')
  return { draft, shown, files }
}

it('refuses what is too much together before anything is uploaded', async () => {
  const { draft, files } = open()
  runsFor(8, 8)
  await files.add('video', [clip, clip])
  expect(files.problem.value).toBe(t('creatorFlow.referenceDuration'))

  Object.assign(draft, { refVideos: ['/a', '/b'], referenceDurations: { '/a': 8 } })
  runsFor(8)
  await files.add('video', [clip])
  expect(files.problem.value).toBe(t('creatorFlow.referenceDuration'))
  await files.add('video', [clip, clip])
  expect(files.problem.value).toBe(t('creator.refHint'))
  expect(apiClient.post).not.toHaveBeenCalled()
})

it('keeps what was uploaded before one failed', async () => {
  const { draft, files } = open()
  runsFor(4, 5)
  uploads = ['/a', new ApiError('', { isTransportError: true })]
  await files.add('video', [clip, clip])
  expect(draft).toMatchObject({ refVideos: ['/a'], referenceDurations: { '/a': 4 } })
  expect(files.problem.value).toBe(t('aic.uploadFailed'))
})

it('puts nothing into a draft that is no longer shown', async () => {
  const { draft, shown, files } = open()
  runsFor(4)
  uploads = ['/a']
  const adding = files.add('video', [clip])
  shown.value = reactive(createCreationDraft())
  await adding
  expect([draft.refVideos, shown.value.refVideos]).toEqual([[], []])
  expect(files.isUploading.value).toBe(false)
})
