/*
 * Runs the recommendations inside a small kept-alive component, since they depend on being mounted
 * and shown. `answers` decides by address what the service returns, and an address without an
 * entry fails. Tests change it between loads to see what survives a failure.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, KeepAlive, ref } from 'vue'
import { apiClient } from '@/core/http/client'
import { signInAs } from '@/core/stores/signInAs'
import { useRecommended } from './useRecommended'

const film = (id: number, change: object = {}) => ({
  id,
  name: `Film ${id}`,
  orientations: ['vertical', 'horizontal'],
  ...change,
})

let answers: Record<string, unknown>
let page: ReturnType<typeof mount>

beforeEach(() => {
  // Only timeouts are faked, so the pauses between repeats pass at once when a test advances them.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  signInAs(5)
  vi.spyOn(apiClient, 'get').mockImplementation(async (address) => {
    const data = answers[address]
    // An empty list is truthy and so counts as an answer, not as a failure.
    if (!data) throw new Error('away')
    return { code: 0, message: '', data: data as never }
  })
})
afterEach(() => {
  page.unmount()
  vi.useRealTimers()
})

async function openHome() {
  let recommended!: ReturnType<typeof useRecommended>
  const shown = ref(true)
  const Discover = { setup: () => ((recommended = useRecommended()), () => h('p')) }
  // Hiding the component deactivates it without unmounting, so showing it again is a new visit to
  // the same instance.
  page = mount({ render: () => h(KeepAlive, () => (shown.value ? h(Discover) : null)) })
  await flushPromises()
  return { recommended, shown }
}
const asked = (address: string) =>
  vi.mocked(apiClient.get).mock.calls.filter(([called]) => called === address).length

it('shows the styles that the app knows, and asks three times more for the service’s on each visit', async () => {
  answers = {}
  const { recommended, shown } = await openHome()
  expect(recommended.styles.value.map(({ styleKey }) => styleKey).join(' ')).toBe(
    'festive formal neutral tech anime illustration',
  )
  expect(recommended.filmsState.value).toBe('error')
  for (const pause of [2000, 5000, 15_000, 60_000]) await vi.advanceTimersByTimeAsync(pause)
  // The first request and three repeats make 4, even after the last long pause. Coming back into
  // view adds the fifth.
  expect(asked('/ad-style-templates')).toBe(4)

  shown.value = false
  await flushPromises()
  shown.value = true
  await flushPromises()
  expect(asked('/ad-style-templates')).toBe(5)
})

it('recommends the first two upright films that the catalog has, and keeps them when a reload fails', async () => {
  answers = {
    '/ad-style-templates': [],
    '/video-script-templates': [
      film(1, { isShown: false }),
      film(2, { orientations: ['horizontal'] }),
      ...[3, 4, 5].map((id) => film(id)),
    ],
  }
  const { recommended } = await openHome()
  const names = () => recommended.films.value.map(({ name }) => name)
  // Film 1 is not shown and film 2 is only horizontal, so 3 and 4 are the first that fit; 5 fits
  // too but is one too many.
  expect(names()).toEqual(['Film 3', 'Film 4'])
  // Every address now fails, yet the state stays "ready" because there are still films to show.
  answers = {}
  await recommended.loadFilms()
  expect([names(), recommended.filmsState.value]).toEqual([['Film 3', 'Film 4'], 'ready'])
})
