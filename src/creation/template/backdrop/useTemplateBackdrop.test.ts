import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { computed, effectScope, ref } from 'vue'
import { uploadImage } from '@/core/api/upload'
import { prepareImageFile } from '@/core/media/imageIntake'
import { loadBackdrops } from '@/templates/catalog/backdrops'
import type { BackdropItem } from '@/templates/catalog/rows'
import { backdropFromLibrary } from '../../engine/draft/backdrop'
import { createCreationDraft } from '../../engine/draft/creationDraft'
import { useTemplateBackdrop } from './useTemplateBackdrop'

vi.mock('@/core/api/upload')
vi.mock('@/templates/catalog/backdrops')
vi.mock('@/core/media/imageIntake', async (original) => ({
  ...(await original<typeof import('@/core/media/imageIntake')>()),
  prepareImageFile: vi.fn(),
}))

const scene = (id: number): BackdropItem => ({
  id,
  code: `scene-${id}`,
  imageUrl: `https://media.example/${id}.jpg`,
})
const photo = new File(['x'], `${'麵'.repeat(120)}.jpg`, { type: 'image/jpeg' })

beforeEach(() => {
  vi.mocked(loadBackdrops).mockResolvedValue([scene(1), scene(2)])
  vi.mocked(prepareImageFile).mockImplementation((file) =>
    Promise.resolve({ ok: true, file, prepared: false }),
  )
  vi.mocked(uploadImage).mockResolvedValue({
    code: 0,
    message: '',
    data: { url: 'https://media.example/own.jpg' },
  })
})

function openChoice() {
  const draft = ref({ ...createCreationDraft(11), backdrop: backdropFromLibrary(scene(1)) })
  const [isUploading, problem] = [ref(false), ref('')]
  const work = { draft, problem, isLocked: computed(() => isUploading.value) }
  const choice = effectScope().run(() => useTemplateBackdrop(work as never, isUploading))
  if (!choice) throw new Error('no scope')
  return { draft, saveProblem: problem, ...choice }
}

it('tells of a withdrawn scene once the library is known, and when the service refuses it', async () => {
  vi.mocked(loadBackdrops).mockRejectedValueOnce(new Error('offline'))
  const { isGone, refresh, saveProblem, state } = openChoice()
  await flushPromises()
  expect([state.value, isGone.value]).toEqual(['failed', false])
  await refresh()
  expect(isGone.value).toBe(false)
  vi.mocked(loadBackdrops).mockResolvedValue([scene(2)])
  saveProblem.value = 'This scene is no longer available.'
  await flushPromises()
  expect(isGone.value).toBe(true)
})

it('takes a picture of the merchant’s own', async () => {
  const { draft, upload, isUploading } = openChoice()
  const uploading = upload(photo)
  expect(isUploading.value).toBe(true)
  await uploading
  const url = 'https://media.example/own.jpg'
  expect(draft.value.backdrop).toEqual({ source: 'upload', url, name: '麵'.repeat(100) })
  expect(isUploading.value).toBe(false)
})

it.each([
  ['no picture', () => {}, new File(['x'], 'menu.pdf'), 'Choose a JPG'],
  [
    'a damaged one',
    () => vi.mocked(prepareImageFile).mockResolvedValue({ ok: false, problem: 'corrupt' }),
    photo,
    'may be damaged',
  ],
  [
    'a lost upload',
    () => vi.mocked(uploadImage).mockRejectedValue(new Error()),
    photo,
    'Your current scene is kept',
  ],
])('keeps the scene after %s', async (_, arrange, file, told) => {
  arrange()
  const { draft, upload, isUploading, problem } = openChoice()
  const { backdrop } = draft.value
  await upload(file)
  expect([draft.value.backdrop, isUploading.value]).toEqual([backdrop, false])
  expect(problem.value).toContain(told)
})

it('leaves another draft alone when an upload ends late', async () => {
  const { draft, upload } = openChoice()
  const uploading = upload(photo)
  draft.value = createCreationDraft(12) as never
  await uploading
  expect(draft.value.backdrop).toBeUndefined()
})
