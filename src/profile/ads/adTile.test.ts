import { expect, it } from 'vitest'
import type { AdPlayback } from '@/ads/adPlayback'
import type { Ad, AdAsset } from '@/core/api/adRecord'
import { adStatusBadge } from './adBadge'
import { adCover, coverOrientation, filmLength } from './adCover'

const adWith = (fields: Partial<Ad>): Ad => ({ id: 1, name: 'Tea', ...fields })
const creation = { creation: { schemaVersion: 2 } }
const idle = { state: 'none', activeTasks: 0, deviceCount: 0, onScreen: false } satisfies AdPlayback
const asset = (fields: Partial<AdAsset>): AdAsset => ({ id: 1, adId: 1, type: 'image', url: '', ...fields })

it.each<[fields: Partial<Ad>, text: string, mark: string]>([
  [
    {
      status: 'draft',
      contentData: creation,
      latestGenStatus: 'processing',
      playback: { state: 'multiple' },
    },
    'AI is creating…',
    'generating',
  ],
  [{ status: 'draft', contentData: creation, latestGenStatus: 'failed' }, 'Generation failed', ''],
  [{ status: 'draft', contentData: { generated: { imageUrls: ['/a.png'] } } }, 'Not scheduled', ''],
  [
    {
      status: 'draft',
      contentData: JSON.stringify({ creationUpload: { version: 2, media: { url: '/a' } } }),
    },
    'Not scheduled',
    '',
  ],
  [{ status: 'draft' }, 'Draft', ''],
  [{ status: 'published' }, 'Published', 'live'],
  [{ status: 'published', playback: idle }, 'Published', ''],
  [
    { status: 'approved', playback: { ...idle, state: 'active', onScreen: true, primary: {} } },
    'Playing',
    'live',
  ],
  [{ status: 'offline' }, 'Withdrawn', ''],
  [{ status: 'archived' }, 'Status unconfirmed', ''],
])('%o reads "%s"', (fields, text, mark) => {
  expect(adStatusBadge(adWith(fields))).toEqual({
    text,
    live: mark === 'live',
    generating: mark === 'generating',
  })
})

it.each<[ratio: string | undefined, seen: number | undefined, orientation: string]>([
  ['9:16', undefined, 'portrait'],
  ['1920:1080', undefined, 'landscape'],
  ['9:16', 1, 'square'],
  ['wide', undefined, 'portrait'],
  [undefined, 1.2, 'landscape'],
])('an ad of %s whose picture turns out to be %s hangs as %s', (aspectRatio, seen, orientation) => {
  expect(coverOrientation(adWith({ aspectRatio }), seen)).toBe(orientation)
})

it('takes its cover from its first picture, and tells how long its film is', () => {
  const assets = [asset({ type: 'video', url: '/a.mp4', duration: 74.6 }), asset({ url: '/b.png' })]
  expect([adCover(adWith({ assets })), filmLength(adWith({ assets }))]).toEqual(['/b.png', '1:15'])
  expect(filmLength(adWith({ assets: [asset({ type: 'video', duration: 0.4 })] }))).toBe('')
})
