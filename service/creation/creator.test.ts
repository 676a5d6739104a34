import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { ApiError } from '@/core/http/errors'
import { connectClient } from '@/core/http/links'
import { t } from '@/core/messages/catalog'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { storePrice } from '@/creation/engine/draft/itemPrices'
import { ORDER_LOST } from '@/creation/engine/rules/generationError'
import { savedDraft } from '@/creation/engine/session/adCreation'
import type { Product } from '@/products/productRecord'
import { askInSheet } from '@/ui/sheets/askInSheet'
import { saveElsewhere, startCreatorPhone, type CreatorPhone } from './creatorPhone'

vi.mock('@/ui/sheets/askInSheet')

let phone: CreatorPhone
beforeEach(async () => {
  phone = await startCreatorPhone()
})
afterEach(() => phone.close())

const work = () => phone.creator().work
const generation = () => phone.creator().generation
const type = async (theme: string) => {
  work().draft.value.theme = theme
  await phone.settle()
}
async function save() {
  void work().save()
  await phone.pass(12)
}
async function generate() {
  generation().accepted.value = true
  void generation().generate()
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

/** In another window, or after the app was closed: of what a page keeps, only the phone's storage is there. */
async function openElsewhere(address: string) {
  window.sessionStorage.clear()
  await phone.open(address)
}

it.each([
  ['lost', 'stays'],
  ['lost', 'starts anew'],
  ['unanswered', 'stays'],
  ['late', 'stays'],
  ['late', 'starts anew'],
] as const)('pays once when the answer of an order is %s, and the app %s', async (mishap, app) => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  phone.befall('POST /ads/\\d+/generate', mishap)
  await generate()
  if (app === 'starts anew') await openElsewhere(`/create/template?adId=${work().adId.value}`)
  expect(generation().status.value).toBe('unknown')
  void generation().refreshTask()
  await phone.pass(12)
  expect(work().media.value).toHaveLength(1)
  expect(await books()).toEqual({ ads: 1, points: 10 })
})

it('asks after a new start what became of an order, and sends nothing before the merchant does', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  phone.befall('POST /ads/\\d+/generate', 'lost')
  await generate()
  await openElsewhere(`/create/template?adId=${work().adId.value}`)
  expect(generation().status.value).toBe('unknown')
  await phone.pass(95)
  expect([generation().status.value, generation().failure.value]).toEqual(['none', ORDER_LOST])
  expect(await books()).toEqual({ ads: 1, points: 0 })
  await generate()
  await phone.pass(12)
  expect(work().media.value).toHaveLength(1)
  expect(await books()).toEqual({ ads: 1, points: 10 })
})

it('pays once for the same brief, also where nobody knows of the first order', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  phone.befall('POST /ads/\\d+/generate', 'late')
  await generate()
  const address = `/create/template?adId=${work().adId.value}`
  window.localStorage.clear()
  await openElsewhere(address)
  await generate()
  await phone.pass(15)
  expect(work().media.value).toHaveLength(1)
  expect(await books()).toEqual({ ads: 1, points: 10 })
})

it('sends nothing that another window has confirmed, and its own only once the other order is settled', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  await save()
  const first = phone.creator()
  await openElsewhere(`/create/template?adId=${work().adId.value}`)
  phone.befall('POST /ads/\\d+/generate', 'lost')
  first.generation.accepted.value = true
  void first.generation.generate()
  await phone.settle()
  await type('Lobster curry')
  await generate()
  void generation().refreshTask()
  await phone.pass(2)
  expect([generation().status.value, await books()]).toEqual(['unknown', { ads: 1, points: 0 }])
  await phone.pass(95)
  expect(work().draft.value.theme).toBe('Lobster curry')
  await generate()
  await phone.pass(15)
  expect([work().media.value.length, savedDraft(await standingAd())?.theme]).toEqual([1, 'Lobster curry'])
  first.generation.accepted.value = true
  void first.generation.generate()
  await phone.settle()
  expect([first.work.media.value.length, await books()]).toEqual([1, { ads: 1, points: 10 }])
})

it.each(['draft', 'change to a finished ad'])(
  'pays once for the same %s in two windows, and shows the same ad in both',
  async (kind) => {
    await phone.open('/create/template')
    await type('Crab curry')
    if (kind !== 'draft') await generate()
    await phone.pass(12)
    const address = phone.address()
    const change = async () => {
      phone.creator().versions.adjust()
      await type('Crab curry for two')
    }
    await change()
    const first = phone.creator()
    await openElsewhere(address)
    await change()
    const books = await openBooks()
    first.generation.accepted.value = true
    void first.generation.generate()
    await phone.pass(3)
    await generate()
    expect([work().adId.value, generation().status.value]).toEqual([first.work.adId.value, 'processing'])
    await phone.pass(12)
    expect([work().media.value.length, (await books()).points]).toEqual([1, 10])

    if (kind === 'draft') return
    // Asked for once more by whoever knows the result, it is another version.
    await openElsewhere(address)
    await change()
    vi.mocked(askInSheet).mockResolvedValueOnce('own')
    await generate()
    expect((await books()).points).toBe(20)
  },
)

