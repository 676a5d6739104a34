import { expect, it, vi } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { listAdVersions } from '@/core/api/ads'
import { newerOf } from './newerWork'
import { versionChoice } from './versionChoice'

vi.mock('@/core/api/ads')

const version = (id: number, coverUrl = 'a.png'): Ad => ({ id, name: '', coverUrl })
const draft = version(5, '')
const versions = [draft, version(4), version(3), version(2)]

it.each([
  ['the newest with media', [2], 4],
  ['none beside the newest one', [4], undefined],
  ['none that the merchant knows', [2, 4], undefined],
])('finds %s', (_, knownIds, id) => {
  expect(newerOf(versions, ...knownIds)?.id).toBe(id)
})

it('asks nobody about the version that they are at work on, or on the canvas that they come from', async () => {
  vi.mocked(listAdVersions).mockResolvedValue({ code: 0, message: '', data: { list: versions } })
  expect(await versionChoice()(2, 4)).toBe('own')
  history.replaceState({ back: '/create/canvas?storeId=3&adId=4' }, '')
  expect(await versionChoice()(2)).toBe('own')
  history.replaceState(null, '')
})
