import type { Hono } from 'hono'
import { cors } from 'hono/cors'
import { createMiddleware } from 'hono/factory'
import { newToken } from '../account/passwords'
import { done, MEDIA, refuse, type Call, type ServiceEnv } from '../core/answers'
import type { World, Worlds } from '../core/world'
import { characterStyleFile, openMedium, type MediaBytes } from './mediaBytes'
import type { Medium } from './records'

/** Puts a medium under an address of its own and gives that address. */
export function addMedium(world: World, extension: string, medium: Medium): string {
  const name = `${newToken().slice(0, 20)}.${extension}`
  world.state.media[name] = medium
  return MEDIA + name
}

const MB = 1024 * 1024
const startsWith =
  (text: string, at = 0) =>
  (bytes: Buffer) =>
    bytes.subarray(at, at + text.length).equals(Buffer.from(text, 'latin1'))

/** What a file is, told by its first bytes and not by its name. */
const KINDS = {
  image: {
    // The app makes larger ones smaller.
    limit: 10 * MB,
    types: [
      ['image/jpeg', 'jpg', startsWith('\xff\xd8\xff')],
      ['image/png', 'png', startsWith('\x89PNG')],
      ['image/webp', 'webp', startsWith('WEBP', 8)],
    ],
  },
  video: {
    limit: 500 * MB,
    types: [
      ['video/quicktime', 'mov', startsWith('ftypqt', 4)],
      ['video/mp4', 'mp4', startsWith('ftyp', 4)],
      ['video/webm', 'webm', startsWith('\x1a\x45\xdf\xa3')],
    ],
  },
  audio: {
    limit: 10 * MB,
    types: [
      ['audio/mpeg', 'mp3', startsWith('ID3')],
      ['audio/wav', 'wav', startsWith('WAVE', 8)],
      ['audio/mp4', 'm4a', startsWith('ftyp', 4)],
      ['audio/ogg', 'ogg', startsWith('OggS')],
      ['audio/webm', 'weba', startsWith('\x1a\x45\xdf\xa3')],
      ['audio/aac', 'aac', (bytes) => bytes[0] === 0xff && ((bytes[1] ?? 0) & 0xf6) === 0xf0],
      ['audio/mpeg', 'mp3', (bytes) => bytes[0] === 0xff && ((bytes[1] ?? 0) & 0xe0) === 0xe0],
    ],
  },
} as const satisfies Record<
  string,
  { limit: number; types: readonly (readonly [string, string, (bytes: Buffer) => boolean])[] }
>

async function upload(c: Call, kind: keyof typeof KINDS): Promise<Response> {
  const { file, ...others } = await c.req.parseBody().catch((): Record<string, unknown> => ({}))
  const isAlone = Object.keys(others).length === 0
  if (!(file instanceof Blob) || file.size === 0 || !isAlone) {
    return refuse(400, 'invalidRequest', { field: 'file' })
  }
  const { limit, types } = KINDS[kind]
  if (file.size > limit) return refuse(413, 'fileTooLarge', { reason: 'file_too_large', limit })
  const bytes = Buffer.from(await file.arrayBuffer())
  const known = types.find(([, , matches]) => matches(bytes))
  if (!known) return refuse(415, 'fileTypeRefused', { reason: 'unsupported_type' })
  const [type, extension] = known
  const world = c.get('world')
  const url = addMedium(world, extension, { kind: 'upload', type })
  await world.files.write(url.slice(MEDIA.length), bytes)
  return done(c, { url })
}

/**
 * Takes an upload in whole before anything can refuse it: a browser that is still sending hears of a broken connection
 * instead of the refusal.
 */
export const wholeUpload = createMiddleware<ServiceEnv>(async (c, next) => {
  await c.req.parseBody().catch(() => null)
  await next()
})

export function uploadRoutes(api: Hono<ServiceEnv>): void {
  api.post('/upload/image', (c) => upload(c, 'image'))
  api.post('/upload/video', (c) => upload(c, 'video'))
  api.post('/upload/audio', (c) => upload(c, 'audio'))
}

export function openMediaRoutes(api: Hono<ServiceEnv>): void {
  // The app takes only host names with a point in them, which leaves out "localhost".
  api.get('/media-config', (c) => {
    const { hostname } = new URL(c.req.url)
    return done(c, { processHosts: hostname.includes('.') ? [hostname] : [] })
  })

  // For img elements, which can send no token.
  api.get('/character-style-assets/:style', async (c) => {
    const file = characterStyleFile(c.req.param('style'))
    const picture = await openMedium(c.get('world'), file, c.req.query('x-oss-process'))
    return picture ? send(picture, undefined) : c.notFound()
  })
}

/** The part of a file that a player asks for; films do not start on every phone without it. */
function send({ bytes, type }: MediaBytes, range: string | undefined): Response {
  const headers = { 'Content-Type': type, 'Accept-Ranges': 'bytes', 'Cache-Control': 'max-age=600' }
  const [, first, last] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? []
  if (!first && !last) return new Response(new Uint8Array(bytes), { headers })
  const start = first ? Number(first) : Math.max(0, bytes.length - Number(last))
  const end = first && last ? Math.min(Number(last), bytes.length - 1) : bytes.length - 1
  if (start > end) {
    return new Response(null, {
      status: 416,
      headers: { ...headers, 'Content-Range': `bytes */${bytes.length}` },
    })
  }
  return new Response(new Uint8Array(bytes.subarray(start, end + 1)), {
    status: 206,
    headers: { ...headers, 'Content-Range': `bytes ${start}-${end}/${bytes.length}` },
  })
}

/** Pictures and films, for img and video elements that can send no header: the world stands in the address. */
export function mediaRoutes(service: Hono<ServiceEnv>, worlds: Worlds): void {
  service.use('/media/*', cors())
  service.get('/media/:world{[\\w-]+}/:name{.+}', async (c) => {
    const world = worlds.get(c.req.param('world'))
    const medium = await openMedium(world, c.req.param('name'), c.req.query('x-oss-process'))
    return medium ? send(medium, c.req.header('Range')) : c.notFound()
  })
}
