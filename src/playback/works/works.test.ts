/*
 * Checks which media a work or a task shows and how these become player entries. The cases follow
 * a work from its stored assets, through the fallbacks in its content, to the media fetched from
 * the service, and then into playlists and cover pictures. Resolved works stay in a map of the
 * module for the whole run, so a test that resolves media needs an id and `updatedAt` that no
 * other test has used.
 */
import { expect, it, vi } from 'vitest'
import type { Ad, AdAsset } from '@/core/api/adRecord'
import { mediaProcessHosts } from '@/core/media/mediaHosts'
import { scheduleCover } from './playedMedia'
import { needsMediaResolve, playableMedia, resolvePlayableMedia } from './playableMedia'
import {
  clampImageSeconds,
  playlistFromReviewItems,
  playlistFromTaskItems,
  playlistFromWorks,
} from './playlist'

/**
 * The changes are spread last, so a case can replace any default. The id 5 returns in playlist
 * keys such as `5-i0` and in the `adId` of assets.
 */
const work = (changes: Partial<Ad> = {}): Ad => ({ id: 5, name: 'Lunch', ...changes })
const asset = (id: number, changes: Partial<AdAsset> = {}): AdAsset => ({
  id,
  adId: 5,
  type: 'image',
  url: `${id}.jpg`,
  ...changes,
})

it('plays stored media in their own order', () => {
  // Asset 7 has no `sortOrder`, which counts as 0 and puts it first. Assets 4 and 9 share 2, so
  // the lower id goes first. The audio and the asset with an empty url drop out.
  const assets = [
    asset(9, { sortOrder: 2 }),
    asset(4, { sortOrder: 2 }),
    asset(7),
    asset(8, { sortOrder: 1, type: 'video' }),
    asset(1, { type: 'audio' }),
    asset(2, { url: '' }),
  ]
  expect(playableMedia(work({ assets }))).toEqual({
    kind: 'image',
    images: ['7.jpg', '4.jpg', '9.jpg'],
    videos: [{ url: '8.jpg', duration: 0 }],
    cover: '7.jpg',
  })
  // The generation status is looked at before the assets, so even a work with stored media gives
  // null while it is processing.
  expect(playableMedia(work({ assets, latestGenStatus: 'processing' }))).toBeNull()
})

/**
 * `videoMeta` is keyed by url and serves videos from every source: the generated `a.mp4` gets its
 * 12.5 seconds from here, while `b.mp4` has no entry and gets 0.
 */
const library = { images: ['stored.jpg'], videos: ['stored.mp4'], videoMeta: { 'a.mp4': { duration: 12.5 } } }

// Each case leaves the earlier sources without a usable text, so the next one has to step in:
// `['']` holds only an empty text, and `'c.jpg'` is no list. Sources are never mixed, which is why
// `c.jpg` is absent from the first result.
it.each<[string, Partial<Ad>, string[], number[]]>([
  [
    'what was generated',
    { contentData: { generated: { videoUrls: ['a.mp4', 'b.mp4'] }, images: ['c.jpg'], library } },
    [],
    [12.5, 0],
  ],
  [
    'what the merchant supplied',
    { contentData: { generated: { imageUrls: [''] }, images: ['c.jpg'], library } },
    ['c.jpg'],
    [],
  ],
  ['the library', { contentData: { images: 'c.jpg', library } }, ['stored.jpg'], [0]],
  ['content that came as text', { contentData: JSON.stringify({ images: ['c.jpg'] }) }, ['c.jpg'], []],
  ['the cover', { contentData: '{broken', coverUrl: 'cover.jpg' }, ['cover.jpg'], []],
])('without stored media plays %s', (_, changes, images, durations) => {
  const media = playableMedia(work(changes))
  expect(media?.images).toEqual(images)
  expect(media?.videos.map(({ duration }) => duration)).toEqual(durations)
})

