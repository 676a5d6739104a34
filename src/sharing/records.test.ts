/*
 * Checks that whatever the service answers is read into safe, complete records, and that its
 * errors are sorted into the few reasons the share flow knows. The readers get raw objects with
 * wrong types, odd addresses or missing parts and must fall back rather than throw. The error
 * cases are built by two helpers, one for each way a refusal can arrive.
 */
import { expect, it } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { classifyShareError, posterErrorReason } from './api'
import { readShareFile, readShareItems, readSharePoster } from './records'

const address = 'https://media.example.com/a.png'

it('keeps the place of a medium in the service’s list when others are dropped', () => {
  // The ftp entry is dropped, yet the film keeps index 1, because the index is taken before the
  // dropping. Its size is text, not a number, and so reads as unknown, -1.
  const items = [
    { type: 'image', url: 'ftp://example.com/a.png' },
    { type: 'video', url: address, mime: ' Video/MP4 ', size: '12' },
  ]
  // The match of the attribution is exact: "AI" in capitals falls back to app.
  expect(readShareItems({ version: ' v1 ', attribution: 'AI', items })).toEqual({
    version: 'v1',
    attribution: 'app',
    items: [{ index: 1, type: 'video', url: address, mime: 'video/mp4', size: -1 }],
  })
  expect(readShareItems(null)).toEqual({ version: '', attribution: 'app', items: [] })
})

it.each<[object, object | null, string?]>([
  [
    { file: { url: address, width: 0 }, reason: 'share_unavailable' },
    { url: address, mime: 'image/png' },
  ],
  [{ file: { url: 'file:///a.png' }, reason: 'source_unusable' }, null, 'source_unusable'],
  [{ file: null, reason: 'tired' }, null],
])('reads the rendered file of %j', (data, file, reason) => {
  const read = readShareFile(data)
  // A usable file wins over a reason sent along with it, and an unknown reason such as "tired"
  // reads as undefined.
  expect(read.reason).toBe(reason)
  if (file) expect(read.file).toEqual({ ...file, sha256: '', width: undefined, height: undefined })
  else expect(read.file).toBeNull()
})

it('takes nothing but web addresses for a template’s link and poster', () => {
  const poster = { url: address, width: 0, height: 900 }
  // A width of 0 is not positive and becomes 1080, while the height of 900 is kept.
  expect(readSharePoster({ link: address, poster })).toMatchObject({
    link: address,
    poster: { url: address, width: 1080, height: 900, mime: 'image/png' },
  })
  // Both addresses are refused for their scheme, but the reason survives.
  const unsafe = { link: 'javascript:alert(1)', poster: { url: 'content://contacts' }, reason: 'no_cover' }
  expect(readSharePoster(unsafe)).toEqual({ link: null, poster: null, reason: 'no_cover' })
})

/**
 * The first helper carries the service's own code, the second a transport error with an HTTP
 * status.
 */
const refusal = (code: number, reason?: string) => new ApiError('', { code, data: { reason } })
const httpError = (status: number, data?: unknown) =>
  new ApiError('', { isTransportError: true, response: { status, data } })

// The same 404 means a changed ad as a service code but an unsupported service as an HTTP status.
// A 409 needs the right reason beside it.
it.each([
  [refusal(404), 'version_changed'],
  [refusal(409, 'not_latest_version'), 'version_changed'],
  [refusal(409, 'ad_in_use'), ''],
  [httpError(404), 'unsupported'],
  [httpError(500), ''],
  [new Error('broken'), ''],
])('tells a changed ad from a service that does not share (%#)', (error, reason) => {
  expect(classifyShareError(error)).toBe(reason)
})

it('finds out why a template has no poster, however the service refuses', () => {
  // Here the reason sits in the body of the HTTP response, in the next case in the error's own
  // data; both must be found.
  const body = { code: 404, data: { reason: 'template_unavailable' } }
  expect(posterErrorReason(httpError(404, body))).toBe('template_unavailable')
  expect(posterErrorReason(refusal(503, 'share_unavailable'))).toBe('share_unavailable')
  expect(posterErrorReason(refusal(400, 'invalid_field'))).toBe('')
})
