import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { startCreatorPhone, type CreatorPhone } from './creatorPhone'

let phone: CreatorPhone
beforeEach(async () => {
  phone = await startCreatorPhone()
})
afterEach(() => phone.close())

const work = () => phone.creator().work
const leaving = () => phone.creator().leaving
async function type(theme: string) {
  work().draft.value.theme = theme
  await phone.settle()
}
const path = () => phone.address().split('?')[0]
const isOnline = (value: boolean) => vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(value)

it('asks a form about unsaved changes, and brings back none that were discarded', async () => {
  await phone.open('/create/template')
  await phone.go('/home')
  expect(path()).toBe('/home')

  await phone.go('/create/template')
  await type('Crab curry')
  await phone.go('/home')
  expect([path(), leaving().isAsked.value]).toEqual(['/create/template', true])
  leaving().stay()
  await phone.go('/home')
  void leaving().save()
  await phone.pass(1)
  expect(path()).toBe('/home')

  await phone.back()
  await type('Crab curry for two')
  await phone.go('/home')
  leaving().discard()
  await phone.settle()
  expect(path()).toBe('/home')
  await phone.back()
  expect([work().draft.value.theme, work().hasUnsaved.value]).toEqual(['Crab curry', false])
})

it('asks a form, too, before its page shows another draft', async () => {
  await phone.open('/create/template')
  await type('Crab curry')
  await phone.go('/create/template?draft=other')
  expect([work().draft.value.theme, leaving().isAsked.value]).toEqual(['Crab curry', true])
  leaving().discard()
  await phone.settle()
  expect([work().draft.value.theme, phone.address()]).toEqual(['', '/create/template?draft=other'])
})

it('saves a talk by itself when its merchant goes, and asks only when that fails', async () => {
  await phone.open('/create/ai')
  await type('Crab curry')
  isOnline(false)
  await phone.go('/home')
  expect([path(), leaving().isAsked.value, work().problem.value]).toEqual([
    '/create/ai',
    true,
    t('creatorSession.offline'),
  ])
  isOnline(true)
  void leaving().save()
  await phone.settle()
  expect(path()).toBe('/home')
  await phone.back()
  expect([work().draft.value.theme, work().adId.value > 0]).toEqual(['Crab curry', true])
  await type('Crab curry for two')
  await phone.go('/home')
  expect(path()).toBe('/home')
})

it('saves a talk on the way to another one, and finds it again', async () => {
  await phone.open('/create/ai')
  await type('Crab curry')
  await phone.go('/create/ai?draft=other')
  expect([phone.address(), work().draft.value.theme]).toEqual(['/create/ai?draft=other', ''])
  await phone.back()
  expect([work().draft.value.theme, work().adId.value > 0]).toEqual(['Crab curry', true])
})

it('holds nobody up while an order has no answer, and finds what became of it', async () => {
  await phone.open('/create/template')
  await type('Crab curry')
  phone.befall('POST /ads/\\d+/generate', 'endless')
  phone.creator().generation.accepted.value = true
  void phone.creator().generation.generate()
  await phone.settle()
  await phone.go('/home')
  expect(path()).toBe('/home')
  await phone.back()
  await phone.pass(12)
  expect(work().media.value).toHaveLength(1)
})

it('shows what somebody else is having generated instead of going', async () => {
  await phone.open('/create/template')
  await type('Crab curry')
  void work().save()
  await phone.settle()
  await type('Crab curry for two')
  await phone.generateElsewhere(work().adId.value)
  await phone.go('/home')
  void leaving().save()
  await phone.settle()
  expect([path(), leaving().isAsked.value, phone.creator().generation.status.value]).toEqual([
    '/create/template',
    false,
    'pending',
  ])
  await phone.go('/home')
  expect(path()).toBe('/home')
})

it('keeps a draft for the way back from a page that is only visited', async () => {
  await phone.open('/create/template')
  await type('Crab curry')
  void leaving().visit('/characters/create')
  await phone.settle()
  expect(path()).toBe('/characters/create')
  await phone.back()
  expect([work().draft.value.theme, work().hasUnsaved.value]).toEqual(['Crab curry', true])
})

it('takes what a page fills in for no change, and keeps what was typed before', async () => {
  await phone.open('/create/template')
  const { fillIn } = phone.creator().editing
  fillIn((draft) => (draft.facts = 'From the template'))
  expect(work().hasUnsaved.value).toBe(false)
  await type('Crab curry')
  fillIn((draft) => (draft.scene = 'menu'))
  expect(work().hasUnsaved.value).toBe(true)
})

it.each([
  ['keeps the last words when the session ends', 'logout', 'Crab curry'],
  ['leaves no words behind when the account is deleted', 'logoutAfterDeletion', undefined],
] as const)('%s while the merchant is typing', async (_, end, kept) => {
  await phone.open('/create/template')
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  await type('Crab')
  await type('Crab curry')
  useUserStore()[end]()
  await phone.settle()
  const copy = Object.entries({ ...window.sessionStorage }).find(([key]) => key.startsWith('creator-draft'))
  expect(copy && JSON.parse(copy[1]).draft.theme).toBe(kept)
  field.remove()
})
