/*
 * Runs downloadShareFile against a stubbed fetch whose body arrives in pieces of set sizes. The
 * cases cover how type and name are found, which files are refused and when the size limit ends a
 * download. shareFileName is then tried with titles that a file system may not take.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { downloadShareFile, ShareTooLargeError } from './downloadShareFile'
import { shareFileName } from './mediaTypes'

afterEach(() => vi.unstubAllGlobals())

/** An answer that comes in pieces, and hears when nobody wants the rest. */
function answerWith(type: string, pieces: readonly number[], declared?: number) {
  const cancel = vi.fn()
  const body = new ReadableStream({
    start(stream) {
      pieces.forEach((size) => stream.enqueue(new Uint8Array(size)))
      // With three pieces the stream stays open. Closed, it would be finished once the third piece
      // was read, and a cancel after that would never reach the mock.
      if (pieces.length < 3) stream.close()
    },
    cancel,
  })
  const headers = { 'Content-Type': type, ...(declared && { 'Content-Length': String(declared) }) }
  const fetch = vi.fn(async () => new Response(body, { headers }))
  vi.stubGlobal('fetch', fetch)
  return { cancel, fetch }
}

// A charset after the type is ignored. A type that says nothing lets the ending in the address
// decide, capitals and query aside.
it.each([
  ['image/png; charset=x', '/a', 'image', 'image/png', 'Tea.png'],
  ['application/octet-stream', '/a.MP4?x=1', 'video', 'video/mp4', 'Tea.mp4'],
] as const)('knows a file of type "%s" from %s', async (declared, address, kind, type, name) => {
  const { fetch } = answerWith(declared, [2, 3], 5)
  const onProgress = vi.fn()
  const file = await downloadShareFile(address, kind, 'Tea', { onProgress })
  expect([file.type, file.name, file.size]).toEqual([type, name, 5])
  expect(onProgress.mock.calls).toEqual([
    [2, 5],
    [5, 5],
  ])
  expect(fetch).toHaveBeenCalledWith(address, expect.objectContaining({ credentials: 'omit' }))
})

// In turn: no type to be found, an image type that is not taken, an image where a film was asked
// for, and an empty file.
it.each([
  ['application/octet-stream', '/a', 'video', [2]],
  ['image/heic', '/a.heic', 'image', [2]],
  ['image/png', '/a.png', 'video', [2]],
  ['image/png', '/a.png', 'image', []],
] as const)('refuses "%s" from %s as %s', async (type, address, kind, pieces) => {
  answerWith(type, pieces)
  await expect(downloadShareFile(address, kind, 'Tea')).rejects.toThrow('mismatch')
})

it('takes a film up to the limit and stops at the first byte above', async () => {
  answerWith('video/mp4', [5, 5])
  expect((await downloadShareFile('/a', 'video', '', { maxBytes: 10 })).size).toBe(10)

  // Undeclared, the excess shows at 5 + 5 + 1 = 11 while reading; declared as 11, it ends the
  // download before the first piece.
  for (const declared of [undefined, 11]) {
    const { cancel } = answerWith('video/mp4', [5, 5, 1], declared)
    const download = downloadShareFile('/a', 'video', '', { maxBytes: 10 })
    await expect(download).rejects.toBeInstanceOf(ShareTooLargeError)
    expect(cancel).toHaveBeenCalled()
  }
})

// The long titles both keep 40 characters: 40 bowls, or one letter and 39. With nothing usable
// left, a fixed name stands in.
it.each([
  ['凍檸茶 / Iced\n tea?', '凍檸茶 Iced tea.png'],
  ['<:>', 'Sovella.png'],
  ['🍜'.repeat(60), `${'🍜'.repeat(40)}.png`],
  [`a${'🍜'.repeat(60)}`, `a${'🍜'.repeat(39)}.png`],
])('calls the file of "%s" so that every phone can keep it', (title, name) => {
  expect(shareFileName(title, 'image/png')).toBe(name)
})
