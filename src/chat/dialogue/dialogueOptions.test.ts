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
    prefill: { text: 'Latte · 28 د.إ' },
  })
})
