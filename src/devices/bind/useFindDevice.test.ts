import { expect, test, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { useFindDevice } from './useFindDevice'

test('a display that is scanned while another is looked up takes its place', async () => {
  const answers: ((status: string) => void)[] = []
  const get = vi.spyOn(apiClient, 'get').mockImplementation(
    () =>
      new Promise((resolve) => {
        answers.push((status) => resolve({ code: 0, message: '', data: { status } } as never))
      }),
  )
  const { deviceCode, findDevice, found, lookingUp } = useFindDevice(() => true)
  deviceCode.value = 'TYPED'
  const looks = [findDevice(), findDevice()]
  deviceCode.value = ' SCANNED '
  looks.push(findDevice())
  answers[1]?.('bindable')
  answers[0]?.('bindable')
  await Promise.all(looks)

  expect(get).toHaveBeenCalledTimes(2)
  expect([found.value?.code, lookingUp.value]).toEqual(['SCANNED', false])
})
