/*
 * Checks how a work's loosely stored fields become what the pages show: lists of media, one
 * preview medium, a brief, layout data, schedules and a status badge. `work` lays a few changed
 * fields over a fixed id and name, so a row states just what matters to it. Content comes as an
 * object in some rows and as JSON text in others, and both have to read alike. The fixtures are
 * shared between tables, so a test must not change them.
 */
import { expect, it } from 'vitest'
import type { Ad, AdAsset } from '@/core/api/adRecord'
import { adPreviewMedia, getVisualBrief, isFromEarlierRelease, listGeneratedMedia } from './adContent'
import { adSchedules } from './adPlayback'
import { adStatusBadge } from './adStatus'
import { adTemplateData } from './adTemplateData'

const work = (changes: Partial<Ad> = {}): Ad => ({ id: 5, name: 'Lunch', ...changes })
const asset = (type: string, url: string): AdAsset => ({ id: 1, adId: 5, type, url })
const layout = { schemaVersion: 2, template: { kind: 'layout' } }
/**
 * The film stands first and a picture without an address before the real one. A layout therefore
 * lists `a.png` alone as generated, while its preview takes `a.mp4`.
 */
const assets = [asset('video', 'a.mp4'), asset('image', ''), asset('image', 'a.png')]

it.each<[string, Partial<Ad>, string[]]>([
  [
    'pictures and films',
    { contentData: { generated: { imageUrls: ['', 'b.png'], videoUrls: ['b.mp4'] } } },
    ['b.png', 'b.mp4'],
  ],
  [
    'a layout that the service put together',
    { contentData: { creation: layout, generated: {} }, assets },
    ['a.png'],
  ],
  ['nothing of an upload', { contentData: { images: ['b.png'] }, assets }, []],
  ['nothing of broken content', { contentData: '[1,' }, []],
])('lists as generated %s', (_, changes, urls) => {
  // The order counts as well: pictures come before films, and empty addresses drop out. Content
  // that cannot be parsed, such as `[1,`, has to give an empty list and not throw.
  expect(listGeneratedMedia(work(changes)).map(({ url }) => url)).toEqual(urls)
})

const upload = { creationUpload: { version: 2, media: { kind: 'video', url: 'u.mp4' } }, images: ['i.png'] }

// Rows offer weaker sources beside the winner and so fix the precedence. Generated media beat an
// upload, an upload beats the assets except in a `template_image`, and assets beat the cover.
it.each<[string, Partial<Ad>, string | undefined]>([
  ['what was generated', { contentData: { ...upload, generated: { imageUrls: ['g.png'] } } }, 'image g.png'],
  ['the first asset of a layout', { adType: 'template_image', contentData: upload, assets }, 'video a.mp4'],
  ['the upload', { contentData: JSON.stringify(upload), assets }, 'video u.mp4'],
  ['its own picture', { contentData: { images: ['i.png'], refVideos: ['r.mp4'] }, assets }, 'image i.png'],
  ['any asset', { assets, coverUrl: 'c.png' }, 'video a.mp4'],
  ['its cover', { coverUrl: 'c.png' }, 'image c.png'],
  ['nothing', {}, undefined],
])('is shown by %s', (_, changes, shown) => {
  const medium = adPreviewMedia(work(changes))
  expect(medium ? `${medium.type} ${medium.url}` : undefined).toBe(shown)
})

it('tells how the service understood a brief', () => {
  // A brief that is no text, like 7, reads as an empty string.
  const briefs = [' Iced tea on a beach ', 7].map((visualBrief) =>
    getVisualBrief(work({ contentData: { generated: { visualBrief } } })),
  )
  expect(briefs).toEqual(['Iced tea on a beach', ''])
})

it('knows the works of earlier releases', () => {
  const works = [
    work({ adType: 'classic', contentData: { products: [{}] } }),
    work({ adType: 'classic', contentData: { creation: { schemaVersion: 2 } } }),
    work({ adType: 'classic', contentData: upload }),
    work({ adType: 'upload' }),
  ]
  // The type `classic` is not enough: a creation with schema version 2 or an upload record takes a
  // work out of this group.
  expect(works.map(isFromEarlierRelease)).toEqual([true, false, false, false])
})

it('reads a layout from its text, with what it leaves out', () => {
  // The `null` slot has to stay as an empty place, or the slots after it would move up. `fill` is
  // no known fit and becomes `contain`.
  const templateData = '{"slots":[{"productId":3,"showFields":["name"]},null],"imageFit":"fill"}'
  expect(adTemplateData({ templateData })).toEqual({
    slots: [
      { productId: 3, imageIndex: 0, showFields: ['name'] },
      { productId: 0, imageIndex: 0, showFields: [] },
    ],
    topLabel: '',
    bottomText: '',
    showLogo: true,
    imageFit: 'contain',
  })
  expect(adTemplateData({ templateData: '{"slots":' })).toBeNull()
})

it('takes the older list of tasks only where the service does not sum up', () => {
  const schedules = [{ id: 1 }]
  // A playback summary switches the older list off even when its state is `none`.
  expect([adSchedules({ schedules }), adSchedules({ schedules, playback: { state: 'none' } })]).toEqual([
    schedules,
    [],
  ])
})

it.each([
  ['draft', 'Draft', 'warning'],
  ['reviewing', 'Reviewing', 'warning'],
  ['approved', 'Approved', 'warning'],
  ['published', 'Published', 'success'],
  ['expired', 'Expired', 'neutral'],
  ['offline', 'Withdrawn', 'neutral'],
  ['rejected', 'Status unconfirmed', 'neutral'],
  [undefined, 'Status unconfirmed', 'neutral'],
])('calls a work with the status %s "%s"', (status, label, tone) => {
  expect(adStatusBadge({ status })).toEqual({ label, tone })
})
