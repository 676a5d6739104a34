/*
 * Checks which version of a work listShownWorks shows when the newest one may have nothing to show
 * yet. Each row gives the newest ad, the answer about its versions (null makes that request fail)
 * and what the single listed work must contain. Only the HTTP client is replaced.
 */
import { expect, it, vi } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { apiClient } from '@/core/http/client'
import { listShownWorks } from './shownWork'

/**
 * More than one version, or the others would not be asked for; the row with a first draft sets 1.
 */
const version = (id: number, more: Partial<Ad> = {}): Ad => ({ id, name: '', versionCount: 3, ...more })
const picture = { coverUrl: 'a.png' }
const playback = { state: 'active' }

it.each<[string, Ad, Ad[] | null, Partial<Ad> & { draft?: Partial<Ad> }]>([
  [
    'the finished version behind a failed and an unfinished one, with the tasks of all',
    version(9, { latestGenStatus: 'processing', playback }),
    [version(9), version(8, { latestGenStatus: 'failed' }), version(7, picture)],
    { id: 7, playback, draft: { id: 9 } },
  ],
  ['a first draft itself', version(9, { versionCount: 1 }), null, { id: 9 }],
  ['a draft when nobody tells of its versions', version(9), null, { id: 9 }],
  ['the newest version that can be seen', version(9, picture), [version(8, picture)], { id: 9 }],
])('lists %s', async (_, newest, versions, shown) => {
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    if (path !== '/ads' && !versions) throw new Error('offline')
    const data = path === '/ads' ? { list: [newest], total: 1 } : { list: versions }
    return { code: 0, message: '', data } as never
  })
  const { data } = await listShownWorks({ page: 1, pageSize: 20 })
  // Compares just the fields that a row names.
  expect(data.list).toMatchObject([shown])
})
