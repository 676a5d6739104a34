/*
 * Runs `exchange` against a real HTTP server on this machine, once through `fetch` and once
 * through `XMLHttpRequest`, which `onUploadProgress` selects. Both ways must bring the same bodies
 * and the same errors. The server listens before the first test, and the simulated page is moved
 * to its address.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, describe, expect, it, vi } from 'vitest'
import { exchange } from './transport'

/**
 * Keyed by the path after `/api/v1`. `/silent` leaves the request open, so only a timeout or a
 * signal can end it.
 */
const answers: Record<string, (answer: ServerResponse, request: IncomingMessage) => void> = {
  '/fine': (answer) => answer.end('{"code":0}'),
  '/refused': (answer) => answer.writeHead(409).end('{"message":"Taken"}'),
  '/gateway': (answer) => answer.writeHead(502).end('<html>'),
  '/dropped': (answer) => answer.destroy(),
  '/silent': () => {},
}
const server = createServer((request, answer) => {
  // `end` comes only once the body has been read, hence `resume`. The answer therefore follows the
  // complete request.
  request.resume().on('end', () => answers[request.url?.replace('/api/v1', '') ?? '']?.(answer, request))
})

beforeAll(async () => {
  // Port 0 lets the system choose a free one, which is known only after listening has begun.
  await new Promise<void>((ready) => server.listen(0, '127.0.0.1', ready))
  const { port } = server.address() as AddressInfo
  const { happyDOM } = window as unknown as { happyDOM: { setURL(address: string): void } }
  happyDOM.setURL(`http://127.0.0.1:${port}/`)
})
afterAll(() => {
  // `close` by itself does not cut requests that are still open.
  server.closeAllConnections()
  server.close()
})

// The simulated browser reports every failed call there.
beforeEach(() => void vi.spyOn(process.stderr, 'write').mockReturnValue(true))

describe.each([
  ['a call', {}],
  ['an upload with progress', { onUploadProgress: vi.fn() }],
])('%s', (_, options) => {
  const post = (path: string, more = {}) =>
    exchange({ method: 'post', path, body: { a: 1 }, ...options, ...more })

  it('brings the body of an answer', async () => {
    expect(await post('/fine')).toEqual({ code: 0 })
  })

  it.each([
    ['/refused', { response: { status: 409, data: { message: 'Taken' } }, aborted: false }],
    ['/gateway', { response: { status: 502, data: '<html>' }, aborted: false }],
    ['/dropped', { response: undefined, aborted: false }],
  ])('to %s fails with %o', async (path, error) => {
    await expect(post(path)).rejects.toMatchObject({ isTransportError: true, ...error })
  })

  it('tells a call that took too long from one that the app gave up', async () => {
    // The timeout ends the call through the controller inside `exchange`; the caller's signal is
    // untouched, so `aborted` is false.
    await expect(post('/silent', { timeout: 20 })).rejects.toMatchObject({ aborted: false })
    const leaving = new AbortController()
    setTimeout(() => leaving.abort(), 20)
    await expect(post('/silent', { signal: leaving.signal })).rejects.toMatchObject({
      isTransportError: true,
      aborted: true,
    })
    // A signal that has already fired sends no further event, so `exchange` has to look at its
    // state before it starts.
    await expect(post('/fine', { signal: leaving.signal })).rejects.toMatchObject({ aborted: true })
  })
})
