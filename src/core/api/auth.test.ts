import { expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { setPassword, updatePassword } from './auth'

const answer = (data: unknown) => ({ code: 0, message: '', data: data as never })
const tokens = { accessToken: 'new', refreshToken: 'new-refresh' }

it('marks an account that set its first password, with or without new tokens', async () => {
  const user = useUserStore()
  user.setTokens('old', 'old-refresh')
  user.setUserInfo({ id: 1, hasPassword: false } as UserInfo)
  vi.spyOn(apiClient, 'post').mockResolvedValue(answer(null))
  await setPassword('noodles-2')
  expect([user.userInfo?.hasPassword, user.token]).toEqual([true, 'old'])
})

it.each([
  ['both tokens', tokens, 'new'],
  ['one token only', { accessToken: 'new' }, 'old'],
])('after a password change with %s the session goes on', async (_, data, token) => {
  const user = useUserStore()
  user.setTokens('old', 'old-refresh')
  vi.spyOn(apiClient, 'put').mockResolvedValue(answer(data))
  await updatePassword('a', 'b')
  expect(user.token).toBe(token)
})

it('leaves an account alone that signed in while the password was changed', async () => {
  const user = useUserStore()
  user.setTokens('old', 'old-refresh')
  vi.spyOn(apiClient, 'put').mockImplementation(async () => {
    user.setTokens('other', 'other-refresh')
    return answer(tokens)
  })
  await updatePassword('a', 'b')
  expect(user.token).toBe('other')
})
