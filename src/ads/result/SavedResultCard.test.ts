import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import SavedResultCard from './SavedResultCard.vue'

enableAutoUnmount(afterEach)

const openCard = (props: Partial<InstanceType<typeof SavedResultCard>['$props']> = {}) =>
  mount(SavedResultCard, {
    props: {
      adId: 5,
      title: 'Lunch',
      storeId: 4,
      media: [{ type: 'image', url: '/a.png', width: 9, height: 16 }],
      ...props,
    },
    global: {
      plugins: [
        messageCatalog,
        createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] }),
      ],
      stubs: { UseWorkSheet: true },
    },
  })

const gone = 'creatorFlow.savedUnavailable'
const unsure = 'creatorFlow.savedRetry'

it.each<[string, Partial<Ad> | ApiError, string]>([
  ['still stands', { id: 5, status: 'draft' }, ''],
  ['is another one', { id: 6, status: 'draft' }, gone],
  ['has nothing to play', { id: 5, status: 'expired' }, gone],
  ['was deleted', new ApiError('', { code: 404 }), gone],
  ['cannot be read in time', new ApiError('', { code: 408 }), unsure],
  ['cannot be read for want of a connection', new ApiError('', { isTransportError: true }), unsure],
])('asks for a display only while the work stands: it %s', async (_, answer, problem) => {
  vi.spyOn(apiClient, 'get').mockImplementation(async () => {
    if (answer instanceof ApiError) throw answer
    return { code: 0, message: '', data: answer } as never
  })
  const card = openCard({ ready: ({ status }) => status === 'draft' })
  await card.get('.ui-btn--primary').trigger('click')
  await flushPromises()
  expect(card.get('use-work-sheet-stub').attributes('show')).toBe(String(!problem))
  expect(card.findAll('.ui-notice').map((notice) => notice.text())).toEqual(problem ? [t(problem)] : [])
})

it('gives a preview up after 25 seconds, and tries again when asked', async () => {
  vi.useFakeTimers()
  const card = openCard()
  vi.advanceTimersByTime(24_999)
  await card.vm.$nextTick()
  expect(card.find('img').exists()).toBe(true)
  vi.advanceTimersByTime(1)
  await card.vm.$nextTick()
  expect(card.find('img').exists()).toBe(false)
  await card.get('[role=alert] button').trigger('click')
  expect(card.find('img').exists()).toBe(true)
  vi.useRealTimers()
})
