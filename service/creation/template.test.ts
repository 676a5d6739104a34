import { afterEach, beforeEach, expect, it } from 'vitest'
import { setCurrency } from '@/core/format/money'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createPendingMaterials } from '@/creation/engine/dialogue/pendingMaterials'
import type { CreationDraft } from '@/creation/engine/draft/creationDraft'
import { canLeaveOutPhotos, leaveOutPhotos } from '@/creation/engine/rules/productPhotos'
import { useTemplateCreation, type TemplateCreation } from '@/creation/template/useTemplateCreation'
import type { Product } from '@/products/productRecord'
import { startCreatorPhone, type CreatorPhone } from './creatorPhone'

let phone: CreatorPhone
let template: TemplateCreation
beforeEach(async () => {
  phone = await startCreatorPhone((creator) => (template = useTemplateCreation(creator)))
})
afterEach(() => phone.close())

const work = () => phone.creator().work
const draft = () => work().draft.value
const faces = () => draft().characters.map(({ id }) => id)
const withCharacter = '/create/template?key=image--festive&ratio=16:9'

async function pick(...ids: number[]): Promise<void> {
  const products = await Promise.all(ids.map((id) => phone.elsewhere<Product>(`GET /products/${id}`)))
  template.selectProducts(products)
  await phone.settle()
}

it('begins with the template of its address, and only asks about what the merchant did', async () => {
  await phone.open(withCharacter)
  expect(draft()).toMatchObject({ template: { key: 'image--festive' }, ratio: '16:9', scene: 'product' })
  expect(faces()).toEqual([3])
  expect(work().hasUnsaved.value).toBe(false)
  draft().theme = 'New year'
  expect(work().hasUnsaved.value).toBe(true)
})

it('leaves out a character that the merchant took out, also after a reload', async () => {
  await phone.open(withCharacter)
  template.templateCharacter.choose([])
  await phone.settle()
  await phone.reload()
  expect(faces()).toEqual([])
})

const neutral = '/create/template?key=image--neutral'
it.each([
  ['opens it again', neutral, 'Crab curry'],
  ['opens none for another template', '/create/template?key=image--auto', ''],
  ['opens none for another store', `${neutral}&storeId=12`, ''],
  ['opens none for a character', `${neutral}&characterSource=official&characterId=1`, ''],
])('of a form that was left unfinished: %s', async (_, address, theme) => {
  await phone.open(`${neutral}&storeId=11`)
  draft().theme = 'Crab curry'
  await phone.settle()
  await phone.reload(address)
  expect(draft().theme).toBe(theme)
})

it('brings back what was changed in a saved ad, and no form that was saved or begun anew', async () => {
  await phone.open(neutral)
  draft().theme = 'Crab curry'
  await work().save()
  draft().theme = 'Crab curry for two'
  await phone.settle()
  await phone.reload(neutral)
  expect(draft().theme).toBe('')
  await phone.reload(`/create/template?adId=${(await phone.ads())[0]?.id}`)
  expect(draft().theme).toBe('Crab curry for two')

  phone.creator().versions.restart({ ...draft(), theme: '' })
  await phone.settle()
  await phone.reload(neutral)
  expect([draft().theme, work().adId.value]).toEqual(['', 0])
})

it.each<[string, Partial<CreationDraft>, string]>([
  ['goes along with it', {}, 'AED'],
  ['stays where the merchant has chosen another', { currency: 'USD' }, 'USD'],
  ['stays where they have typed a price', { theme: 'Lunch for HK$58' }, 'HKD'],
])('after a change of the currency setting, that of a form %s', async (_, changes, currency) => {
  await phone.open(`${neutral}&storeId=11`)
  Object.assign(draft(), changes)
  await phone.settle()
  setCurrency('AED')
  await phone.reload()
  setCurrency('HKD')
  expect([draft().currency, work().isDirty.value]).toEqual([currency, Object.keys(changes).length > 0])
})

it('asks nobody who changed nothing about the next version of a result', async () => {
  await phone.open('/create/template?adId=127')
  phone.creator().versions.adjust()
  await phone.settle()
  expect(work().hasUnsaved.value).toBe(false)
})

