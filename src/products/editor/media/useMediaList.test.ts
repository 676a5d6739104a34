import { effectScope, nextTick, ref } from 'vue'
import { expect, it } from 'vitest'
import type { ProductMediaItem } from '../../productRecord'
import { useMediaList } from './useMediaList'

const photos = (names: string): ProductMediaItem[] => [...names].map((url) => ({ type: 'image', url }))

type Steps = (list: ReturnType<typeof useMediaList>) => void
it.each<[string, string, Steps, string, string, boolean]>([
  ['a removal shows the next', 'abcde', (list) => list.remove(2), 'abde', 'd', true],
  ['a removal at the end shows the new last', 'abc', (list) => list.remove(2), 'ab', 'b', true],
  ['a removal is taken back', 'abc', (list) => (list.remove(0), list.undoRemoval()), 'abc', 'a', false],
  [
    'an addition settles a removal',
    'abc',
    (list) => (list.remove(0), list.add(photos('x')), list.undoRemoval()),
    'bcx',
    'x',
    false,
  ],
  ['a move shows what was moved', 'abcd', (list) => list.move(3, 0), 'dabc', 'd', false],
])('%s', async (_, before, steps, after, shown, canUndo) => {
  const media = ref(photos(before))
  const options = {
    media: () => media.value,
    change: (list: ProductMediaItem[]) => (media.value = list),
    locked: () => false,
  }
  const list = effectScope().run(() => useMediaList(options))
  if (!list) throw new Error('no list')
  steps(list)
  await nextTick()
  expect(media.value.map(({ url }) => url).join('')).toBe(after)
  expect([media.value[list.chosen.value]?.url, list.removed.value !== null]).toEqual([shown, canUndo])
})
