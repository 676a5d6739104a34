import { computed, ref, watch, watchEffect, type Ref } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import type { ScreenSlide } from './screenSlides'

interface SlideShow {
  /** Null when there is nothing that could play. */
  slide: Readonly<Ref<ScreenSlide | null>>
  isOnlySlide: Readonly<Ref<boolean>>
  showNext: () => void
  /** Leaves the slide that does not load out until the list changes or things may be well again. */
  skipFailed: (key: string) => void
}

/** Plays slides in turn, without end. A film says itself when it is over. */
export function useSlideShow(slides: () => readonly ScreenSlide[], isRunning: () => boolean): SlideShow {
  // Home reads its data every few seconds. The same slides anew must not begin the show again.
  const list = computed<readonly ScreenSlide[]>((known) => {
    const read = slides()
    return JSON.stringify(known) === JSON.stringify(read) && known ? known : read
  })
  const index = ref(0)
  const failed = ref<readonly string[]>([])
  watch(list, () => {
    index.value = 0
    failed.value = []
  })

  watch(comebacks, () => (failed.value = []))

  const playable = computed(() => list.value.filter(({ key }) => !failed.value.includes(key)))
  const slideAt = (place: number) => playable.value[place % playable.value.length] ?? null
  const slide = computed(() => slideAt(index.value))
  const showNext = () => (index.value = (index.value + 1) % playable.value.length)

  watchEffect((onCleanup) => {
    if (!isRunning() || slide.value?.type !== 'image' || playable.value.length < 2) return
    const timer = setTimeout(showNext, slide.value.seconds * 1000)
    onCleanup(() => clearTimeout(timer))
    // Fetched ahead, so that one picture fades into the other and not into black.
    const next = slideAt(index.value + 1)
    if (next?.type === 'image') new Image().src = next.src
  })

  return {
    slide,
    isOnlySlide: computed(() => playable.value.length === 1),
    showNext,
    skipFailed: (key) => (failed.value = [...failed.value, key]),
  }
}