it('asks the service once for the media of each version of a work', async () => {
  // The listed product is what makes `needsMediaResolve` true for a work without media; with
  // `updatedAt` the work is remembered as `5:monday`.
  const pending = work({ updatedAt: 'monday', contentData: '{"products":[{}]}' })
  expect(needsMediaResolve(pending)).toBe(true)
  const fetchMedia = vi.fn()
  const answer = (media: unknown) =>
    fetchMedia.mockResolvedValueOnce({ code: 0, message: '', data: { media } })

  // Neither a failed request nor an empty list is remembered, so each following call asks again.
  // `toBe` checks that the very same work comes back, not a copy.
  fetchMedia.mockRejectedValueOnce(new Error('offline'))
  expect(await resolvePlayableMedia(pending, fetchMedia)).toBe(pending)
  answer([])
  expect(await resolvePlayableMedia(pending, fetchMedia)).toBe(pending)
  answer([
    { type: 'audio', url: 'a.mp3' },
    { type: 'video', url: 'a.mp4', duration: 8 },
  ])
  const resolved = await resolvePlayableMedia(pending, fetchMedia)
  // The audio is dropped before numbering, so the video gets id -1 and `sortOrder` 1 although it
  // came second.
  expect(resolved.assets).toEqual([
    { id: -1, adId: 5, type: 'video', url: 'a.mp4', duration: 8, sortOrder: 1 },
  ])
  expect(await resolvePlayableMedia(pending, fetchMedia)).toBe(resolved)
  // Four calls, three requests: the failure, the empty list and the filled one. The last call was
  // answered from the map.
  expect(fetchMedia).toHaveBeenCalledTimes(3)
})

it('lists the media of works, tasks and reviews for the player', () => {
  const works = [
    work({ assets: [asset(1), asset(2, { type: 'video', url: '2.mp4' })], coverUrl: 'cover.jpg' }),
  ]
  // The work without media adds no entry. Zero plays are raised to 1, and the film, for which no
  // still can be had here, takes the work's cover as its thumb.
  expect(playlistFromWorks([work(), ...works], { 5: 20 }, { 5: 0 })).toEqual([
    { key: '5-i0', title: 'Lunch', mediaType: 'image', src: '1.jpg', thumb: '1.jpg', durationSeconds: 20 },
    { key: '5-v0', title: 'Lunch', mediaType: 'video', src: '2.mp4', thumb: 'cover.jpg', repeat: 1 },
  ])
  // A task item is keyed by its index and first asset only, hence `3-31`.
  const item = { index: 3, assetIds: [31, 32], type: 'video', url: 'a.mp4', plays: 2 } as const
  expect(playlistFromTaskItems([item])).toMatchObject([{ key: '3-31', title: 'Video 3', repeat: 2 }])
  expect(playlistFromReviewItems([{ type: 'image', url: 'a.jpg', imageSeconds: 0 }])).toMatchObject([
    { key: '0-a.jpg', title: 'Image 1', durationSeconds: 10 },
  ])
})

it.each<[string, AdAsset[], string]>([
  [
    'a film in the place of a photo',
    [asset(1, { type: 'video', url: 'https://media.example/a.mp4' })],
    'still',
  ],
  ['what plays first', [asset(3, { sortOrder: 2 }), asset(4, { sortOrder: 1 })], '4.jpg'],
  ['the next one for a film without a still', [asset(5, { type: 'video' }), asset(6)], '6.jpg'],
  ['its cover without anything to play', [asset(7, { type: 'audio' })], 'before.jpg'],
])('shows of a task %s', (_, assets, picture) => {
  // The first film's host has to be listed here for a still to be made from it. The snapshot url
  // is then cut down to `still`, so the case does not depend on its parameters.
  mediaProcessHosts.value = ['media.example']
  const cover = scheduleCover({ ad: work({ coverUrl: 'before.jpg', assets }) }, 'thumb-sm')
  expect(cover.replace(/.*video.snapshot.*/, 'still')).toBe(picture)
})

it('keeps a picture on screen between one second and ten minutes', () => {
  // 0 and undefined are falsy and become 10 before the limits apply, while -5 is truthy and is
  // raised to 1. Fractions are kept.
  expect([0, undefined, -5, 601, '30', 2.5].map(clampImageSeconds)).toEqual([10, 10, 1, 600, 30, 2.5])
})
