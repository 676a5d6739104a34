/*
 * Marks a picture as failed and checks that each kind of comeback clears the mark, while a hidden
 * page does not.
 */
import { nextTick, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { useMediaFailure } from './useMediaFailure'

const seeAgain = () => document.dispatchEvent(new Event('visibilitychange'))

it.each<[string, (address: { value: string }) => unknown]>([
  ['another address', (address) => (address.value = '/b.jpg')],
  ['the network', () => window.dispatchEvent(new Event('online'))],
  ['the merchant', seeAgain],
])('a picture that did not load is tried again with %s', async (_, comeBack) => {
  const address = ref('/a.jpg')
  const hasFailed = useMediaFailure(address)
  hasFailed.value = true
  // Holds for one reading alone, so the later `seeAgain` finds the page's real state again.
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValueOnce('hidden')
  seeAgain()
  await nextTick()
  expect(hasFailed.value).toBe(true)
  comeBack(address)
  await nextTick()
  expect(hasFailed.value).toBe(false)
})
