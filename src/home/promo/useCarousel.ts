import { ref, watchEffect, type Ref } from 'vue'
import { isCalm } from '@/ui/gestures/isCalm'

interface Carousel {
  index: Readonly<Ref<number>>
  isPaused: Ref<boolean>
  /** From either end it goes on at the other. */
  goTo: (target: number) => void
}

/** Shows slides in turn, until somebody chooses one. */
export function useCarousel(count: number, isRunning: () => boolean): Carousel {
  const index = ref(0)
  const isPaused = ref(isCalm())
  const show = (target: number) => (index.value = (target + count) % count)

  watchEffect((onCleanup) => {
    if (isPaused.value || !isRunning()) return
    const timer = setTimeout(show, 5000, index.value + 1)
    onCleanup(() => clearTimeout(timer))
  })

  return {
    index,
    isPaused,
    goTo(target) {
      isPaused.value = true
      show(target)
    },
  }
}
