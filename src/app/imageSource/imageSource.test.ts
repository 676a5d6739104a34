import { mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { openImageInput, waitingInput } from '@/core/media/imageSource'
import * as camera from '@/core/platform/camera'
import * as platform from '@/core/platform/platform'
import { useImageSource } from './useImageSource'

const photo = new File(['noodles'], 'photo-1.jpg', { type: 'image/jpeg' })
let input: HTMLInputElement
let picked: string[]

beforeEach(() => {
  input = document.createElement('input')
  input.type = 'file'
  picked = []
  input.addEventListener('click', () => picked.push('album'))
  input.addEventListener('change', () => picked.push(input.files?.[0]?.name ?? ''))
})

async function open() {
  vi.spyOn(platform, 'getPlatform').mockReturnValue('android')
  const page = { render: () => null }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:any*', component: page }],
  })
  await router.push('/')
  const choices: ReturnType<typeof useImageSource>[] = []
  const setup = () => (choices.push(useImageSource()), () => null)
  mount({ setup }, { global: { plugins: [router] } })
  openImageInput(input)
  const [choice] = choices
  if (!choice) throw new Error('nothing mounted')
  return { ...choice, router }
}

it('offers the choice on Android only', async () => {
  openImageInput(input)
  expect([picked, waitingInput.value]).toEqual([['album'], null])
  input.disabled = true
  await open()
  expect(waitingInput.value).toBeNull()
})

it('puts a photo into the input, unless the merchant has gone on', async () => {
  const { openCamera, router } = await open()
  const takePhoto = vi.spyOn(camera, 'takePhoto').mockResolvedValue(photo)
  await openCamera()
  expect([picked, waitingInput.value]).toEqual([['photo-1.jpg'], null])

  openImageInput(input)
  takePhoto.mockImplementation(() => router.push('/devices').then(() => photo))
  await openCamera()
  expect([picked, waitingInput.value]).toEqual([['photo-1.jpg'], null])
})

it('says why there is no photo and lets the merchant try again', async () => {
  const { openCamera, problem } = await open()
  const takePhoto = vi.spyOn(camera, 'takePhoto').mockResolvedValue('denied')
  await openCamera()
  expect([problem.value, waitingInput.value]).toEqual(['denied', input])
  takePhoto.mockRejectedValue(new Error('no camera code'))
  await openCamera()
  expect(problem.value).toBe('unavailable')
  takePhoto.mockResolvedValue('cancelled')
  await openCamera()
  expect([picked, waitingInput.value]).toEqual([[], null])
})
