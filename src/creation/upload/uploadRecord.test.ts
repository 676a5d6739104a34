/*
 * Checks through the returned revision which stored works `readUpload` accepts as uploads.
 */
import { expect, it } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { readUpload } from './uploadRecord'

const work = (changes: Partial<Ad> = {}): Ad => ({ id: 5, name: 'Lunch', ...changes })
/**
 * Sizes, duration, parent and revision are left out, so the reader's fallbacks fill them: a
 * missing revision becomes 1, which the first case expects.
 */
const upload = { creationUpload: { version: 2, media: { kind: 'video', url: 'u.mp4' } }, images: ['i.png'] }

it.each<[string, Partial<Ad>, number | undefined]>([
  ['as what it is, without what it leaves out', { adType: 'upload', contentData: upload }, 1],
  [
    'of an earlier release as none',
    { adType: 'upload', contentData: { creationUpload: { version: 1 } } },
    undefined,
  ],
  ['of another kind of work as none', { adType: 'classic', contentData: upload }, undefined],
])('reads an upload %s', (_, changes, revision) => {
  expect(readUpload(work(changes))?.revision).toBe(revision)
})
