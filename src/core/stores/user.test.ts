import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { useUserStore, type UserInfo } from './user'

const mei = { id: 42, username: 'mei', favouriteNoodle: 'beef' } as unknown as UserInfo

function restart() {
  setActivePinia(createPinia())
  return useUserStore()
}

it('stays signed in through a restart, with fields that the app does not know', () => {
  const user = useUserStore()
  user.setTokens('a', 'r')
  user.setUserInfo(mei)
  const { token, refreshToken, userInfo } = restart()
  expect({ token, refreshToken, userInfo }).toEqual({ token: 'a', refreshToken: 'r', userInfo: mei })
})

it('starts signed out when the stored user cannot be read', () => {
  localStorage.setItem('user_info', '{broken')
  expect(restart().userInfo).toBeNull()
})

it('signs out without touching what the phone remembers', () => {
  localStorage.setItem('login-recent-accounts', '["mei"]')
  const user = useUserStore()
  user.setTokens('a', 'r')
  user.logout()
  expect(user.token).toBe('')
  expect(Object.keys(localStorage)).toEqual(['login-recent-accounts'])
})

it('removes the drafts of a deleted account and nobody else’s', () => {
  const kept = ['tarvo-feedback-draft-v1:42:template:9', 'tarvo-feedback-draft-v1:43']
  for (const key of ['tarvo-feedback-draft-v1:42', ...kept]) sessionStorage.setItem(key, '{}')
  const user = useUserStore()
  user.setUserInfo(mei)
  user.logoutAfterDeletion()
  expect(Object.keys(sessionStorage).sort()).toEqual(kept.sort())
})

it('drops renewed tokens when another account signed in meanwhile', () => {
  const user = useUserStore()
  user.setTokens('new', 'new-refresh')
  expect(user.renewTokens('old-refresh', { accessToken: 'x', refreshToken: 'y' })).toBe(false)
  expect(user.token).toBe('new')
})
