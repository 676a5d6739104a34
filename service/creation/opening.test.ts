import { afterEach, beforeEach, expect, it } from 'vitest'
import type { CharacterLibrary } from '@/core/api/characters'
import type { Store } from '@/core/api/stores'
import { isOfflineError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { mergePickedProducts } from '@/creation/engine/draft/pickedProducts'
import type { Product } from '@/products/productRecord'
import { shopNamed } from '../testBodies'
import { startCreatorPhone, type CreatorPhone } from './creatorPhone'

let phone: CreatorPhone
beforeEach(async () => {
  phone = await startCreatorPhone()
})
afterEach(() => {
  messageCatalog.global.locale.value = 'en-US'
  return phone.close()
})

const work = () => phone.creator().work
const workNamed = async (adType: string) => (await phone.ads()).find((ad) => ad.adType === adType)?.id

it.each([
  ['/create/template?adId=abc', 'failed'],
  ['/create/template?adId=987654', 'failed'],
  ['/create/template?storeId=987654', 'failed'],
  [`/create/template?adId=UPLOAD`, 'unsupported'],
])('%s cannot be worked on: %s', async (address, stage) => {
  await phone.open(address.replace('UPLOAD', String(await workNamed('upload'))))
  expect(phone.stage()).toBe(stage)
})

it('knows that it was the network when nothing can be opened without one', async () => {
  phone.befall('GET /stores', 'lost')
  await phone.open('/create/template')
  expect([phone.stage(), isOfflineError(phone.failure())]).toEqual(['failed', true])
})

it('shows a talk on the page for talks, with what was typed', async () => {
  await phone.open('/create/ai?storeId=11')
  work().draft.value.theme = 'Crab curry'
  await phone.settle()
  void phone.creator().leaving.visit(phone.address().replace('/ai', '/template'))
  await phone.settle()
  expect(phone.address()).toMatch(/^\/create\/ai\?storeId=11&draft=/)
  expect(work().draft.value.theme).toBe('Crab curry')
})

it('goes on with a talk that nobody has saved, unless the address asks for another', async () => {
  await phone.open('/create/ai')
  work().draft.value.theme = 'Crab curry'
  await phone.settle()
  const found: string[] = []
  for (const query of ['', '?draft=another', '?conv=another', '?storeId=12', '?storeId=11']) {
    await phone.reload(`/create/ai${query}`)
    found.push(work().draft.value.theme)
  }
  expect(found).toEqual(['Crab curry', '', '', '', 'Crab curry'])
  await work().save()
  await phone.reload('/create/ai')
  expect(work().draft.value.theme).toBe('')
})

it('goes on with another size of a finished ad once something was changed in it', async () => {
  const address = '/create/template?adId=127'
  await phone.open(address)
  phone.creator().versions.derive('16:9')
  await phone.settle()
  await phone.reload(address)
  expect(work().draft.value.ratio).toBe('9:16')

  phone.creator().versions.derive('16:9')
  work().draft.value.theme = 'Crab curry'
  await phone.settle()
  await phone.reload(address)
  expect(work().draft.value).toMatchObject({ ratio: '16:9', theme: 'Crab curry' })
})

it('offers the next version that was begun before somebody else made one', async () => {
  const address = '/create/template?adId=127'
  const beginNext = async (theme: string) => {
    await phone.reload(address)
    phone.creator().versions.adjust()
    work().draft.value.theme = theme
    await phone.settle()
  }
  await phone.open(address)
  await beginNext('Lunch')
  await work().save()
  const newer = `/create/template?adId=${work().adId.value}`
  await beginNext('Crab curry')
  await phone.reload(newer)
  expect(work().draft.value.theme).toBe('Lunch')
  phone.earlier()?.open()
  await phone.settle()
  expect(work().draft.value.theme).toBe('Crab curry')
})

it('keeps what was typed when its store has been deleted since', async () => {
  const store = await phone.elsewhere<Store>('POST /stores', shopNamed('Stall'))
  await phone.open(`/create/template?storeId=${store.id}`)
  work().draft.value.theme = 'Crab curry'
  await phone.settle()
  await phone.elsewhere(`DELETE /stores/${store.id}`)
  await phone.reload()
  expect(work().draft.value).toMatchObject({ theme: 'Crab curry', storeId: 11 })
})

it('begins an ad in Chinese, and in Arabic for who reads that', async () => {
  await phone.open('/create/ai')
  expect(work().draft.value.language).toBe('zh-HK')
  messageCatalog.global.locale.value = 'ar'
  await phone.reload('/create/ai?draft=another')
  expect(work().draft.value.language).toBe('ar')
})

it('gives a form without a store the current one, whose products stay with it', async () => {
  await phone.open('/create/template')
  work().draft.value.storeId = 0
  await work().save()
  const address = `/create/template?adId=${work().adId.value}`
  await phone.reload(address)
  expect([work().draft.value.storeId, work().hasUnsaved.value]).toEqual([11, false])

  const noodles = await phone.elsewhere<Product>('GET /products/301')
  work().draft.value.items = mergePickedProducts([], [noodles], { withPrice: true })
  await phone.settle()
  useContextStore().selectStore(12)
  await phone.reload(address)
  await work().save()
  expect(work().draft.value).toMatchObject({ storeId: 11, items: [{ productId: 301 }] })
})

it('begins with the character that was chosen elsewhere, once', async () => {
  const { official } = await phone.elsewhere<CharacterLibrary>('GET /characters')
  const address = `/create/template?characterSource=official&characterId=${official[0]?.id}`
  await phone.open(address)
  expect([work().draft.value.characters, work().step.value]).toEqual([[official[0]], 'materials'])
  expect([phone.address().includes('character'), work().hasUnsaved.value]).toEqual([false, false])
  work().draft.value.characters = []
  await phone.reload()
  expect(work().draft.value.characters).toEqual([])

  await phone.go('/create/template?characterSource=official&characterId=987654')
  expect([work().draft.value.characters, work().problem.value]).toEqual([[], t('characters.unavailable')])
})
