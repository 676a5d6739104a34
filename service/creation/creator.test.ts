import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { t } from '@/core/messages/catalog'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { storePrice } from '@/creation/engine/draft/storePrices'
import { savedDraft } from '@/creation/engine/session/adCreation'
import type { Product } from '@/products/productRecord'
import { aiBrief } from '../testBodies'
import { saveElsewhere, startCreatorPhone, type CreatorPhone } from './creatorPhone'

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
const standingAd = () => phone.elsewhere<Ad>(`GET /ads/${work().adId.value}`)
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

const generateElsewhere = () =>
  phone.elsewhere(`POST /ads/${work().adId.value}/generate?aiConsent=1`, aiBrief({ overlayText: 'Crab' }))

it('saves on top of what somebody else has changed, and generates nothing that the merchant has not read', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  await save()
  await saveElsewhere(phone, await standingAd(), { facts: 'With rice' })
  await type('Crab curry for two')
  await generate()
  expect([work().problem.value, work().draft.value.facts, work().accepted.value]).toEqual([
    t('aic.changedElsewhere'),
    'With rice',
    false,
  ])
  await generate()
  await phone.pass(12)
  expect(work().media.value).toHaveLength(1)
  expect(savedDraft(await standingAd())).toMatchObject({
    theme: 'Crab curry for two',
    facts: 'With rice',
  })
  expect(await books()).toEqual({ ads: 1, points: 10 })
})

it.each([0, 12])(
  'takes over a generation that somebody else began %i s ago, and keeps what was typed for the next version',
  async (seconds) => {
    const books = await openBooks()
    await phone.open('/create/template')
    await type('Crab curry')
    await save()
    await generateElsewhere()
    await phone.pass(seconds)
    await type('Crab curry for two')
    await generate()
    await phone.pass(12)
    expect([work().media.value.length, work().problem.value]).toEqual([1, ''])
    expect(await books()).toEqual({ ads: 1, points: 10 })
    await phone.reload()
    phone.creator().versions.adjust()
    expect(work().draft.value).toMatchObject({ theme: 'Crab curry for two', revision: 2 })
  },
)

const layout = {
  key: 'layout--1',
  kind: 'layout',
  name: 'One',
  style: 'auto',
  templateId: 1,
  count: 1,
  script: '',
} as const
it.each([null, layout])(
  'asks again when a price has changed since the brief was confirmed: %j',
  async (template) => {
    const books = await openBooks()
    await phone.open('/create/template?storeId=11')
    const product = await phone.elsewhere<Product>('GET /products/302')
    const item = { ...createCreationItem(product), price: storePrice(40) }
    Object.assign(work().draft.value, { template, items: [item] })
    await generate()
    expect([
      work().problem.value,
      work().accepted.value,
      work().draft.value.items[0]?.price.storeAmount,
    ]).toEqual([t('creatorFlow.priceChanged'), false, 42])
    await generate()
    await phone.pass(12)
    expect(work().media.value).toHaveLength(1)
    expect(await books()).toEqual({ ads: 1, points: 10 })
  },
)

it('asks a form what to do with unsaved changes, and brings back none that were discarded', async () => {
  await phone.open('/create/template')
  await phone.go('/home')
  expect(phone.address()).toBe('/home')
  await phone.go('/create/template')
  await type('Crab curry')
  const { leaving } = phone.creator()
  await phone.go('/home')
  expect([phone.address().split('?')[0], leaving.isAsked.value]).toEqual(['/create/template', true])
  leaving.stay()
  await phone.go('/home')
  void leaving.save()
  await phone.pass(3)
  expect(phone.address()).toBe('/home')
  await phone.back()
  expect(work().draft.value.theme).toBe('Crab curry')
  await type('Crab curry for two')
  await phone.go('/home')
  phone.creator().leaving.discard()
  await phone.settle()
  expect(phone.address()).toBe('/home')
  await phone.back()
  expect([work().draft.value.theme, work().hasUnsaved.value]).toEqual(['Crab curry', false])
})

it('saves what was typed as a new ad when somebody has deleted the one that it belonged to', async () => {
  await phone.open('/create/template')
  await type('Crab curry')
  await generate()
  await phone.pass(12)
  const resultId = work().adId.value
  phone.creator().versions.adjust()
  await type('Crab curry for two')
  await phone.elsewhere(`DELETE /ads/${resultId}`)
  await save()
  expect(await themes()).toEqual(['Crab curry for two'])
  await phone.elsewhere(`DELETE /ads/${work().adId.value}`)
  await type('Crab curry for three')
  await phone.reload()
  await save()
  expect(await themes()).toEqual(['Crab curry for three'])
})
