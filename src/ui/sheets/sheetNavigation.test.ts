import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { signInAs } from '@/core/stores/signInAs'
import { provideSheetNavigation, useMustLeave } from './sheetNavigation'

function inPage<T>(setup: () => T): T {
  let result: T | undefined
  mount({
    setup() {
      result = setup()
      return () => null
    },
  })
  return result as T
}

test('going back closes the newest sheet, until none is open', () => {
  const sheets = inPage(provideSheetNavigation)
  const closed: string[] = []
  for (const id of ['one', 'two', 'one']) {
    sheets.open({ id, close: () => (closed.push(id), sheets.remove(id)) })
  }
  expect([sheets.dismiss(), sheets.dismiss(), sheets.dismiss()]).toEqual([true, true, false])
  expect(closed).toEqual(['one', 'two'])
})

test('nothing holds up a sign-out or a change of user', () => {
  const user = signInAs(1)
  const mustLeave = inPage(useMustLeave)
  expect([mustLeave({ path: '/' }), mustLeave({ path: '/login' })]).toEqual([false, true])
  user.logout()
  expect(mustLeave({ path: '/' })).toBe(true)
})
