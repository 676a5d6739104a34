/*
 * Checks what several API calls send and what they make of the answers. Only the transport is
 * mocked, so requests and answers still pass through the real client and readers.
 */
import { expect, it, vi } from 'vitest'
import { exchange } from '@/core/http/transport'
import { updateDefaultCharacter, type Character } from './characters'
import { listStores } from './stores'
import { uploadAudio, uploadImage } from './upload'

vi.mock('@/core/http/transport')

/**
 * Gives back a function, because the last request is known only after the call under test has run.
 */
function sent() {
  vi.mocked(exchange).mockResolvedValue({ code: 0, data: { url: '/media/a.png' } })
  return () => vi.mocked(exchange).mock.lastCall?.[0]
}

it('names a default character by source and id alone', async () => {
  const last = sent()
  // The cast lets a whole character in, to show that its name and url stay out of the body.
  await updateDefaultCharacter({ source: 'personal', id: 3, name: 'Mei', url: 'x' } as Character)
  expect(last()?.body).toEqual({ source: 'personal', id: 3 })
})

it('leaves the form’s header to the browser, which alone knows its boundary', async () => {
  const last = sent()
  await uploadImage(new File(['x'], 'a.png'), { timeout: 5000 })
  expect(last()).toMatchObject({ timeout: 5000, body: expect.any(FormData) })
  expect(Object.keys(last()?.headers ?? {})).not.toContain('Content-Type')
  await uploadAudio(new File(['x'], 'a.mp3'))
  // No timeout is passed this time, unlike the 5000 above.
  expect(last()?.timeout).toBe(60_000)
})

it('takes an upload without an address for a failure', async () => {
  vi.mocked(exchange).mockResolvedValue({ code: 0, data: { url: '' } })
  await expect(uploadImage(new File(['x'], 'a.png'))).rejects.toThrow()
})

it('knows only stores and displays that can be asked about', async () => {
  const list = [null, { name: 'no id' }, { id: 1, devices: [null, { id: 7 }] }]
  vi.mocked(exchange).mockResolvedValue({ code: 0, data: { list, total: 3 } })
  const { data } = await listStores({ page: 1, pageSize: 100 })
  // The null and the store without an id drop out, and so does the null among the displays of
  // store 1.
  expect(data.list).toEqual([{ id: 1, devices: [{ id: 7 }] }])
})
