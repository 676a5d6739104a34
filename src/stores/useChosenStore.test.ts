/*
 * Loads mocked store lists into the context store and reads the same chosen-store refs again after
 * each load.
 */
import { expect, it, vi } from 'vitest'
import { listStores, type Store } from '@/core/api/stores'
import { useContextStore } from '@/core/stores/context'
import { useChosenStore } from './useChosenStore'

vi.mock('@/core/api/stores')

async function load(...ids: number[]): Promise<void> {
  const list = ids.map((id) => ({ id, name: `Store ${id}` }) as Store)
  vi.mocked(listStores).mockResolvedValue({ code: 0, message: '', data: { list, total: ids.length } })
  await useContextStore().loadStores(true)
}

it('leaves what stands already in its store, or in none, until the merchant chooses', async () => {
  // Both have `stands` true: 12 is returned unchecked until a list is loaded, and 0 falls back to
  // no current store.
  const [own, none] = [12, 0].map((id) => useChosenStore(id, () => true))
  const seen = () => [own?.value, none?.value]
  expect(seen()).toEqual([12, 0])
  await load(11, 12)
  expect(seen()).toEqual([12, 0])
  if (none) none.value = 11
  expect(seen()).toEqual([12, 11])
})

it('leaves a store as it was chosen when the list comes late, and none when that store is gone', async () => {
  const storeId = useChosenStore(12)
  const after = async (...ids: number[]) => {
    await load(...ids)
    return storeId.value
  }
  // Nothing is chosen yet: without 12 in the list the current store 11 fills in, and 12 takes over
  // once it is listed.
  expect([storeId.value, await after(11), await after(11, 12, 13)]).toEqual([0, 11, 12])
  storeId.value = 13
  // A chosen 13 that is gone gives 0, not the wanted 12.
  expect([await after(11, 12, 13), await after(11, 12)]).toEqual([13, 0])
})
