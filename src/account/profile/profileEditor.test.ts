import { effectScope, nextTick } from 'vue'
import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { getEmailStatus, getProfile, updateProfile } from '@/core/api/auth'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { visitStorage } from '@/core/storage/phoneStorage'
import { signInAs } from '@/core/stores/signInAs'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { isDisplayName } from './profileDraft'
import { useProfileEditor } from './useProfileEditor'

vi.mock('@/core/api/auth')
vi.mock('@/ui/sheets/confirm')

const DRAFT = 'tarvo-profile-editor-draft-v1:1'
const profile = {
  id: 1,
  username: 'mei.noodles',
  nickname: 'Mei',
  avatarUrl: '/media/mei.png',
  email: 'mei@shop.hk',
  profileVersion: 5,
} as UserInfo
const envelope = <T>(data: T) => ({ code: 0, message: '', data })
const conflict = new ApiError('', { code: 409, data: { reason: 'profile_conflict' } })

beforeEach(() => {
  vi.resetAllMocks()
  vi.mocked(getEmailStatus).mockResolvedValue(envelope({ enabled: true }))
  vi.mocked(getProfile).mockResolvedValue(envelope(profile))
})

async function openEditor() {
  signInAs(1)
  const editor = effectScope().run(useProfileEditor)
  if (!editor) throw new Error('no editor')
  await flushPromises()
  return editor
}
type Editor = Awaited<ReturnType<typeof openEditor>>
const says = ({ status }: Editor) => status && { ...status.words, isError: status.isError }

it.each([
  ['  Mei  ', true],
  ['🍜'.repeat(30), true],
  ['麵'.repeat(31), false],
  ['   ', false],
  ['\u200b\u200e', false],
  ['Mei\nWong', false],
])('%j as a display name: %s', (name, isGood) => {
  expect(isDisplayName(name)).toBe(isGood)
})

it('saves what was changed on the profile that was read, and goes on from the answer', async () => {
  vi.mocked(updateProfile).mockImplementation(async ({ nickname }) =>
    envelope({ ...profile, nickname: nickname ?? '', profileVersion: 6 }),
  )
  const editor = await openEditor()
  editor.edit({ nickname: 'Auntie Mei' })
  expect(says(editor)).toEqual({ key: 'set.unsavedNote', isError: false })
  expect(await editor.save()).toBe(true)
  expect(updateProfile).toHaveBeenLastCalledWith({ nickname: 'Auntie Mei', expectedProfileVersion: 5 })
  expect([editor.isDirty, sessionStorage.getItem(DRAFT), useUserStore().userInfo?.nickname]).toEqual([
    false,
    null,
    'Auntie Mei',
  ])

  editor.edit({ avatarUrl: '/media/cat.png' })
  await editor.save()
  expect(updateProfile).toHaveBeenLastCalledWith({
    nickname: 'Auntie Mei',
    avatarUrl: '/media/cat.png',
    expectedProfileVersion: 6,
  })
})

it('keeps a name that is still being typed, as long as it is', async () => {
  const editor = await openEditor()
  editor.keepDraft({ nickname: 'Auntie' })
  expect([editor.isDirty, (await openEditor()).edited.nickname]).toEqual([false, 'Auntie'])
  editor.keepDraft({ nickname: 'Mei' })
  expect((await openEditor()).edited.nickname).toBe('Mei')
})

it('takes an own save without an answer for no change made elsewhere', async () => {
  const editor = await openEditor()
  vi.mocked(updateProfile).mockRejectedValueOnce(new ApiError('', { isTransportError: true }))
  editor.edit({ nickname: 'Auntie Mei' })
  expect(await editor.save()).toBe(t('common.unconfirmed'))

  vi.mocked(getProfile).mockResolvedValue(envelope({ ...profile, nickname: 'Auntie Mei', profileVersion: 6 }))
  vi.mocked(updateProfile).mockResolvedValue(envelope({}))
  editor.edit({ nickname: 'Auntie' })
  expect(await editor.save()).toBe(true)
  expect(updateProfile).toHaveBeenLastCalledWith({ nickname: 'Auntie', expectedProfileVersion: 6 })
})