it('makes another size once for two windows, and a draft of its own whenever one is saved', async () => {
  await phone.open('/create/template')
  await type('Crab curry')
  await generate()
  await phone.pass(12)
  const address = phone.address()
  const derive = () => phone.creator().versions.derive('16:9')
  derive()
  const first = phone.creator()
  await openElsewhere(address)
  derive()
  const books = await openBooks()
  first.generation.accepted.value = true
  void first.generation.generate()
  await phone.pass(15)
  await generate()
  expect([work().adId.value, await books()]).toEqual([first.work.adId.value, { ads: 1, points: 10 }])

  for (const ads of [2, 3]) {
    await openElsewhere(address)
    derive()
    await save()
    expect(await books()).toEqual({ ads, points: 10 })
  }
})

it('saves no second ad of a draft that another window has ordered', async () => {
  await phone.open('/create/template')
  await type('Crab curry')
  const books = await openBooks()
  const first = phone.creator()
  const address = phone.address()
  await openElsewhere(address)
  await type('Crab curry')
  first.generation.accepted.value = true
  void first.generation.generate()
  await phone.pass(15)
  await save()
  await generate()
  await phone.pass(15)
  expect([work().adId.value, await books()]).toEqual([first.work.adId.value, { ads: 1, points: 10 }])
})

it('finds its generation again after a reload', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  await generate()
  expect(generation().status.value).toBe('pending')
  await phone.reload()
  expect(generation().isGenerating.value).toBe(true)
  await phone.pass(12)
  expect(work().media.value).toHaveLength(1)
  expect(await books()).toEqual({ ads: 1, points: 10 })
})

it('leaves an order to whoever takes it over, and never repeats it by itself', async () => {
  const books = await openBooks()
  await phone.open('/create/ai')
  await type('Crab curry')
  phone.befall('POST /ads/\\d+/generate', 'lost')
  await generate()
  const released = phone.creator().versions.releaseToChat()
  expect(released).toMatchObject({ status: 'unknown', requestId: expect.any(String) })
  await phone.go(`/create/ai?adId=${released?.adId}`)
  await phone.pass(12)
  expect(await books()).toEqual({ ads: 1, points: 0 })
})

it('saves on top of what somebody else has changed, and generates nothing that the merchant has not read', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  await save()
  await saveElsewhere(phone, await standingAd(), { facts: 'With rice' })
  await type('Crab curry for two')
  await generate()
  expect([work().problem.value, work().draft.value.facts, generation().accepted.value]).toEqual([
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
    await phone.generateElsewhere(work().adId.value)
    await phone.pass(seconds)
    await type('Crab curry for two')
    await generate()
    await phone.pass(12)
    expect([work().media.value.length, work().problem.value]).toEqual([1, ''])
    expect(await books()).toEqual({ ads: 1, points: 10 })
    await phone.reload()
    const fromList = `/create/template?adId=${work().adId.value}`
    await phone.go('/home')
    await phone.go(fromList)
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
      generation().accepted.value,
      work().draft.value.items[0]?.price.storeAmount,
    ]).toEqual([t('creatorFlow.priceChanged'), false, 42])
    await generate()
    await phone.pass(12)
    expect(work().media.value).toHaveLength(1)
    expect(await books()).toEqual({ ads: 1, points: 10 })
  },
)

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

it('asks before it makes a new version of an ad that somebody has corrected meanwhile', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  await generate()
  await phone.pass(12)
  const firstId = work().adId.value
  phone.creator().versions.adjust()
  await type('Crab curry for two')
  let newerId = 0
  await phone.besides(`/create/template?adId=${firstId}`, async (colleague) => {
    colleague.versions.adjust()
    colleague.work.draft.value.theme = 'Crab soup'
    await phone.settle()
    colleague.generation.accepted.value = true
    void colleague.generation.generate()
    await phone.pass(12)
    newerId = colleague.work.adId.value
  })

  vi.mocked(askInSheet).mockResolvedValueOnce(undefined).mockResolvedValueOnce('newer')
  await generate()
  expect([await books(), work().draft.value.theme]).toEqual([{ ads: 1, points: 20 }, 'Crab curry for two'])
  await generate()
  expect(phone.address()).toBe(`/ad/${newerId}`)
  await phone.back()
  expect(work().draft.value.theme).toBe('Crab curry for two')
  vi.mocked(askInSheet).mockResolvedValueOnce('own')
  await generate()
  await phone.pass(12)
  expect([work().media.value.length, await books()]).toEqual([1, { ads: 1, points: 30 }])
})

it('has a finished ad again that somebody has deleted meanwhile, once it is restored', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  await type('Crab curry')
  await generate()
  const ad = `/ads/${work().adId.value}`
  await phone.elsewhere(`DELETE ${ad}`)
  await phone.pass(12)
  expect([work().isEmpty.value, generation().isDeleted.value]).toEqual([true, true])
  void generation().refreshTask()
  await phone.settle()
  expect([generation().isDeleted.value, work().problem.value]).toEqual([true, ''])
  await phone.elsewhere(`POST ${ad}/restore`)
  void generation().refreshTask()
  await phone.settle()
  expect([work().media.value.length, await books()]).toEqual([1, { ads: 1, points: 10 }])
})

