import { nextTick, onBeforeUnmount, onMounted, watch } from 'vue'
import { isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import { useUserStore } from '@/core/stores/user'
import type { GalleryState } from './gallery/galleryState'

type Tab = GalleryState['tab']
type Offsets = Record<Tab, number>

function readOffsets(value: unknown): Offsets | null {
  if (!isRecord(value)) return null
  return { new: Number(value.new) || 0, works: Number(value.works) || 0 }
}

interface ScrollMemory {
  tab: () => Tab
  /** The tab has something to lay out, so that there is a place to go back to. */
  isReady: () => boolean
  /** What scrolls; it may stand a moment later than the page. */
  body: () => HTMLElement | null | undefined
}

const RETRY_AFTER = 16
const MOST_RETRIES = 60

/** Brings each tab back to where the merchant left it, also after a visit to another page. */
export function useGalleryScroll({ tab, isReady, body }: ScrollMemory) {
  const memory = storedRecord({
    key: userKey('creation-gallery-scroll', useUserStore().userInfo?.id),
    read: readOffsets,
    storage: 'session',
  })
  const offsets = memory.read() ?? { new: 0, works: 0 }
  /** Until such a tab is back in its place, where it stands says nothing. */
  const waiting = new Set<Tab>((['new', 'works'] as const).filter((one) => offsets[one] > 0))
  let frame = 0
  let retry: ReturnType<typeof setTimeout> | undefined

  function note(of = tab()): void {
    const element = body()
    if (element && !waiting.has(of)) offsets[of] = element.scrollTop
  }

  function restore(retries = 0): void {
    clearTimeout(retry)
    if (!isReady()) return
    const element = body()
    if (element) {
      element.scrollTop = offsets[tab()]
      waiting.delete(tab())
    } else if (retries < MOST_RETRIES) {
      retry = setTimeout(restore, RETRY_AFTER, retries + 1)
    }
  }

  function save(): void {
    note()
    memory.write(offsets)
  }

  function onScroll({ target }: Event): void {
    if (target !== body() || frame) return
    frame = requestAnimationFrame(() => {
      frame = 0
      save()
    })
  }

  function stop(): void {
    document.removeEventListener('scroll', onScroll, true)
    cancelAnimationFrame(frame)
    clearTimeout(retry)
  }

  // Before the other tab stands there.
  watch(tab, (_, left) => note(left), { flush: 'sync' })
  watch([tab, isReady], async ([current], [before]) => {
    if (current !== before) waiting.add(current)
    await nextTick()
    if (waiting.has(current)) restore()
  })
  onMounted(() => {
    document.addEventListener('scroll', onScroll, { capture: true, passive: true })
    if (waiting.has(tab())) restore()
  })
  onBeforeUnmount(stop)

  return {
    save,
    forget() {
      stop()
      memory.remove()
    },
  }
}
