/*
 * Checks which query values are carried on and when the given store fills in.
 */
import { expect, it } from 'vitest'
import { contextQuery, contextQueryWithStore } from './contextQuery'

it('carries single values of the context only', () => {
  expect(contextQuery({ storeId: 3, deviceId: ['4', '5'], flow: null, tab: 'x' })).toEqual({ storeId: '3' })
  expect(contextQueryWithStore({}, 7)).toEqual({ storeId: '7' })
  expect(contextQueryWithStore({ storeId: '2' }, 7)).toEqual({ storeId: '2' })
  // 0 is no id, so no store is added.
  expect(contextQueryWithStore({}, 0)).toEqual({})
})
