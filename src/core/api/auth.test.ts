import { expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { signInAs } from '@/core/stores/signInAs'
import { setPassword, updatePassword } from './auth'

const answer = (data: unknown) => ({ code: 0, message: '', data: data as never })
const tokens = { accessToken: 'new', refreshToken: 'new-refresh' }

it('marks an account that set its first password, with or without new tokens', async () => {
  const user = signInAs(1, { hasPassword: false })
  vi.spyOn(apiClient, 'post').mockResolvedValue(answer(null))
  await setPassword('noodles-2')
  expect([user.userInfo?.hasPassword, user.token]).toEqual([true, 'token-1'])
})

it.each([
  ['both tokens', tokens, 'new'],
  ['one token only', { accessToken: 'new' }, 'token-1'],
])('after a password change with %s the session goes on', async (_, data, token) => {
  const user = signInAs(1)
  vi.spyOn(apiClient, 'put').mockResolvedValue(answer(data))
  await updatePassword('a', 'b')
  expect(user.token).toBe(token)
})

it('leaves an account alone that signed in while the password was changed', async () => {
  const user = signInAs(1)
  vi.spyOn(apiClient, 'put').mockImplementation(async () => {
    signInAs(2)
    return answer(tokens)
  })
  await updatePassword('a', 'b')
  expect(user.token).toBe('token-2')
})
