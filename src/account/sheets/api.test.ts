import { expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { signInAs } from '@/core/stores/signInAs'
import { setPassword } from './api'

it('marks an account that set its first password', async () => {
  const user = signInAs(1, { hasPassword: false })
  vi.spyOn(apiClient, 'post').mockResolvedValue({ code: 0, message: '', data: null })
  await setPassword('noodles-2')
  expect(user.userInfo?.hasPassword).toBe(true)
})
