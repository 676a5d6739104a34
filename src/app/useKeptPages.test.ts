import { flushPromises, mount } from '@vue/test-utils'
import { h, KeepAlive, ref } from 'vue'
import { expect, it } from 'vitest'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { useKeptPages } from './useKeptPages'

const signIn = (id: number) =>
  useUserStore().signIn({ accessToken: 'a', refreshToken: 'r', user: { id } as UserInfo })

it('keeps the tabs of a merchant who signs in again, and drops them for the next one', async () => {
  signIn(1)
  const isSignInPage = ref(false)
  let opened = 0
  const Home = { name: 'Home', setup: () => (opened++, () => h('p')) }
  const SignIn = { render: () => h('form') }
  mount({
    setup() {
      const kept = useKeptPages()
      return () => h(KeepAlive, { include: kept.value }, () => h(isSignInPage.value ? SignIn : Home))
    },
  })

  const openedFor = []
  for (const id of [1, 2, 2]) {
    useUserStore().logout()
    isSignInPage.value = true
    await flushPromises()
    signIn(id)
    await flushPromises()
    isSignInPage.value = false
    await flushPromises()
    openedFor.push(opened)
  }
  expect(openedFor).toEqual([1, 2, 2])
})
