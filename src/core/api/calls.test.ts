import { expect, it, vi } from 'vitest'
import { transport } from '@/core/http/transport'
import { connectClient } from '@/core/http/links'
import { updateDefaultCharacter, type Character } from './characters'
import { generateAdFromTemplate } from './generations'
import { planDeviceTask, publishAd } from './publishing'
import { uploadAudio, uploadImage } from './upload'

function sent() {
  const request = vi.spyOn(transport, 'request').mockResolvedValue({ data: { code: 0 } })
  return () => request.mock.lastCall?.[0]
}

it.each([
  ['nothing', undefined, { overridePrompt: '' }],
  ['a text', 'warm light', { overridePrompt: 'warm light' }],
  ['a body', { requestId: 'a' }, { requestId: 'a' }],
])('a template generation sends %s in the shape that the service reads', async (_, request, body) => {
  connectClient({ ensureAIConsent: () => Promise.resolve(true) })
  const last = sent()
  await generateAdFromTemplate(7, request)
  expect(last()?.data).toEqual(body)
})

it('only what changes a display may be held for review', async () => {
  const last = sent()
  await publishAd(7, { requestId: 'a' })
  expect(last()?.data).toEqual({ requestId: 'a', reviewAware: true })
  await planDeviceTask(7, { requestId: 'a' })
  expect(last()?.data).toEqual({ requestId: 'a' })
})

it('names a default character by source and id alone', async () => {
  const last = sent()
  await updateDefaultCharacter({ source: 'personal', id: 3, name: 'Mei', url: 'x' } as Character)
  expect(last()?.data).toEqual({ source: 'personal', id: 3 })
})

it('leaves the form’s header to the browser, which alone knows its boundary', async () => {
  const last = sent()
  await uploadImage(new File(['x'], 'a.png'), { timeout: 5000 })
  expect(last()).toMatchObject({ timeout: 5000, data: expect.any(FormData) })
  expect(Object.keys(last()?.headers ?? {})).not.toContain('Content-Type')
  await uploadAudio(new File(['x'], 'a.mp3'))
  expect(last()?.timeout).toBe(60_000)
})