it('takes its character along to no other template, and leaves the chosen one', async () => {
  await phone.open(withCharacter)
  const [own] = (await phone.elsewhere<{ personal: never[] }>('GET /characters')).personal
  template.templateCharacter.choose([...draft().characters, ...(own ? [own] : [])])
  const other = template.catalog.value.find(({ key }) => key === 'image--neutral')
  if (other?.kind === 'image') template.applyTemplate(other, '9:16')
  await phone.settle()
  expect(draft().characters).toEqual([own])
})

it('lists what was picked in a talk and not sent with what the ad has, and loses neither', async () => {
  await phone.open('/create/template?key=image--auto')
  await pick(301, 302)
  const [noodles] = draft().items
  const dialogue = createDialogueState(draft())
  if (noodles)
    dialogue.pending = { ...createPendingMaterials(), items: [{ ...noodles, key: 'tea', productId: 318 }] }
  draft().dialogue = dialogue
  expect(template.pickerProducts.value.map(({ id }) => id)).toEqual([301, 302, 318])
  await pick(301, 303, 318)
  expect(template.listedProducts.value.map(({ productId }) => productId).sort()).toEqual([301, 303, 318])
  expect(dialogue.pending?.items).toHaveLength(1)
})

it('takes over what the shop asks now while the merchant confirms, and names what is gone', async () => {
  await phone.open('/create/template?key=layout--2')
  await pick(301, 302)
  const price = { price: 60, priceOnRequest: false, discountPrice: 0, memberPrice: 0, portions: [] }
  await phone.elsewhere('PUT /products/301', { ...price, templateType: 'food', name: '紅燒牛肉麵' })
  await phone.elsewhere('DELETE /products/302')
  expect(draft().items[0]?.price.storeAmount).toBe(52)
  await template.requestGenerate()
  await phone.settle()
  expect(draft().items[0]).toMatchObject({ name: '紅燒牛肉麵', price: { mode: 'store', storeAmount: 60 } })
  const { updatedNames, renewedNames, missingNames } = template
  expect([updatedNames.value, renewedNames.value, missingNames.value]).toEqual([
    ['紅燒牛肉麵'],
    ['紅燒牛肉麵'],
    ['雲吞麵'],
  ])
})

it('makes a menu of more photographed dishes than the AI can look at, without their photos', async () => {
  await phone.open('/create/template?key=menu--auto')
  await pick(...Array.from({ length: 12 }, (_, index) => 301 + index))
  expect([template.problem.value, canLeaveOutPhotos(draft())]).toEqual(['imageLimit', true])
  leaveOutPhotos(draft())
  await template.requestGenerate()
  await phone.settle()
  expect(template.renewedNames.value).toEqual([])
  await template.confirmRights()
  await phone.pass(12)
  expect(work().media.value).toHaveLength(1)
  expect(draft().items.map(({ image }) => image)).toEqual(Array(12).fill(''))
})

it('shows the photos that were left out again once there is room for them all', async () => {
  await phone.open('/create/template?key=menu--auto')
  const ids = Array.from({ length: 12 }, (_, index) => 301 + index)
  await pick(...ids)
  const photos = draft().items.map(({ image }) => image)
  leaveOutPhotos(draft())
  await pick(...ids.slice(1))
  expect(draft().items.some(({ image }) => image)).toBe(false)
  await pick(302, 303)
  expect(draft().items.map(({ image }) => image)).toEqual(photos.slice(1, 3))
})

it('makes one ad of a filled layout, and the next of it in another size', async () => {
  await phone.open('/create/template?key=image--neutral&ratio=9:16')
  await pick(301)
  await template.requestGenerate()
  await template.confirmRights()
  await phone.pass(12)
  expect(work().media.value).toHaveLength(1)
  expect(template.deriveSizes.value).toEqual(['16:9'])
  template.deriveSize('16:9')
  await phone.settle()
  expect(draft()).toMatchObject({ ratio: '16:9', items: [{ productId: 301 }] })
  expect(phone.creator().generation.accepted.value).toBe(false)
})
