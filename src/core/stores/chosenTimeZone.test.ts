/*
 * Signs two merchants in by turns and reads the time zone header of the last request that the
 * client handed to the mocked transport.
 */
import { expect, it, vi } from 'vitest'
import { phoneTimeZone } from '@/core/format/time'
import { apiClient } from '@/core/http/client'
import { exchange } from '@/core/http/transport'
import { keepChosenTimeZone } from './chosenTimeZone'
import { signInAs } from './signInAs'

vi.mock('@/core/http/transport')

it('tells the service a time zone only for the merchant who chose it', async () => {
  vi.mocked(exchange).mockResolvedValue({ code: 0 })
  const told = async () => {
    await apiClient.get('/stores')
    return vi.mocked(exchange).mock.lastCall?.[0].headers?.['X-Timezone']
  }
  signInAs(1)
  keepChosenTimeZone('Asia/Tokyo')
  expect(await told()).toBe('Asia/Tokyo')
  signInAs(2)
  expect(await told()).toBe(phoneTimeZone())
  // The first choice outlives the second merchant's visit, as its key holds the user id.
  signInAs(1)
  expect(await told()).toBe('Asia/Tokyo')
})
