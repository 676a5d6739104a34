import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import type { FeedbackTicket } from '../api'
import MyFeedback from './MyFeedback.vue'
import { beginningOf, reportLine, ticketAbout } from './ticketWords'

enableAutoUnmount(afterEach)

const ticket = (id: number, given: Partial<FeedbackTicket> = {}): FeedbackTicket => ({
  id,
  category: 'usage',
  content: `Text ${id}`,
  createdAt: '2026-12-24T10:00:00Z',
  ...given,
})

it.each<[Partial<FeedbackTicket>, string, string]>([
  [{ category: 'content', templateName: 'Steam' }, 'Content issue · Template: Steam', ''],
  [{ category: 'toString', reportReason: 'hate' }, 'Other', ''],
  [{ category: 'ai_report', reportSubject: 'ad:0', reportSubjectText: ' ' }, 'AI content report', ''],
  [
    { category: 'ai_report', reportReason: 'violence' },
    'AI content report',
    'Report: Violence or gore · Not specified',
  ],
  [
    { category: 'ai_report', reportSubject: 'character:12' },
    'AI content report',
    'Report: Other · Character #12',
  ],
  [{ category: 'ai_report', reportReason: 'violence', deidentified: true }, 'AI content report', ''],
])('says what %j is about', (given, about, report) => {
  expect([ticketAbout(ticket(1, given)), reportLine(ticket(1, given))]).toEqual([about, report])
})

it('shortens a text of more than 80 characters or four lines', () => {
  expect([beginningOf('麵'.repeat(80)), beginningOf('1\n2\n3\n4')]).toEqual([null, null])
  expect(beginningOf('麵'.repeat(81))).toBe(`${'麵'.repeat(80)}…`)
  expect(beginningOf('1\n2\n3\n4\n5')).toBe('1\n2\n3\n4…')
})

async function open(address: string, answers: Record<string, unknown>) {
  signInAs(1)
  vi.spyOn(apiClient, 'get').mockImplementation(async (path, options) => {
    const { before } = (options?.params ?? {}) as { before?: number }
    const data = answers[before ? `${path} before ${before}` : path]
    if (!data) throw new ApiError('', { code: 404 })
    return { code: 0, message: '', data } as never
  })
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  await router.push(address)
  const page = mount(MyFeedback, { global: { plugins: [messageCatalog, router] } })
  await flushPromises()
  const tickets = () => page.findAll('h2').map((heading) => heading.text())
  return { page, tickets }
}

it('shows the ticket of the address first and whole, and each ticket once', async () => {
  const long = ticket(3, { content: 'x'.repeat(90) })
  const { page, tickets } = await open('/?id=3', {
    '/feedback/mine/3': long,
    '/feedback/mine': { list: [ticket(9), ticket(8)], hasMore: true },
    '/feedback/mine before 8': { list: [ticket(8), long, { id: 2 }], hasMore: false },
  })
  expect(tickets()).toEqual(['Ticket #3', 'Ticket #9', 'Ticket #8'])
  expect(page.get('[aria-current]').text()).toContain(long.content)
  await page.get('.ui-btn').trigger('click')
  await flushPromises()
  expect(tickets()).toEqual(['Ticket #3', 'Ticket #9', 'Ticket #8', 'Ticket #2'])
})

it('tells a service without such a list from one that failed', async () => {
  expect((await open('/', {})).page.text()).toContain('My feedback is not available yet')
})
