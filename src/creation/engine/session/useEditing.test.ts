import { effectScope, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { uploadImage } from '@/core/api/upload'
import { prepareImageFile } from '@/core/media/imageIntake'
import { t } from '@/core/messages/catalog'
import { createCreationDraft, type CreationDraft } from '../draft/creationDraft'
import { useCreatorState } from './useCreatorState'
import { useEditing } from './useEditing'

vi.mock('@/core/api/upload')
vi.mock('@/core/media/imageIntake', async (load) => ({
  ...(await load<object>()),
  prepareImageFile: vi.fn(),
}))

const url = (name: string) => `https://media.example.com/${name}`
const photos = (...names: string[]) => names.map((name) => new File(['x'], name))

function open(changes: Partial<CreationDraft>) {
  const draft = { ...createCreationDraft(11), ...changes }
  const unsaved = { saved: null, ad: null, adId: 0, generation: null, isEmpty: false, mayArrive: false }
  const known = { ...unsaved, lacksAd: false, formerCurrency: '' }
  const opened = { ...known, draft, baseline: null, step: 'brief', problem: '', draftId: ref('1') } as const
  vi.mocked(prepareImageFile).mockImplementation(async (file) => ({ ok: true, file, prepared: false }))
  vi.mocked(uploadImage).mockImplementation(async (file) => {
    const { name } = file as File
    if (name === 'lost.jpg') throw new Error('no signal')
    return { code: 0, message: '', data: { url: url(name) } }
  })
  const editor = effectScope().run(() => {
    const state = useCreatorState(opened, () => false)
    return { state, ...useEditing(state) }
  })
  if (!editor) throw new Error('no scope')
  return editor
}

const five = Array.from({ length: 5 }, (_, n) => url(`${n}`))
it.each([
  [[], ['a.jpg', 'b.png'], ['a.jpg', 'b.png'], ''],
  [[], ['a.jpg', 'b.pdf', 'c.jpg'], ['a.jpg'], 'creatorFlow.imageTypeInvalid'],
  [[], ['a.jpg', 'lost.jpg', 'c.jpg'], ['a.jpg'], 'aic.uploadFailed'],
  [five, ['a.jpg', 'b.jpg'], ['a.jpg'], 'aic.imageLimit'],
])('adds pictures to %j until one will not do: %j', async (images, files, added, problem) => {
  const { state, upload } = open({ images: [...images] })
  await upload(photos(...files))
  expect(state.draft.value.images).toEqual([...images, ...added.map(url)])
  expect(state.problem.value).toBe(problem && t(problem))
})

it('puts one picture in the place of the one that a remix is made after', async () => {
  const { state, upload } = open({ mode: 'remix', reference: url('old.jpg') })
  await upload(photos('new.jpg', 'other.jpg'), true)
  expect([state.draft.value.reference, state.draft.value.images]).toEqual([url('new.jpg'), []])
})

it('gives a draft the products and the logo of its store alone', () => {
  const { state, selectStore } = open({ logo: url('logo.png') })
  selectStore(12)
  expect(state.draft.value).toMatchObject({ storeId: 12, logo: '', items: [] })
})
