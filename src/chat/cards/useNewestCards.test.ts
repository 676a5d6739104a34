import { mount } from '@vue/test-utils'
import { h, ref } from 'vue'
import { expect, it, vi } from 'vitest'
import type { CreatorTaskEntry } from '../conversation/taskCard'
import { useNewestCards } from './useNewestCards'

const card = (place: number, updatedAt = '2026-12-01T08:00:00Z') =>
  ({ localId: `${place}`, updatedAt }) as CreatorTaskEntry
const cards = (count: number) => Array.from({ length: count }, (_, place) => card(place))

it.each([
  ['a short talk stands whole', cards(4), 0],
  ['a long one begins with the newest', cards(60), 54],
  [
    'what changed last stands, too',
    cards(60).map((one, place) => (place === 40 ? card(40, '2026-12-02T08:00:00Z') : one)),
    40,
  ],
])('%s, and the older cards follow', async (_, all, first) => {
  const list = ref(all)
  let shown: ReturnType<typeof useNewestCards> | undefined
  mount({ setup: () => ((shown = useNewestCards(() => list.value)), () => h('p')) })
  expect(shown?.value[0]?.localId).toBe(`${first}`)
  await vi.waitFor(() => expect(shown?.value).toHaveLength(all.length), 5000)
  list.value = [...all, card(60)]
  expect(shown?.value).toHaveLength(all.length + 1)
})
