import { mount } from '@vue/test-utils'
import { h, nextTick, shallowRef } from 'vue'
import { expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import type { DeviceUpdateState } from '../deviceUpdate'
import { useBulkUpdate, type UpdateRow } from './useBulkUpdate'

const row = (id: number, changes: Partial<DeviceUpdateState> = {}): UpdateRow => ({
  id,
  device: { id, name: `Display ${id}`, uniqueCode: '', status: 'online' },
  state: {
    deviceId: id,
    online: true,
    supported: true,
    availability: 'available',
    current: null,
    latest: { releaseId: 'r2', versionName: '2' },
    request: null,
    lastResult: null,
    ...changes,
  },
})
const request = { id: 'a', phase: 'queued', progress: 0, targetVersionName: '2' } as const

function open(refresh = () => Promise.resolve()) {
  const rows = shallowRef<UpdateRow[]>([1, 2, 3, 4].map((id) => row(id)))
  const pages: ReturnType<typeof useBulkUpdate>[] = []
  mount({
    setup() {
      pages.push(useBulkUpdate(rows, refresh))
      return () => h('p')
    },
  })
  const [bulk] = pages
  if (!bulk) throw new Error('no page')
  return { rows, bulk }
}

it('asks each chosen display once, and tells refused ones from those whose answer was lost', async () => {
  const refusal = ApiError.fromEnvelope({ code: 409, message: '', data: { errorCode: 'release_changed' } })
  const lost = new ApiError('', { isTransportError: true })
  const post = vi.spyOn(apiClient, 'post').mockImplementation(async (path) => {
    // A reading comes in between, and the displays that were asked are no longer ready.
    rows.value = [row(1, { request }), row(2), row(3, { request }), row(4)]
    await nextTick()
    expect(bulk.targets.value).toHaveLength(4)
    if (path.includes('/2/')) throw refusal
    if (path.includes('/3/') || path.includes('/4/')) throw lost
    return { code: 0, message: '', data: row(1).state }
  })
  const { rows, bulk } = open()
  bulk.select(rows.value)
  await Promise.all([bulk.run(), bulk.run()])
  expect(post.mock.calls.map(([path, body]) => [path, body])).toEqual(
    [1, 2, 3, 4].map((id) => [`/devices/${id}/app-update`, { releaseId: 'r2' }]),
  )
  expect(bulk.results.value.map(({ error }) => error)).toEqual([
    '',
    'The available version changed. Refresh and try again',
    '',
    'Network error — the result is unknown. Refresh to check',
  ])
  expect([bulk.isRunning.value, bulk.isSelecting.value, bulk.targets.value]).toEqual([false, false, []])
})

it('lets go of the merchant when the service is silent', async () => {
  vi.useFakeTimers()
  const lost = new ApiError('', { isTransportError: true })
  const post = vi.spyOn(apiClient, 'post').mockReset()
  post.mockImplementation(() => new Promise((_, reject) => setTimeout(() => reject(lost), 30_000)))
  const { rows, bulk } = open()
  bulk.select(rows.value)
  void bulk.run()
  await vi.advanceTimersByTimeAsync(60_000)
  vi.useRealTimers()
  expect([bulk.isRunning.value, post.mock.calls.length]).toEqual([false, 2])
  const unknown = 'Network error — the result is unknown. Refresh to check'
  const notAsked = 'Something went wrong. Try again'
  expect(bulk.results.value.map(({ error }) => error)).toEqual([unknown, unknown, notAsked, notAsked])
})

it('chooses only displays that can be updated, and lets go of those that no longer can', async () => {
  const { rows, bulk } = open()
  rows.value = [row(1), row(2), row(3, { availability: 'already_current' })]
  bulk.select(rows.value)
  expect([...bulk.selectedIds.value]).toEqual([1, 2])
  rows.value = [row(1, { request }), row(2)]
  await nextTick()
  expect([...bulk.selectedIds.value]).toEqual([2])
})
