import { expect, it, vi } from 'vitest'
import { listStores, type Store } from '@/core/api/stores'
import { useContextStore } from '@/core/stores/context'
import { useChosenStore } from './useChosenStore'

vi.mock('@/core/api/stores')

it('leaves a store as it was chosen when the list comes late, and none when that store is gone', async () => {
  const context = useContextStore()
  const storeId = useChosenStore(12)
  const load = async (...ids: number[]) => {
    const list = ids.map((id) => ({ id, name: `Store ${id}` }) as Store)
    vi.mocked(listStores).mockResolvedValue({ code: 0, message: '', data: { list, total: ids.length } })
    await context.loadStores(true)
    return storeId.value
  }
  expect([storeId.value, await load(11), await load(11, 12, 13)]).toEqual([0, 11, 12])
  storeId.value = 13
  expect([await load(11, 12, 13), await load(11, 12)]).toEqual([13, 0])
})
