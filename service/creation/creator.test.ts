import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { savedDraft } from '@/creation/engine/session/adCreation'
import { startCreatorPhone, type CreatorPhone } from './creatorPhone'

let phone: CreatorPhone
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] })
  phone = await startCreatorPhone()
})
afterEach(() => void vi.useRealTimers())

const work = () => phone.creator().work
const type = async (theme: string) => {
  work().draft.value.theme = theme
  await phone.settle()
}
async function save() {
  void phone.creator().save()
  await phone.pass(12)
}
async function generate() {
  work().accepted.value = true
  void phone.creator().generation.generate()
  await phone.settle()
}
const themes = async () =>
  (await phone.ads()).flatMap((ad) => savedDraft(ad)?.theme ?? []).filter((theme) => theme.includes('Crab'))

/** What is in the service's books since the phone was switched on. */
async function openBooks() {
  const [ads, points] = [(await phone.ads()).length, await phone.points()]
  return async () => ({
    ads: (await phone.ads()).length - ads,
    points: points - (await phone.points()),
  })
}

it.each(['lost', 'unanswered', 'late'] as const)(
  'makes one ad when the answer of the first save is %s, with what was typed since',
  async (mishap) => {
    const books = await openBooks()
    await phone.open('/create/template')
    await type('Crab curry')
    phone.befall('POST /ads', mishap)
    await save()
    expect([work().problem.value !== '', work().isLocked.value, work().hasUnsaved.value]).toEqual([
      true,
      false,
      true,
    ])
    await type('Crab curry for two')
    await phone.reload()
    await save()
    expect([work().problem.value, work().hasUnsaved.value]).toEqual(['', false])
    expect(await themes()).toEqual(['Crab curry for two'])
    expect(await books()).toEqual({ ads: 1, points: 0 })
  },
)

it.each(['lost', 'unanswered', 'late'] as const)(
  'pays once when the answer of an order is %s',
  async (mishap) => {
    const books = await openBooks()
    await phone.open('/create/template')
    await type('Crab curry')
    phone.befall('POST /ads/\\d+/generate', mishap)
    await generate()
    expect(work().status.value).toBe('unknown')
    void phone.creator().generation.check()
    await phone.pass(12)
    expect(work().media.value).toHaveLength(1)
    expect(await books()).toEqual({ ads: 1, points: 10 })
  },
)

it('finds its generation again after a reload', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  await generate()
  expect(work().status.value).toBe('pending')
  await phone.reload()
  expect(work().isGenerating.value).toBe(true)
  await phone.pass(12)
  expect(work().media.value).toHaveLength(1)
  expect(await books()).toEqual({ ads: 1, points: 10 })
})
