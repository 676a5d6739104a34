/*
 * Drives the report sheet through its real form, with only the HTTP post and the sheet's frame
 * replaced. Each opened sheet records the bodies it posts, and the tests compare these with the
 * error on screen. They cover the checks before sending, a repeat after an unconfirmed attempt,
 * and the fallback to plain words.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import AiReportSheet from './AiReportSheet.vue'

enableAutoUnmount(afterEach)

const media = [
  { type: 'image', url: '/1.png' },
  { type: 'image', url: '/2.png' },
] as const

/** The service gives these answers first, then takes everything. */
async function openSheet(answers: ApiError[] = [], props: object = {}) {
  const sent: Record<string, unknown>[] = []
  vi.spyOn(apiClient, 'post').mockImplementation(async (_, body) => {
    // Recorded before an answer is thrown, so refused attempts count too.
    sent.push(body as Record<string, unknown>)
    const answer = answers.shift()
    if (answer) throw answer
    return { code: 0, message: '', data: { id: 1 } } as never
  })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:page', component: {} }],
  })
  await router.push('/ad')
  // The index 3.7 lies outside the two media and is brought back to the last one, which is why
  // "/2.png" is sent. The stub renders both slots in place, so that the form and its footer can be
  // found.
  const sheet = mount(AiReportSheet, {
    props: { show: true, subject: { kind: 'ad', id: 42 }, media, index: 3.7, ...props },
    global: {
      plugins: [messageCatalog, router],
      stubs: { UiSheet: { template: '<div><slot /><slot name="footer" /></div>' } },
    },
  })
  const submit = async () => {
    await sheet.get('form').trigger('submit')
    await flushPromises()
  }
  const error = () => (sheet.find('[role=alert]').exists() ? sheet.get('[role=alert]').text() : '')
  return { sheet, sent, submit, error }
}

it('wants a reason and a note of 500 characters at most before it sends anything', async () => {
  const { sheet, sent, submit, error } = await openSheet()
  await submit()
  expect(error()).toBe(t('aiReport.errReason'))
  await sheet.get('[data-reason=hate] input').setValue()
  // Each bowl is two UTF-16 units, yet 501 are refused and 500 pass with spaces around them: the
  // limit counts typed characters of the trimmed note.
  await sheet.get('textarea').setValue(` ${'🍜'.repeat(501)} `)
  await submit()
  expect([error(), sent.length]).toEqual([t('aiReport.errLong'), 0])
  await sheet.get('textarea').setValue(` ${'🍜'.repeat(500)} `)
  await submit()
  expect(sent).toMatchObject([
    {
      category: 'ai_report',
      reportSubject: 'ad:42',
      reportReason: 'hate',
      reportMediaUrl: '/2.png',
      page: '/ad',
    },
  ])
  expect([sheet.find('[data-report-done]').exists(), sheet.emitted('submitted')]).toEqual([true, [[]]])
})

it('keeps what was entered until it was accepted, and sends it again as the same report', async () => {
  const { sheet, sent, submit, error } = await openSheet([new ApiError('', { isTransportError: true })])
  await sheet.get('[data-reason=other] input').setValue()
  await submit()
  expect(error()).toBe(t('common.unconfirmed'))

  const reopened = await openSheet()
  await reopened.submit()
  // No reason is picked in the second sheet: it comes from what the first one kept. Whole bodies
  // are compared, so the request id must be the same too.
  expect(reopened.sent).toEqual(sent)
  await reopened.sheet.setProps({ show: false })
  await reopened.sheet.setProps({ show: true })
  await reopened.submit()
  // After an accepted report the sheet opens empty, so this submit stops at the missing reason and
  // the count stays at 1.
  expect([reopened.error(), reopened.sent.length]).toEqual([t('aiReport.errReason'), 1])
})

// A 400 without a reason is taken as a service that does not know the category, and a second post
// follows in plain words. A named reason ends it after one post.
it.each<[string, ApiError, string, number]>([
  ['does not know such reports', new ApiError('Bad', { code: 400, data: {} }), '', 2],
  ['names its reason', new ApiError('Too many', { code: 400, data: { reason: 'limit' } }), 'Too many', 1],
  [
    'no longer has the work',
    new ApiError('Gone', { code: 409, data: { reason: 'report_unavailable' } }),
    'aiReport.unavailable',
    1,
  ],
])('tells what a service says that %s', async (_, answer, problem, count) => {
  const { sheet, sent, submit, error } = await openSheet([answer])
  await sheet.get('[data-reason=misleading] input').setValue()
  await sheet.get('textarea').setValue('No such price')
  await submit()
  // An empty problem is not looked up, and matches the empty text that `error` gives when there is
  // no alert.
  expect([error(), sent.length]).toEqual([problem && t(problem), count])
  if (count === 2)
    expect(sent[1]).toMatchObject({
      category: 'content',
      content: '[AI content report] Ad #42 · No. 2 · Reason: False or misleading\nNo such price',
    })
})
