/*
 * Runs the report page and its receipt page against a real router and a spied HTTP client. A sent
 * report must lead to a receipt that needs no request, a refused one must leave the text in place,
 * and an older one is read back from its ticket. Each page is mounted afresh, so whatever passes
 * from one to the next was kept outside the components.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createRouter, createWebHistory } from 'vue-router'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import ReportForm from './ReportForm.vue'
import ReportResult from './ReportResult.vue'

enableAutoUnmount(afterEach)
beforeEach(() => signInAs(1))

async function open(address: string, component = ReportForm) {
  const router = createRouter({
    history: createWebHistory(),
    routes: [{ path: '/settings/:section', component: {} }],
  })
  // The address is set before mounting, so that the page finds its route and query during setup.
  await router.push(address)
  const page = mount(component, { global: { plugins: [messageCatalog, router] } })
  await flushPromises()
  return { page, router }
}

const answer = (data: unknown) => Promise.resolve({ code: 0, message: '', data } as never)

it.each([
  [{ id: 7, createdAt: '2026-12-24T10:00:00Z' }, '/settings/report-result?id=7', 'Ticket #7'],
  [null, '/settings/report-result', 'Home banner'],
])('gives a receipt for %j that is there without asking the service', async (data, address, words) => {
  // Without an implementation the spy just counts calls, and the last line needs that count to be
  // zero.
  const asked = vi.spyOn(apiClient, 'get')
  vi.spyOn(apiClient, 'post').mockReturnValue(answer(data))
  const { page, router } = await open('/settings/report')
  await page.get('[data-reason=hate] input').setValue()
  await page.get('form input:not([type=radio])').setValue(' Home banner ')
  await page.get('form').trigger('submit')
  // The page moves on by itself after the post, so the address is polled until it is there. An
  // answer of null gives id 0, and the address then has no id.
  await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe(address))
  expect(page.emitted('busy')).toEqual([[true], [false]])

  // A new mount with its own router: the receipt can only come from what was kept when the report
  // was sent.
  const result = await open(address, ReportResult as never)
  if (data) expect(result.page.text()).toContain(words)
  expect(asked).not.toHaveBeenCalled()
})

it('keeps what was written when the service refuses it, and says why in its own words', async () => {
  // The message is empty, so the text on screen has to be chosen by the reason.
  const refusal = new ApiError('', { code: 400, data: { reason: 'report_note_too_long' } })
  vi.spyOn(apiClient, 'post').mockRejectedValue(refusal)
  const { page } = await open('/settings/report')
  await page.get('[data-reason=other] input').setValue()
  await page.get('textarea').setValue('Not ours')
  await page.get('form').trigger('submit')
  await flushPromises()
  expect(page.get('[role=alert]').text()).toBe(t('set.report.errNoteLong'))
  // The first page is gone before the second opens, so the note must come back from the stored
  // draft.
  page.unmount()
  expect((await open('/settings/report')).page.get('textarea').element.value).toBe('Not ours')
})

// "ad:42" is turned into words for the receipt. A "content" ticket passes as a report in plain
// words but names no subject. Any other category, or a ticket whose content was removed, counts as
// not found.
it.each([
  [{ id: 9, category: 'ai_report', reportSubject: 'ad:42', content: '' }, 'Ad #42'],
  [{ id: 9, category: 'content', content: 'In plain words' }, 'Not specified'],
  [{ id: 9, category: 'usage', content: 'Too dark' }, 'Report record not found'],
  [{ id: 9, category: 'ai_report', content: '', deidentified: true }, 'Report record not found'],
])('reads the receipt of an older report from its ticket %j', async (ticket, words) => {
  vi.spyOn(apiClient, 'get').mockReturnValue(answer({ createdAt: '2026-12-24T10:00:00Z', ...ticket }))
  const { page } = await open('/settings/report-result?id=9', ReportResult as never)
  expect(page.text()).toContain(words)
})
