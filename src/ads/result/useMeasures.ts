/*
 * Works out the width, height and length of a medium from two sources: what the item states, and a
 * reading of its file where that is not enough. A watcher puts the reading into one shared ref,
 * and the returned computed merges it with the item. So stated values show at once and measured
 * ones follow, and zeros stand for whatever neither source tells.
 */
import { computed, shallowRef, watch, type ComputedRef } from 'vue'
import type { MediaItem } from '@/core/media/mediaItem'
import { probeVideoMetadata } from '@/core/media/videoMetadata'

/** 0 for what is not known. */
export interface Measures {
  /** Pixels. */
  width: number
  height: number
  seconds: number
}

const UNKNOWN: Measures = { width: 0, height: 0, seconds: 0 }

/** What the medium says of itself comes before what its file tells. */
function combine({ width, height, duration = 0 }: MediaItem, file: Measures): Measures {
  // Later spreads win, and the stated size counts only as a pair: 800 by 0 beside a file of 1920
  // by 1080 gives 1920 by 1080, never a mix of both.
  return {
    ...file,
    ...(width && height ? { width, height } : {}),
    ...(duration > 0 && Number.isFinite(duration) ? { seconds: duration } : {}),
  }
}

function isComplete({ type }: MediaItem, { width, seconds }: Measures): boolean {
  // A picture has no length, so 0 seconds does not send it to be measured.
  return width > 0 && (type === 'image' || seconds > 0)
}

async function measure({ type, url }: MediaItem, signal: AbortSignal): Promise<Measures> {
  if (type === 'image') return measurePicture(url)
  const film = await probeVideoMetadata(url, signal)
  // Without a full size the length is given up as well.
  if (typeof film === 'string' || !film.width || !film.height) return UNKNOWN
  return { ...film, seconds: Number.isFinite(film.duration) ? film.duration : 0 }
}

function measurePicture(url: string): Promise<Measures> {
  return new Promise((resolve) => {
    const picture = new Image()
    picture.onload = () => resolve({ width: picture.naturalWidth, height: picture.naturalHeight, seconds: 0 })
    // Resolves instead of rejecting, so a picture that does not load counts as one of unknown
    // size.
    picture.onerror = () => resolve(UNKNOWN)
    picture.src = url
  })
}

/** How large a medium is and how long it runs. The file is asked for what the medium does not say. */
export function useMeasures(medium: () => MediaItem | undefined): ComputedRef<Measures> {
  const file = shallowRef(UNKNOWN)
  // Compared as text: a new object with the same content starts no second reading.
  watch(
    () => JSON.stringify(medium()),
    async (_, __, onCleanup) => {
      // Cleared before anything else, or the new medium would show the size of the one before.
      file.value = UNKNOWN
      const current = medium()
      if (!current || isComplete(current, combine(current, UNKNOWN))) return
      const until = new AbortController()
      // Loading a picture takes no signal, so for pictures only the check after the wait keeps a
      // late answer out.
      onCleanup(() => until.abort())
      const measured = await measure(current, until.signal)
      if (!until.signal.aborted) file.value = measured
    },
    { immediate: true },
  )
  return computed(() => {
    const current = medium()
    return current ? combine(current, file.value) : UNKNOWN
  })
}
