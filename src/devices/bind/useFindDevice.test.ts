/*
 * Drives useFindDevice with a stubbed apiClient.get, whose requests stay open until the test
 * settles them, here in reverse order.
 */
import { expect, test, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { useFindDevice } from './useFindDevice'

test('another code can be looked up while the service is slow to answer the first', async () => {
  const answers: ((status: string) => void)[] = []
  const get = vi.spyOn(apiClient, 'get').mockImplementation(
    () =>
      new Promise((resolve) => {
        // Keeps each request's resolver instead of answering, so answers[0] belongs to TYPED and
        // answers[1] to SCANNED.
        answers.push((status) => resolve({ code: 0, message: '', data: { status } } as never))
      }),
  )
  const { deviceCode, findDevice, found, lookingUp } = useFindDevice(() => true)
  deviceCode.value = 'TYPED'
  const looks = [findDevice(), findDevice()]
  expect(lookingUp.value).toBe(true)
  deviceCode.value = ' SCANNED '
  expect(lookingUp.value).toBe(false)
  looks.push(findDevice())
  answers[1]?.('bindable')
  answers[0]?.('bindable')
  await Promise.all(looks)

  // The repeated TYPED call sends nothing, since that code is already being asked about, and the
  // late TYPED answer must not replace SCANNED.
  expect(get).toHaveBeenCalledTimes(2)
  expect([found.value?.code, lookingUp.value]).toEqual(['SCANNED', false])
})
