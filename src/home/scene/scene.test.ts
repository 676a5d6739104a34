import { expect, it } from 'vitest'
import type { AdAsset } from '@/core/api/adRecord'
import type { Schedule } from '@/playback/schedule/schedule'
import { perspectiveMatrix } from './perspective'
import { screenSlides } from './screenSlides'
import { SHOPS } from './shops'

it.each([
  [
    'portrait',
    'matrix3d(0.83299023,-0.09186232,0,-0.00022614,-0.00164271,1.04843192,0,-0.0000083,0,0,1,0,198,79,0,1)',
  ],
  [
    'landscape',
    'matrix3d(1.04395123,-0.0973048,0,-0.00020973,-0.0076059,1.16014007,0,-0.00000677,0,0,1,0,305,135,0,1)',
  ],
] as const)('hangs a %s screen onto the wall of its shop', (orientation, matrix) => {
  const { quad, screenW, screenH } = SHOPS[orientation]
  expect(perspectiveMatrix(quad, screenW, screenH)).toBe(matrix)
})

const asset = (id: number, rest: Partial<AdAsset> = {}): AdAsset => ({
  ...{ id, adId: 1, type: 'image', url: `/${id}.png`, duration: 0 },
  ...rest,
})
const assets = [
  asset(1, { sortOrder: 2 }),
  asset(2),
  asset(3, { type: 'audio' }),
  asset(4, { type: 'video', url: '/4.mp4', duration: 8 }),
  asset(5, { url: '' }),
]
const task: Schedule = {
  ...{ id: 1, status: 'active', startTime: '', endTime: '', duration: 0 },
  ad: { id: 1, name: 'Lunch', assets },
}

it('shows what can be seen of an ad in its order, each picture for ten seconds unless told otherwise', () => {
  const shown = screenSlides(task, null).map(({ key, seconds }) => [key, seconds])
  expect(shown).toEqual([
    ['2-1', 10],
    ['4-3', 8],
    ['1-0', 10],
  ])
})

it('shows of a display that reports only what it reported', () => {
  const reported = (named: AdAsset | null) => screenSlides(task, { schedule: task, asset: named, at: '' })
  expect(reported(assets[1] ?? null).map(({ key }) => key)).toEqual(['2-1'])
  expect(reported(null)).toEqual([])
})
