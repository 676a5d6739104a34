import { effectScope, nextTick, shallowRef } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { createPendingMaterials, type PendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { useMaterialUploads } from './useMaterialUploads'

const photo = (name: string) => new File(['x'], name, { type: 'image/png' })

let answers: (string | ApiError)[]
beforeEach(() => {
  vi.spyOn(apiClient, 'post').mockImplementation(async () => {
    const answer = answers.shift()
    if (typeof answer !== 'string') throw answer
    return { code: 0, message: '', data: { url: answer } } as never
  })
})

function open(images: string[] = []) {
  const draft = shallowRef({ ...createCreationDraft(1), images })
  const materials = shallowRef<PendingMaterials>(createPendingMaterials())
  const told: string[] = []
  const uploads = effectScope().run(() =>
    useMaterialUploads({
      draft: () => draft.value,
      materials: () => materials.value,
      take: (next) => (materials.value = next),
      tell: (status) => told.push(status),
    }),
  )
  if (!uploads) throw new Error('No scope')
  return { draft, materials, told, uploads }
}

it('keeps what arrived, and says of each other picture why it did not', async () => {
  const { materials, told, uploads } = open([...'abc'])
  answers = ['/1', 'a', new ApiError('Too dark.', { code: 400 }), '/2', '/3']
  const names = ['one', 'again', 'dark', 'two', 'three', 'four']
  await uploads.addImages(names.map(photo))
  expect(materials.value.images).toEqual(['/1', '/2', '/3'])
  expect(told.at(-1)?.split('\n')).toEqual([
    '3 images added. Tap a tag to set how each is used.',
    'again: This image is already added',
    'dark: Too dark',
    expect.stringMatching(/^four: Limit reached/),
  ])
})

it('is given up with the draft that it was for', async () => {
  const { draft, materials, told, uploads } = open()
  answers = ['/1']
  const adding = uploads.addImages([photo('one')])
  draft.value = { ...createCreationDraft(2), images: [] }
  await adding
  await nextTick()
  expect([materials.value.images, told.at(-1), uploads.isUploading.value]).toEqual([[], '', false])
})
