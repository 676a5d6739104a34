/*
 * Checks when the plans are offered, and when the service is asked at all, by leaving and
 * re-entering a kept-alive page. Most cases drive usePromotion through a bare host component, and
 * the last mounts HomePromotion itself. The request for the offer goes through one mock, so its
 * call count shows which visits asked.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, KeepAlive, ref } from 'vue'
import { legalConsentNeeded } from '@/consents/legal/legalConsent'
import { apiClient } from '@/core/http/client'
import { holdInert } from '@/core/inert'
import { splashVisible } from '@/core/splash'
import { signInAs } from '@/core/stores/signInAs'
import HomePromotion from './HomePromotion.vue'
import { usePromotion } from './usePromotion'

// The stub turns the show prop into text, so an empty page means that nothing is offered.
vi.mock('./SubscriptionPromo.vue', () => ({
  __esModule: true,
  default: { props: ['show'], template: '<p>{{ show ? "Our plans" : "" }}</p>' },
}))

let promotion: ReturnType<typeof usePromotion>
let page: ReturnType<typeof mount>
const shown = ref(true)
const Home = { setup: () => ((promotion = usePromotion()), () => h('p')) }
const ask = vi.fn()

beforeEach(() => {
  signInAs(5)
  shown.value = true
  legalConsentNeeded.value = false
  ask.mockReset().mockResolvedValue({ code: 0, message: '', data: { show: true } })
  vi.spyOn(apiClient, 'get').mockImplementation(ask)
  // Sending the dismissal fails in these tests, so whatever keeps the offer away must be held on
  // this side.
  vi.spyOn(apiClient, 'post').mockRejectedValue(new Error('away'))
})
afterEach(() => {
  page.unmount()
  legalConsentNeeded.value = true
  splashVisible.value = false
})

async function openHome(): Promise<void> {
  page = mount({ render: () => h(KeepAlive, () => (shown.value ? h(Home) : null)) })
  await flushPromises()
}
async function comeBack(): Promise<void> {
  shown.value = false
  await flushPromises()
  shown.value = true
  await flushPromises()
}

it('offers the plans once the start picture is gone, and not again to who waved them away', async () => {
  splashVisible.value = true
  await openHome()
  expect(promotion.isShown.value).toBe(false)
  splashVisible.value = false
  expect(promotion.isShown.value).toBe(true)
  promotion.dismiss()
  promotion.close()
  await comeBack()
  // The one call is from the first visit. Dismissing stored the user's id, and the second visit
  // returns before it asks.
  expect([promotion.isShown.value, ask.mock.calls.length]).toEqual([false, 1])
})

// The Once mocks shape only the first answer, and later ones offer the plans again. A failed
// request therefore leads to a second one, while a "no" is remembered for this user and leaves the
// count at 1.
it.each([
  ['asks again on the next visit when no answer came', () => ask.mockRejectedValueOnce(new Error('away')), 2],
  ['takes a no for an answer', () => ask.mockResolvedValueOnce({ data: { show: false } }), 1],
  ['asks nothing before the terms are accepted', () => (legalConsentNeeded.value = true), 0],
])('%s', async (_, prepare, requests) => {
  prepare()
  await openHome()
  expect(promotion.isShown.value).toBe(false)
  await comeBack()
  expect(ask).toHaveBeenCalledTimes(requests)
})

it('waits for the next visit when the merchant is filling in a form by the time it could open', async () => {
  document.body.innerHTML = '<div id="app"></div>'
  page = mount({ render: () => h(KeepAlive, () => (shown.value ? h(HomePromotion) : null)) })
  // The hold is taken after mounting but before the lazily loaded parts have arrived, so it is in
  // force at the moment the offer could open.
  const letGo = holdInert()
  await vi.dynamicImportSettled()
  expect(page.text()).toBe('')
  letGo()
  await flushPromises()
  // Releasing the hold does not bring the offer back. It takes a new activation.
  expect(page.text()).toBe('')
  await comeBack()
  expect(page.text()).toBe('Our plans')
})
