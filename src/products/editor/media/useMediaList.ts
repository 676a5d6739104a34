import { computed, nextTick, ref, shallowRef, watch } from 'vue'
import { t } from '@/core/messages/catalog'
import { reordered } from '@/ui/gestures/useDragOrder'
import type { ProductMediaItem } from '../../productRecord'
import { PRODUCT_MEDIA_MAX } from './mediaFiles'

export type MediaList = ReturnType<typeof useMediaList>

interface MediaListOptions {
  media: () => readonly ProductMediaItem[]
  change: (media: ProductMediaItem[]) => void
  locked: () => boolean
}

/** What can be done to a product's media, and which of them is shown large. */
export function useMediaList({ media, change, locked }: MediaListOptions) {
  /** The order while one of them is carried about; it counts once that is put down. */
  const sorting = shallowRef<readonly ProductMediaItem[] | null>(null)
  const shown = computed(() => sorting.value ?? media())
  const chosen = ref(0)
  /** Said to a screen reader. */
  const announcement = ref('')
  const isFull = computed(() => media().length >= PRODUCT_MEDIA_MAX)
  /** The last removal, which can be taken back. */
  const removed = shallowRef<{ item: ProductMediaItem; index: number } | null>(null)

  watch(
    () => media().length,
    (count) => (chosen.value = Math.max(0, Math.min(chosen.value, count - 1))),
  )

  function show(list: readonly ProductMediaItem[], index: number): void {
    change([...list])
    void nextTick(() => (chosen.value = index))
  }

  function add(items: readonly ProductMediaItem[]): void {
    removed.value = null
    show([...media(), ...items], media().length + items.length - 1)
  }

  function remove(index: number): void {
    const item = media()[index]
    if (!item || locked()) return
    removed.value = { item, index }
    const others = media().filter((_, at) => at !== index)
    show(others, Math.max(0, Math.min(index, others.length - 1)))
    announcement.value = t('prod.mediaRemoved')
  }

  function undoRemoval(): void {
    if (!removed.value || locked() || isFull.value) return
    const { item } = removed.value
    const index = Math.min(removed.value.index, media().length)
    removed.value = null
    show([...media().slice(0, index), item, ...media().slice(index)], index)
    announcement.value = t('prod.mediaRestored')
  }

  function move(from: number, to: number): void {
    if (from === to || locked()) return
    show(reordered(media(), from, to), to)
    announcement.value = t('prod.movedTo', { n: to + 1 })
  }

  function sort(order: readonly ProductMediaItem[]): void {
    if (order.some((item, at) => item !== media()[at])) change([...order])
    announcement.value = t('prod.reordered')
  }

  return {
    sorting,
    shown,
    chosen,
    announcement,
    isFull,
    removed,
    add,
    remove,
    undoRemoval,
    move,
    sort,
  }
}
