import { effectScope, nextTick, ref } from 'vue'
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { checkCharacters, listCharacters, type Character } from '@/core/api/characters'
import { uploadImage } from '@/core/api/upload'
import { prepareImageFile } from '@/core/media/imageIntake'
import { useAvatarPicker } from './useAvatarPicker'

vi.mock('@/core/api/characters')
vi.mock('@/core/api/upload')
vi.mock('@/core/media/imageIntake', async (original) => ({
  ...(await original<object>()),
  prepareImageFile: vi.fn(),
}))

const character = (id: number, available = true): Character => ({
  source: 'official',
  id,
  name: `Character ${id}`,
  url: `/media/${id}.png`,
  available,
  isDefault: false,
})
const envelope = <T>(data: T) => ({ code: 0, message: '', data })
const [ming, yan, gone] = [character(1), character(2), character(3, false)] as const
const file = new File(['picture'], 'me.png', { type: 'image/png' })

beforeEach(() => {
  vi.resetAllMocks()
  const library = { official: [ming, yan, gone], personal: [], default: null }
  vi.mocked(listCharacters).mockResolvedValue(envelope(library))
  vi.mocked(checkCharacters).mockResolvedValue(envelope({ unavailableRefs: [], unavailableUrls: [] }))
  vi.mocked(prepareImageFile).mockResolvedValue({ ok: true, file, prepared: false })
  vi.mocked(uploadImage).mockResolvedValue(envelope({ url: '/media/me.png' }))
})

async function openPicker() {
  const show = ref(false)
  const picker = effectScope().run(() =>
    useAvatarPicker(
      () => show.value,
      () => yan.url,
    ),
  )
  if (!picker) throw new Error('no picker')
  show.value = true
  await flushPromises()
  const picked = () => picker.characters.filter(picker.isPicked).map(({ id }) => id)
  return { show, picker, picked }
}

it('marks the present picture until another one is picked', async () => {
  const { picker, picked } = await openPicker()
  expect(picked()).toEqual([2])
  picker.pick(gone)
  expect(picked()).toEqual([2])
  picker.pick(ming)
  expect(picked()).toEqual([1])
  expect(await picker.confirm()).toBe(ming.url)
  await picker.upload(file)
  expect([picked(), await picker.confirm()]).toEqual([[], '/media/me.png'])
  expect(checkCharacters).toHaveBeenCalledTimes(1)
})

it('does not hand over a character that has gone since, and keeps one that could not be checked', async () => {
  const { picker } = await openPicker()
  picker.pick(ming)
  vi.mocked(checkCharacters).mockRejectedValueOnce(new Error('offline'))
  expect([await picker.confirm(), picker.problem, picker.selection?.url]).toEqual([
    null,
    'set.avatarReadFailed',
    ming.url,
  ])
  vi.mocked(checkCharacters).mockResolvedValue(
    envelope({ unavailableRefs: [{ source: 'official', id: 1 }], unavailableUrls: [] }),
  )
  expect([await picker.confirm(), picker.problem, picker.selection]).toEqual([null, 'set.avatarGone', null])
  expect(listCharacters).toHaveBeenCalledTimes(2)
})

it.each([
  ['type', 'set.avatarFileInvalid'],
  ['corrupt', 'u.imageCorrupt'],
] as const)('refuses a file with the problem "%s"', async (problem, key) => {
  vi.mocked(prepareImageFile).mockResolvedValue({ ok: false, problem })
  const { picker } = await openPicker()
  await picker.upload(file)
  expect([picker.problem, picker.running]).toEqual([key, null])
  expect(uploadImage).not.toHaveBeenCalled()
})

it('opens anew each time, whatever was still being uploaded', async () => {
  const { show, picker } = await openPicker()
  picker.tab = 'upload'
  const upload = picker.upload(file)
  show.value = false
  await nextTick()
  show.value = true
  await upload
  await flushPromises()
  expect(picker).toMatchObject({ tab: 'official', selection: null, uploaded: '', running: null })
})
