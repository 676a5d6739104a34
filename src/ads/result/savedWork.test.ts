import { expect, it } from 'vitest'
import { mediaProcessHosts } from '@/core/media/mediaHosts'
import type { MediaItem } from '@/core/media/mediaItem'
import { retriedUrl } from './retriedUrl'
import { savedFacts } from './savedWork'
import type { Measures } from './useMeasures'

const image: MediaItem = { type: 'image', url: 'a.png' }
const video: MediaItem = { type: 'video', url: 'a.mp4' }
const measures = (width = 0, height = 0, seconds = 0): Measures => ({ width, height, seconds })

it.each<[string, MediaItem[], Measures, string]>([
  ['Image · Portrait \u20661080 × 1920\u2069', [image], measures(1080, 1920), '16:9'],
  ['Image · \u2066900 × 900\u2069', [image], measures(900, 900), ''],
  ['Image set · Landscape', [image, image], measures(), '16:9'],
  ['Media set', [video, image], measures(0, 0, 15), ''],
  ['Video · Landscape \u20661920 × 1080\u2069 · 15 seconds', [video], measures(1920, 1080, 15.4), ''],
  ['Video', [video], measures(0, 0, 0.4), ''],
])('tells in one line what was saved: %s', (line, media, measured, ratio) => {
  expect(savedFacts(media, measured, ratio)).toBe(`Ad saved · ${line}`)
})

it('asks a media host again under a new address, and leaves every other address alone', () => {
  mediaProcessHosts.value = ['media.example']
  const scaled = 'https://media.example/a.png?x-oss-process=image/resize,w_1200'
  const signed = 'https://media.example/a.png?Signature=abc'
  expect([
    retriedUrl(scaled, 0),
    retriedUrl(scaled, 7),
    retriedUrl(signed, 7),
    retriedUrl('/a.png', 7),
  ]).toEqual([scaled, `${scaled}&_creatorPreviewRetry=7`, signed, '/a.png'])
})
