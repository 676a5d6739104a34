import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { AdAsset } from '@/core/api/adRecord'
import { apiClient } from '@/core/http/client'
import { messageCatalog } from '@/core/messages/catalog'
import type { Schedule } from '@/playback/schedule/schedule'
import { NOTHING_PLANNED } from '../playing/currentAd'
import CurrentAdCard from './CurrentAdCard.vue'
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
  id,
  adId: 1,
  type: 'image',
  url: `/${id}.png`,
  duration: 0,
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
  id: 1,
  status: 'active',
  startTime: '',
  endTime: '',
  duration: 0,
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

it('names the ad of a task that is on the screen, and a stop that the display has not confirmed', async () => {
  const items = [
    { assetIds: [2], title: 'Soup' },
    { assetIds: [4, 5], title: 'Tea' },
  ]
  vi.spyOn(apiClient, 'get').mockResolvedValue({ code: 0, message: '', data: { task, items } })
  const device = { id: 7, name: '', uniqueCode: 'SV-7', status: 'online' }
  const open = async (delivery: object, asset: AdAsset | undefined) => {
    const playing = asset ? { schedule: task, asset, at: '' } : null
    const props = { device: { ...device, delivery }, storeName: '', view: NOTHING_PLANNED, playing }
    const more = { stale: false, now: 0, contentPending: false }
    const card = mount(CurrentAdCard, { props: { ...props, ...more }, global: { plugins: [messageCatalog] } })
    await flushPromises()
    return [card.get('h2').text(), card.find('.note').text()]
  }
  expect((await open({}, assets[3]))[0]).toBe('Tea')
  expect(await open({ stopPending: true }, undefined)).toEqual(['No ad scheduled', 'Stop not confirmed yet'])
})
