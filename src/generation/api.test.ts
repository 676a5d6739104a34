/*
 * Checks the body that a template generation posts for each kind of request, with the transport
 * mocked so that nothing leaves the test.
 */
import { expect, it, vi } from 'vitest'
import { connectClient } from '@/core/http/links'
import { exchange } from '@/core/http/transport'
import { generateAdFromTemplate } from './api'

vi.mock('@/core/http/transport')

function sent() {
  vi.mocked(exchange).mockResolvedValue({ code: 0, data: {} })
  // Returns a reader, because the call to look at is made only after the mock is set up.
  return () => vi.mocked(exchange).mock.lastCall?.[0]
}

it.each([
  ['nothing', undefined, { overridePrompt: '' }],
  ['a text', 'warm light', { overridePrompt: 'warm light' }],
  ['a body', { requestId: 'a' }, { requestId: 'a' }],
])('a template generation sends %s in the shape that the service reads', async (_, request, body) => {
  connectClient({ requireAIConsent: () => Promise.resolve() })
  const last = sent()
  await generateAdFromTemplate(7, request)
  expect(last()?.body).toEqual(body)
})