it('keeps the edits when the profile was changed elsewhere, until the merchant loads the latest', async () => {
  vi.mocked(updateProfile).mockRejectedValue(conflict)
  const editor = await openEditor()
  editor.edit({ nickname: 'Auntie Mei' })
  expect(await editor.save()).toContain('changed on another page')
  vi.mocked(getProfile).mockResolvedValue(envelope({ ...profile, nickname: 'Mei Wong', profileVersion: 6 }))

  vi.mocked(useConfirmSheet).mockResolvedValueOnce(false)
  await editor.loadLatest()
  expect([editor.edited.nickname, editor.hasConflict]).toEqual(['Auntie Mei', true])
  expect(sessionStorage.getItem(DRAFT)).toContain('Auntie Mei')

  vi.mocked(useConfirmSheet).mockResolvedValueOnce(true)
  await editor.loadLatest()
  expect([editor.edited.nickname, editor.hasConflict, sessionStorage.getItem(DRAFT)]).toEqual([
    'Mei Wong',
    false,
    null,
  ])
})

it.each([
  ['goes on from its own change', 6, 6],
  ['meets the conflict when something else changed too', 7, 5],
])('after a new e-mail address the next save %s', async (_, answered, expected) => {
  vi.mocked(updateProfile).mockResolvedValue(
    envelope({ ...profile, email: 'tea@shop.hk', profileVersion: answered }),
  )
  const editor = await openEditor()
  editor.edit({ nickname: 'Auntie Mei' })
  expect(await editor.email.change('tea@shop.hk')).toBeNull()
  expect([editor.edited.nickname, useUserStore().userInfo?.email]).toEqual(['Auntie Mei', 'tea@shop.hk'])
  await editor.save()
  expect(updateProfile).toHaveBeenLastCalledWith({ nickname: 'Auntie Mei', expectedProfileVersion: expected })
})

const draft = (value: object, version = 1) => JSON.stringify({ version, value })
it.each([
  ['a draft', draft({ nickname: 'Draft', avatarUrl: '' }), 'Draft', 'set.draftRestored'],
  ['the saved profile', draft({ nickname: 'Mei', avatarUrl: '/media/mei.png' }), 'Mei', undefined],
  ['another version', draft({ nickname: 'Draft', avatarUrl: '' }, 2), 'Mei', undefined],
  ['an endless name', draft({ nickname: 'm'.repeat(201), avatarUrl: '' }), 'Mei', undefined],
  ['an endless address', draft({ nickname: 'Draft', avatarUrl: 'm'.repeat(2001) }), 'Mei', undefined],
  ['half a record', '{"version":1', 'Mei', 'set.draftRestoreFailed'],
])('opens with %s in the storage', async (_, stored, nickname, key) => {
  sessionStorage.setItem(DRAFT, stored)
  const editor = await openEditor()
  expect([editor.edited.nickname, says(editor)?.['key' as never]]).toEqual([nickname, key])
})

it('tells when the phone keeps no draft', async () => {
  const editor = await openEditor()
  vi.spyOn(visitStorage, 'write').mockReturnValueOnce(false)
  editor.edit({ nickname: 'Auntie Mei' })
  expect([editor.isDraftKept, says(editor)]).toEqual([false, { key: 'set.draftStoreFailed', isError: true }])
  editor.edit({ nickname: 'Aunt Mei' })
  expect([editor.isDraftKept, says(editor)]).toEqual([true, { key: 'set.unsavedNote', isError: false }])
})

it('shows nothing of an answer for whoever was signed in before', async () => {
  let answer = () => {}
  vi.mocked(updateProfile).mockImplementation(
    () => new Promise((resolve) => (answer = () => resolve(envelope({ ...profile, nickname: 'Late' })))),
  )
  const editor = await openEditor()
  editor.edit({ nickname: 'Late' })
  const save = editor.save()
  vi.mocked(getProfile).mockResolvedValue(envelope({ ...profile, id: 2, nickname: 'Karim' }))
  signInAs(2, { nickname: 'Karim' })
  await nextTick()
  answer()
  expect(await save).not.toBe(true)
  await flushPromises()
  expect([editor.edited.nickname, editor.isBusy, useUserStore().userInfo?.nickname]).toEqual([
    'Karim',
    false,
    'Karim',
  ])
})
