import { expect, it } from 'vitest'
import { applyProfileQuery, writeProfileQuery, type ProfileView } from './profileQuery'

const asLeft: ProfileView = { tab: 'products', adView: 'favorites', store: 'all' }
const pinned: ProfileView = { ...asLeft, store: 5 }

it.each<[query: Record<string, string>, before: ProfileView, shown: Partial<ProfileView>]>([
  [{}, asLeft, asLeft],
  [{}, pinned, { store: 'current' }],
  [{ tab: 'works' }, asLeft, { tab: 'ads', adView: 'mine', store: 'all' }],
  [{ tab: 'orders' }, asLeft, { tab: 'products' }],
  [{ tab: 'ads', adView: 'favorites' }, asLeft, { tab: 'ads', adView: 'favorites' }],
  [{ storeId: 'all' }, pinned, { store: 'all' }],
  [{ storeId: '12' }, asLeft, { store: 12 }],
  [{ storeId: '-3' }, asLeft, { store: 0 }],
  [{ storeId: 'x' }, asLeft, { store: 0 }],
])('the address %o shows', (query, before, shown) => {
  expect(applyProfileQuery(query, before)).toMatchObject(shown)
})

it('keeps a plain address plain until the favourites are chosen, and a store that does not exist in it', () => {
  const shown = { tab: 'ads', adView: 'mine', storeId: 5 } as const
  expect(writeProfileQuery({ x: '1' }, shown)).toBeNull()
  expect(writeProfileQuery({ x: '1' }, { ...shown, adView: 'favorites' }, true)).toEqual({
    x: '1',
    tab: 'ads',
    storeId: '5',
    adView: 'favorites',
  })
  expect(writeProfileQuery({ tab: 'stores' }, { ...shown, storeId: null })).toEqual({
    tab: 'ads',
    storeId: 'all',
  })
  expect(writeProfileQuery({ storeId: '999' }, { ...shown, storeId: undefined })).toEqual({
    tab: 'ads',
    storeId: '999',
  })
})
