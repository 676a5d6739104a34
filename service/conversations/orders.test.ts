import { afterEach, beforeEach, expect, it } from 'vitest'
import type { ConversationSnapshot } from '@/chat/conversation/conversation'
import type { Ad } from '@/core/api/adRecord'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { storePrice } from '@/creation/engine/draft/itemPrices'
import { savedDraft } from '@/creation/engine/session/adCreation'
import type { Product } from '@/products/productRecord'
import { startTalkPhone, type TalkPhone } from './talkPhone'

let phone: TalkPhone
let books: () => Promise<{ ads: number; points: number }>
beforeEach(async () => {
  phone = await startTalkPhone()
  const [ads, points] = [(await phone.ads()).length, await phone.points()]
  books = async () => ({ ads: (await phone.ads()).length - ads, points: points - (await phone.points()) })
  await phone.open('/create/ai')
})
afterEach(() => phone.close())

const work = () => phone.creator().work
const talk = () => phone.conversation()
const cards = () => talk().tasks.value
const statuses = () => cards().map(({ status }) => status)
const card = (index = 0) => {
  const one = cards()[index]
  if (!one) throw new Error(`no card ${index}`)
  return one
}

async function order(outputCount: number, changes: object = {}): Promise<void> {
  Object.assign(work().draft.value, { theme: 'Crab curry', outputCount, ...changes })
  await phone.settle()
  phone.creator().generation.accepted.value = true
  void talk().dispatchBatch()
  await phone.settle()
}

async function openOnNextPhone(): Promise<void> {
  const address = `/create/ai?conv=${talk().conversationId.value}`
  window.localStorage.clear()
  window.sessionStorage.clear()
  await phone.open(address)
}

async function retry(index = 0): Promise<void> {
  // A second tap comes easily.
  void talk().retryCard(card(index).localId)
  void talk().retryCard(card(index).localId)
  await phone.settle()
}

it('makes what the account allows, asks for no more, and makes the rest later', async () => {
  const refused = { code: 403, message: '', data: { reason: 'quota_exceeded' } }
  const path = '/ads/*/generate'
  await phone.elsewhere('POST /service/switches', { path, after: 1, answer: refused })
  await order(4)
  expect([statuses(), phone.blocks]).toEqual([['pending', 'failed', 'failed', 'failed'], ['quota_exceeded']])
  expect(phone.sent.filter((call) => call.endsWith('/generate'))).toHaveLength(2)
  await phone.elsewhere('POST /service/switches', { path, answer: 'off' })
  for (const index of [1, 2, 3]) await retry(index)
  await phone.pass(12)
  expect(cards().map(({ title, media }) => [title, media.length])).toEqual([
    ['Crab curry (1/4)', 1],
    ['Crab curry (2/4)', 1],
    ['Crab curry (3/4)', 1],
    ['Crab curry (4/4)', 1],
  ])
  expect(await books()).toEqual({ ads: 4, points: 40 })
})

it.each([
  ['side by side', 0],
  ['when the merchant comes back to the other', 4],
  ['when they come back once all is done', 15],
])('makes what two windows order once, %s, and others when they are wanted again', async (_, away) => {
  const address = `/create/ai?conv=${talk().ensureConversationId()}`
  Object.assign(work().draft.value, { theme: 'Crab curry', outputCount: 2 })
  await phone.pass(2)
  const [first, orders] = [phone.creator(), talk()]
  await phone.open(address)
  for (const { generation } of [first, phone.creator()]) generation.accepted.value = true
  void orders.dispatchBatch()
  await phone.settle()
  await phone.pass(away)
  if (away) await talk().reload()
  void talk().dispatchBatch()
  await phone.settle()
  const isBeingMade = away < 10
  expect([cards().map(({ localId }) => localId), talk().activeWaitBatchId.value !== '']).toEqual([
    orders.tasks.value.map(({ localId }) => localId),
    isBeingMade,
  ])
  expect(await books()).toEqual({ ads: 2, points: 20 })
  talk().returnToChat()
  await order(2)
  expect(await books()).toEqual({ ads: 4, points: 40 })
})

it('sends an order to its end when the merchant leaves at once, and lets nothing else lie about', async () => {
  Object.assign(work().draft.value, { theme: 'Crab curry', outputCount: 4 })
  await phone.settle()
  phone.creator().generation.accepted.value = true
  expect(await talk().dispatchBatch()).toBe(true)
  await phone.go('/home')
  expect(phone.address()).toBe('/home')
  await phone.pass(12)
  expect(await books()).toEqual({ ads: 4, points: 40 })
  await phone.back()
  await phone.settle()
  expect(statuses()).toEqual(['done', 'done', 'done', 'done'])
})

