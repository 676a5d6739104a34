import { afterEach, expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import { materialsSnapshot } from '@/creation/engine/dialogue/pendingMaterials'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { dialogueOptions } from './dialogueOptions'

afterEach(() => (messageCatalog.global.locale.value = 'en-US'))

it('keeps a price beside its Latin name on an Arabic screen, and marks nothing in the text to be sent', () => {
  messageCatalog.global.locale.value = 'ar'
  const latte = createCreationItem({ id: 1, storeId: 2, name: 'Latte', price: 28 })
  const draft = { ...createCreationDraft(), currency: 'AED', items: [latte] }
  const [storePrices] = dialogueOptions(draft, 'price', materialsSnapshot(draft))
  expect(storePrices).toMatchObject({
    preview: '\u200f\u2068Latte\u2069 · \u206828 د.إ\u2069',
    prefill: { text: 'Latte · AED28' },
  })
})

it('says why prices that are not all known cannot be used', () => {
  const products = [{ price: 42 }, { price: null, priceOnRequest: true }]
  const items = products.map((product, id) =>
    createCreationItem({ id: id + 1, storeId: 2, name: `Dish ${id + 1}`, ...product }),
  )
  const draft = { ...createCreationDraft(), items, facts: 'Lunch from HK$40' }
  const obstacles = () =>
    dialogueOptions(draft, 'price', materialsSnapshot(draft)).map(({ obstacle }) => obstacle)
  const undecided = 'Enter a price for “Dish 1”, or hide it.'
  expect(obstacles()).toEqual([expect.stringContaining('no store price'), undecided, undecided])

  for (const { price } of items) price.mode = 'hidden'
  expect(obstacles()).toEqual([expect.stringContaining('no store price'), undefined, undefined])
})
