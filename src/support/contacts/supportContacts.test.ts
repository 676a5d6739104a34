/*
 * Checks how raw contact values become channels with links, and how the composable loads them. The
 * builder is called directly with plain objects. The composable runs in a scope of its own over a
 * spied `get`, whose queued answers are used up in order, one for each load.
 */
import { effectScope } from 'vue'
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { buildSupportChannels, type SupportContactInfo } from './supportContacts'
import { useSupportContacts } from './useSupportContacts'

// A phone number may have 5 to 30 characters after an optional plus, spaces and brackets included:
// 30 ones pass, 31 do not. WhatsApp takes 7 to 15 digits without a leading zero or spaces, as just
// the plus is removed for its link.
it.each([
  ['phone', ' +852 (2555) 01-00 ', 'tel:+85225550100'],
  ['phone', '2555', ''],
  ['phone', `+${'1'.repeat(30)}`, `tel:+${'1'.repeat(30)}`],
  ['phone', `+${'1'.repeat(31)}`, ''],
  ['phone', '2555 0100 ext. 3', ''],
  ['whatsapp', '+85255550100', 'https://wa.me/85255550100'],
  ['whatsapp', '1234567', 'https://wa.me/1234567'],
  ['whatsapp', '085255550100', ''],
  ['whatsapp', '+852 5555 0100', ''],
  ['whatsapp', '1234567890123456', ''],
  ['email', 'help@example.com', 'mailto:help@example.com'],
  ['email', 'help@example', ''],
  ['email', 'help desk@example.com', ''],
  ['wechat', 'sovella_hk', ''],
])('opens %s "%s" by "%s"', (channel, value, href) => {
  expect(buildSupportChannels({ [channel]: value })).toEqual([{ channel, value: value.trim(), href }])
})

it('lists what is set up, in one order', () => {
  // A blank phone and a number in place of text both drop out.
  const contacts = { email: 'a@b.c', phone: '  ', wechat: 7, whatsapp: '85255550100' } as object
  expect(buildSupportChannels(contacts).map(({ channel }) => channel)).toEqual(['whatsapp', 'email'])
  expect(buildSupportChannels(null)).toEqual([])
})

it('tells "none is set up" from "did not load", and forgets an answer that a newer one overtook', async () => {
  const get = vi.spyOn(apiClient, 'get')
  const answer = (data: SupportContactInfo) => ({ code: 0, message: '', data }) as never
  get.mockRejectedValueOnce(new ApiError('', { isTransportError: true, response: { status: 404, data: '' } }))
  const scope = effectScope()
  // The scope owns the composable's watcher and its dispose hook, which a component would own
  // otherwise.
  const contacts = scope.run(useSupportContacts)
  if (!contacts) throw new Error('no screen')
  const { state, channels, reload } = contacts
  await flushPromises()
  expect([state.value, channels.value]).toEqual(['loaded', []])

  get.mockRejectedValueOnce(new ApiError('', { code: 500 }))
  await reload()
  expect(state.value).toBe('failed')

  let answerLate = (_: never) => {}
  // The first reload hangs on this promise while the second finishes. Its turn is then behind, so
  // it returns before it writes "old".
  get.mockReturnValueOnce(new Promise((resolve) => (answerLate = resolve)))
  get.mockResolvedValueOnce(answer({ wechat: 'new' }))
  const late = reload()
  await reload()
  answerLate(answer({ wechat: 'old' }))
  await late
  expect(channels.value).toEqual([{ channel: 'wechat', value: 'new', href: '' }])
  scope.stop()
})
