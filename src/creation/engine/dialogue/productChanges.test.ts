import { expect, it } from 'vitest'
import type { Product } from '@/products/productRecord'
import { createCreationDraft, type CreationDraft } from '../draft/creationDraft'
import { createCreationItem, type CreationItem } from '../draft/creationItem'
import { createDialogueState } from './dialogueState'
import { itemsOfChangedProducts, rememberPicks, syncProductLooks } from './productChanges'

const latte: Product = { id: 1, storeId: 2, name: 'Latte', price: 28, images: ['/latte'] }
const renewed = { ...latte, name: 'Iced latte', images: ['/iced'] }

function picked(changes: Partial<CreationItem> = {}) {
  const draft: CreationDraft = { ...createCreationDraft(), items: [createCreationItem(latte)] }
  draft.dialogue = createDialogueState(draft)
  rememberPicks(draft.dialogue, [], draft.items)
  Object.assign(draft.items[0] ?? {}, changes)
  return draft
}
const withoutTalk = (): CreationDraft => ({ ...picked(), dialogue: undefined })
const olderTalk = (): CreationDraft => {
  const draft = picked()
  return { ...draft, dialogue: createDialogueState({ ...draft, dialogue: undefined }) }
}

it.each<[string, CreationDraft, Product[], boolean]>([
  ['nothing', picked(), [latte], false],
  ['its price', picked(), [{ ...latte, price: 30 }], true],
  [
    'its price to what the ad says already',
    picked({ price: { mode: 'custom', amount: 30, storeAmount: 28 } }),
    [{ ...latte, price: 30 }],
    false,
  ],
  ['that it is sold', picked(), [], true],
  ['its name', picked(), [{ ...latte, name: 'Iced latte' }], true],
  [
    'a name that the merchant has replaced',
    picked({ name: 'Our latte' }),
    [{ ...latte, name: 'Iced' }],
    false,
  ],
  ['a photo that the merchant has removed', picked({ image: '' }), [{ ...latte, images: ['/iced'] }], false],
  ['its looks, in a talk that never knew them', olderTalk(), [renewed], false],
  ['the price in such a talk', olderTalk(), [{ ...renewed, price: 30 }], true],
])('notices that the shop has changed %s', (_, draft, products, isChanged) => {
  expect(itemsOfChangedProducts(draft, draft.items, products)).toHaveLength(isChanged ? 1 : 0)
})

it.each<[string, CreationDraft, string, string]>([
  ['a form', withoutTalk(), 'Iced latte', '/iced'],
  ['a form after a talk', picked(), 'Iced latte', '/iced'],
  ['one that shows no photos', picked({ image: '' }), 'Iced latte', ''],
])('takes a new name and photo over into %s, once', (_, draft, name, image) => {
  expect(syncProductLooks(draft, [renewed])).toEqual([name])
  expect(draft.items).toMatchObject([{ name, image }])
  expect(syncProductLooks(draft, [renewed])).toEqual([])
  expect(syncProductLooks(draft, [latte])).toEqual(['Latte'])
})
