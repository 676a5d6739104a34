import { afterEach, expect, it, vi } from 'vitest'
import { isNewerReleaseOut } from './newerRelease'

const start = (entry: string) => `<script type="module" crossorigin src="/assets/${entry}.js"></script>`
afterEach(() => void vi.unstubAllGlobals())

it.each([
  ['the same release', async () => new Response(start('index-a1')), false],
  ['a newer one', async () => new Response(start('index-b2')), true],
  ['a busy service', async () => new Response(start('index-b2'), { status: 503 }), false],
  ['the page of a guest network', async () => new Response('<h1>Welcome to our Wi-Fi</h1>'), false],
  ['no signal', async () => Promise.reject(new TypeError('Failed to fetch')), false],
])('finds %s', async (_, answer, isNewer) => {
  vi.stubGlobal('fetch', answer)
  expect(await isNewerReleaseOut('/assets/index-a1.js')).toBe(isNewer)
})
