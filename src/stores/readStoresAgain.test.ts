import { expect, it, vi } from 'vitest'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { useContextStore } from '@/core/stores/context'
import { readStoresAgain } from './readStoresAgain'

it('waits no longer than five seconds for a store that is known', async () => {
  vi.useFakeTimers()
  vi.spyOn(apiClient, 'get').mockReturnValue(new Promise(() => {}))
  useContextStore().upsertStore({ id: 4, name: 'Nathan Road' } as Store)
  const outcomes: [storeId: number, isRead: boolean][] = []
  for (const storeId of [4, 5]) {
    void readStoresAgain({ storeId }).then((isRead) => outcomes.push([storeId, isRead]))
  }
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect(outcomes).toEqual([[4, false]])
})
