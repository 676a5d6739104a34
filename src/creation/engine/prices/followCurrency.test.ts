import { afterEach, expect, it } from 'vitest'
import { setCurrency } from '@/core/format/money'
import { createCreationDraft } from '../draft/creationDraft'
import { createCreationItem } from '../draft/creationItem'
import { storePrice } from '../draft/itemPrices'
import { followCurrency, isInOtherCurrency } from './followCurrency'

afterEach(() => setCurrency('HKD'))

const rice = { ...createCreationItem(), name: 'Rice', price: storePrice(52) }

it.each([
  ['shows the store’s prices', { items: [rice] }, true, 'AED'],
  ['has a typed price, which stays', { items: [rice], facts: 'Rice HK$45' }, true, 'HKD'],
  ['shows no price', { facts: 'Fresh rice' }, false, 'AED'],
])('tells of the ad’s currency where it %s', (_, fields, isTold, currency) => {
  setCurrency('AED')
  const draft = { ...createCreationDraft(), ...fields }
  expect(isInOtherCurrency(draft)).toBe(isTold)
  followCurrency(draft, draft.currency)
  expect(draft.currency).toBe(currency)
})