it.each([
  ['POST /ads', 'lost'],
  ['POST /ads', 'unanswered'],
  ['POST /ads/\\d+/generate', 'lost'],
  ['POST /ads/\\d+/generate', 'unanswered'],
  ['POST /ads/\\d+/generate', 'late'],
] as const)('makes all that was ordered when %s is %s, and pays once', async (call, mishap) => {
  phone.befall(call, mishap)
  await order(2)
  expect([statuses(), talk().activeBatchProgress.value]).toEqual([
    ['unknown', 'pending'],
    { total: 2, done: 0, failed: 0, open: 1 },
  ])
  await phone.pass(18)
  expect(statuses()).toEqual(['done', 'done'])
  expect(await books()).toEqual({ ads: 2, points: 20 })
})

it('only asks about an order after a new start, and sends it again for the merchant', async () => {
  phone.befall('POST /ads/\\d+/generate', 'lost')
  await order(2)
  phone.befall('GET /ai-tasks/lookup', 'lost')
  await phone.reload()
  await phone.pass(14)
  expect([statuses(), await books()]).toEqual([['unknown', 'done'], { ads: 2, points: 10 }])
  void talk().queryCard(card().localId)
  await phone.pass(14)
  expect([statuses(), await books()]).toEqual([['done', 'done'], { ads: 2, points: 20 }])
})

it('lets the merchant see to a refusal before it sends the rest again by itself', async () => {
  for (let count = 0; count < 3; count++) phone.befall('POST /ads', 'lost')
  await order(3)
  await phone.elsewhere('POST /service/switches', { feature: 'refuseGeneration', value: 'quota_exceeded' })
  await phone.pass(20)
  expect([statuses(), phone.blocks]).toEqual([['failed', 'unknown', 'unknown'], ['quota_exceeded']])
})

it('has every card of an order that a reload cut off', async () => {
  phone.befall('POST /ads/\\d+/generate', 'endless')
  await order(3)
  await phone.reload()
  expect(statuses()).toEqual(['pending', 'unknown', 'unknown'])
  for (const { localId } of cards()) void talk().queryCard(localId)
  await phone.pass(14)
  expect(statuses()).toEqual(['done', 'done', 'done'])
  expect(await books()).toEqual({ ads: 3, points: 30 })
})

it('orders a failed card again with the prices that the shop asks by now', async () => {
  const product = await phone.elsewhere<Product>('GET /products/302')
  const changed = { reason: 'price_changed', products: [{ productId: 302, amount: 42 }] }
  const answer = { code: 409, message: '', data: changed }
  await phone.elsewhere('POST /service/switches', { path: '/ads/*/generate', times: 2, answer })
  await order(2, { storeId: 11, items: [{ ...createCreationItem(product), price: storePrice(40) }] })
  expect(cards().map(({ status, errorMsg }) => [status, errorMsg])).toEqual([
    ['failed', 'price_changed'],
    ['failed', 'price_changed'],
  ])
  await retry()
  await phone.pass(12)
  expect(statuses()).toEqual(['done', 'failed'])
  const ad = await phone.elsewhere<Ad>(`GET /ads/${card().adId}`)
  expect(savedDraft(ad)?.items[0]?.price.storeAmount).toBe(42)
})

it('follows the newest order of a card, whichever phone gave it', async () => {
  await order(2, { theme: 'Crab curry fail: HTTP 429' })
  await phone.pass(8)
  expect(statuses()).toEqual(['failed', 'failed'])
  await retry()
  const [{ taskId }, first] = [card(), card().requestId]
  // Another phone still has the card as it was.
  await openOnNextPhone()
  expect(card()).toMatchObject({ taskId, requestId: first, status: 'pending' })
  expect(await books()).toEqual({ ads: 2, points: 10 })
})

it.each(['pending', 'unknown'])('goes on talking while a "%s" generation becomes a card', async (status) => {
  work().draft.value.theme = 'Crab curry'
  await phone.settle()
  if (status === 'unknown') phone.befall('POST /ads/\\d+/generate', 'lost')
  phone.creator().generation.accepted.value = true
  void phone.creator().generation.generate()
  await phone.settle()
  talk().returnToChat()
  await phone.settle()
  expect([statuses(), work().adId.value, work().draft.value.theme]).toEqual([[status], 0, 'Crab curry'])
  work().draft.value.theme = 'Crab curry for two'
  await phone.pass(1)
  await phone.reload()
  expect([statuses(), work().adId.value, work().draft.value.theme]).toEqual([
    [status],
    0,
    'Crab curry for two',
  ])
  void talk().queryCard(card().localId)
  await phone.pass(14)
  await phone.go('/home')
  expect([phone.address(), await books()]).toEqual(['/home', { ads: 1, points: 10 }])
})

it('tells other phones of a repeated order that the service has not heard of yet', async () => {
  const answer = { code: 400, message: '', data: {} }
  await phone.elsewhere('POST /service/switches', { path: '/ads/*/generate', times: 1, answer })
  await order(2)
  await openOnNextPhone()
  phone.befall('POST /ads/\\d+/generate', 'lost')
  await retry()
  await phone.pass(2)
  const path = `GET /creator/conversations/${talk().conversationId.value}`
  const { snapshot } = await phone.elsewhere<{ snapshot: ConversationSnapshot }>(path)
  expect(snapshot.tasks[0]?.requestId).toBe(card().requestId)
})
