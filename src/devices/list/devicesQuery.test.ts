/*
 * Pins down both directions of the tab's address: reading a query into store, search, filter and
 * action, and writing the shown view back as a query, or null when nothing would change.
 */
import { expect, it } from 'vitest'
import { readDevicesQuery, writeDevicesQuery, type DevicesView } from './devicesQuery'

const view: DevicesView = { storeId: 11, search: '', filter: 'all' }

// A repeated key counts with its first value, so 11 wins over 12. Of the four actions asked for at
// once, newStore wins by precedence.
it.each([
  [
    { storeId: ['11', '12'], q: 'win', filter: 'offline', add: '1' },
    { storeId: '11', search: 'win', filter: 'offline', action: 'add' },
  ],
  [{ store: '11', filter: 'all', add: '0' }, { storeId: '11' }],
  [{ storeId: '', q: '' }, { search: '' }],
  [{ editStore: '1', add: '1', chooseStore: '1', newStore: '1' }, { action: 'newStore' }],
])('reads %j', (query, expected) => {
  // The round trip through JSON drops keys that are undefined, so the result holds only what the
  // query gave.
  expect(JSON.parse(JSON.stringify(readDevicesQuery(query)))).toEqual(expected)
})

it.each([
  [
    'one-shot requests leave',
    { storeId: '11', add: '1', from: 'home' },
    view,
    { storeId: '11', from: 'home' },
  ],
  ['an older key is renewed', { store: '11' }, view, { storeId: '11' }],
  [
    'search and filter are kept as chosen',
    {},
    { ...view, search: ' win', filter: 'online' },
    { storeId: '11', q: ' win', filter: 'online' },
  ],
  ['a blank search is none', { storeId: '11', q: 'w' }, { ...view, search: '  ' }, { storeId: '11' }],
  ['a store that does not exist stays', { store: '99' }, { ...view, storeId: null }, { storeId: '99' }],
  ['nothing changes', { storeId: '11', q: 'w' }, { ...view, search: 'w' }, null],
] as const)('writes the address: %s', (_, query, shown, expected) => {
  expect(writeDevicesQuery(query, shown)).toEqual(expected)
})
