import { nextTick } from 'vue'
import { expect, it } from 'vitest'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { usePageKey } from './pageKey'

const signIn = (id: number) =>
  useUserStore().signIn({ accessToken: 'a', refreshToken: 'r', user: { id } as UserInfo })

it('starts a page anew for another record and the next merchant, and not after an ended session', async () => {
  signIn(1)
  const pageKey = usePageKey()
  const keyOf = (id: string, meta = { ofRecord: true }) => pageKey({ meta, params: { id } } as never)
  const first = keyOf('3')
  expect(keyOf('4')).not.toBe(first)

  useUserStore().logout()
  await nextTick()
  expect(keyOf('3')).toBe(first)
  signIn(2)
  await nextTick()
  expect(keyOf('3')).not.toBe(first)
  // A new product becomes a stored one in the same page.
  expect(keyOf('3', {} as never)).toBeUndefined()
})
