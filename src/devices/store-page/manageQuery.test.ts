import { expect, it } from 'vitest'
import { readManageQuery, writeManageQuery } from './manageQuery'

it.each([
  [{}, {}],
  [{ tab: 'other', filter: 'idle' }, {}],
  [
    { tab: ['info', 'devices'], q: ' win' },
    { tab: 'info', search: ' win' },
  ],
  [{ filter: 'offline' }, { filter: 'offline' }],
])('reads %j', (query, read) => {
  expect(readManageQuery(query)).toEqual({ tab: 'devices', filter: 'all', search: '', ...read })
})

it('writes what the page shows beside what others keep there', () => {
  const view = { tab: 'devices', filter: 'all', search: ' ' } as const
  expect(writeManageQuery({ flow: 'f', tab: 'other', q: 'x' }, view)).toEqual({ flow: 'f' })
  expect(writeManageQuery({ flow: 'f' }, view)).toBeNull()
  expect(writeManageQuery({}, { tab: 'info', filter: 'online', search: ' win' })).toEqual({
    tab: 'info',
    filter: 'online',
    q: ' win',
  })
})