it('says after a reload that nothing came of a generation, until the merchant goes back to the brief', async () => {
  const { fetch } = window
  vi.stubGlobal('fetch', async (...call: Parameters<typeof fetch>) => {
    const answer = await fetch(...call)
    const body = (await answer.text()).replace(/generated(?=\\?":)/g, 'lost')
    return { ok: answer.ok, status: answer.status, text: async () => body }
  })
  await phone.open('/create/template')
  await type('Crab curry')
  for (let order = 0; order < 2; order++) {
    await generate()
    await phone.pass(12)
    await phone.reload()
    expect(work().isEmpty.value).toBe(true)
    phone.creator().editing.backToBrief()
    await phone.settle()
    await phone.reload()
    expect([work().isEmpty.value, work().draft.value.theme]).toEqual([false, 'Crab curry'])
  }
})

it('generates a new ad when somebody has deleted the one whose order is in doubt', async () => {
  await phone.open('/create/template')
  await type('Crab curry')
  phone.befall('POST /ads/\\d+/generate', 'lost')
  await generate()
  await phone.elsewhere(`DELETE /ads/${work().adId.value}`)
  void generation().refreshTask()
  await phone.pass(70)
  await generate()
  await phone.pass(12)
  expect([work().media.value.length, await themes()]).toEqual([1, ['Crab curry']])
})

it('makes one new work of a version in another shape, though the answer is lost', async () => {
  const books = await openBooks()
  await phone.open('/create/template')
  work().draft.value.name = 'Crab week'
  await type('Crab curry')
  await generate()
  await phone.pass(12)
  const firstId = work().adId.value
  phone.creator().versions.adjust()
  work().draft.value.ratio = '16:9'
  phone.befall('POST /ads', 'unanswered')
  await save()
  await type('Crab curry for two')
  await save()
  const origin = { parentAdId: 0, revision: 1, creativeId: firstId, derivedFrom: { id: firstId } }
  expect(savedDraft(await standingAd())).toMatchObject({
    name: 'Crab week · 16:9',
    theme: 'Crab curry for two',
    ...origin,
  })
  expect(await books()).toEqual({ ads: 2, points: 10 })
})

it.each(['template', 'ai'])('calls an ad after its headline until it gets a name: %s', async (way) => {
  const nameOf = async (theme: string) => {
    await type(theme)
    await save()
    return (await standingAd()).name
  }
  await phone.open(`/create/${way}`)
  expect([await nameOf('Crab week'), await nameOf('Crab days')]).toEqual(['Crab week', 'Crab days'])
  await generate()
  await phone.pass(12)
  phone.creator().versions.adjust()
  expect(await nameOf('Crab nights')).toBe('Crab nights')
  await generate()
  await phone.pass(12)
  phone.creator().versions.derive('16:9')
  await phone.settle()
  expect(await nameOf('Crab night')).toBe('Crab night · 16:9')
  await saveElsewhere(phone, await standingAd(), { name: 'Crab' })
  expect([await nameOf('Crab for two'), await nameOf('')]).toEqual(['Crab', 'Crab'])
})

const consentRefused = new ApiError('', { code: 403, data: { reason: 'ai_consent_required', local: true } })

it('asks again after a refusal without another question, and sends nothing that AI may not read', async () => {
  const books = await openBooks()
  connectClient({ requireAIConsent: () => Promise.reject(consentRefused) })
  await phone.open('/create/template')
  await type('Crab curry')
  await generate()
  expect([
    work().problem.value,
    generation().accepted.value,
    phone.sent.filter((call) => /generate$/.test(call)),
  ]).toEqual(['', true, []])
  connectClient({ requireAIConsent: () => Promise.resolve() })
  await phone.elsewhere('POST /service/switches', { feature: 'refuseGeneration', value: 'quota_exceeded' })
  await generate()
  expect([work().problem.value, phone.blocks]).toEqual(['', ['quota_exceeded']])
  await phone.elsewhere('POST /service/switches', { feature: 'refuseGeneration', value: '' })
  await generate()
  await phone.pass(12)
  expect(work().media.value).toHaveLength(1)
  expect(await books()).toEqual({ ads: 1, points: 10 })
})

it('orders anew after each refusal, also on the next visit', async () => {
  const refuse = (value: string) =>
    phone.elsewhere('POST /service/switches', { feature: 'refuseGeneration', value })
  await phone.open('/create/template')
  await type('Crab curry')
  await refuse('quota_exceeded')
  await generate()
  await openElsewhere(`/create/template?adId=${work().adId.value}`)
  await generate()
  await refuse('')
  await generate()
  expect([phone.orders.length, new Set(phone.orders).size]).toEqual([3, 3])
})
