import { nextTick, onActivated, onBeforeUnmount, onDeactivated, onMounted, ref, watch, type Ref } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import { savesData } from '@/core/media/stillMedia'

const SECONDS = 4

interface MotionPreview {
  /** Empty until the film is to play for the first time. */
  address: Ref<string>
  isPlaying: Ref<boolean>
  /** It has shown something since it was given this film. */
  hasPlayed: Ref<boolean>
  hasFailed: Ref<boolean>
  /** To be called with the film's own events. */
  onPlaying: () => void
  onPause: () => void
  onProgress: () => void
  onError: () => void
}

/**
 * Plays the first seconds of a film, silently, each time it comes into view. It fetches and plays nothing for who
 * asks for less motion or less data, nor on a page that nobody sees.
 */
export function useMotionPreview(
  video: Readonly<Ref<HTMLVideoElement | null>>,
  source: () => string,
): MotionPreview {
  const address = ref('')
  const isPlaying = ref(false)
  const hasPlayed = ref(false)
  const hasFailed = ref(false)
  const reducedMotion = matchMedia('(prefers-reduced-motion: reduce)')
  const isFrugal = savesData()
  let isInView = false
  let isFinished = false
  let isPageActive = true

  const mayPlay = () =>
    isInView &&
    !isFinished &&
    !hasFailed.value &&
    isPageActive &&
    source() !== '' &&
    document.visibilityState === 'visible' &&
    !reducedMotion.matches &&
    !isFrugal

  async function play(): Promise<void> {
    if (!mayPlay()) return
    address.value = source()
    await nextTick()
    // A browser that refuses to play leaves the picture.
    if (mayPlay()) video.value?.play().catch(() => {})
  }
  const stop = () => video.value?.pause()

  function follow(): void {
    if (mayPlay()) void play()
    else stop()
  }

  function onView([entry]: IntersectionObserverEntry[]): void {
    const isNowInView = (entry?.intersectionRatio ?? 0) >= 0.5
    if (isNowInView === isInView) return
    isInView = isNowInView
    if (!isInView) {
      isFinished = false
      if (video.value?.readyState) video.value.currentTime = 0
    }
    follow()
  }

  function finish(): void {
    isFinished = true
    stop()
  }

  let observer: IntersectionObserver | undefined
  onMounted(() => {
    document.addEventListener('visibilitychange', follow)
    reducedMotion.addEventListener('change', follow)
    if (!('IntersectionObserver' in window) || !video.value) return
    observer = new IntersectionObserver(onView, { threshold: [0, 0.5] })
    observer.observe(video.value)
  })
  onBeforeUnmount(() => {
    observer?.disconnect()
    document.removeEventListener('visibilitychange', follow)
    reducedMotion.removeEventListener('change', follow)
    stop()
  })
  onActivated(() => {
    isPageActive = true
    follow()
  })
  onDeactivated(() => {
    isPageActive = false
    follow()
  })
  function startAnew(): void {
    stop()
    address.value = ''
    hasFailed.value = false
    hasPlayed.value = false
    isFinished = false
    follow()
  }
  watch(source, startAnew)
  watch(comebacks, () => hasFailed.value && startAnew())

  return {
    address,
    isPlaying,
    hasPlayed,
    hasFailed,
    onPlaying() {
      isPlaying.value = true
      hasPlayed.value = true
    },
    onPause: () => (isPlaying.value = false),
    onProgress() {
      if (video.value && (video.value.ended || video.value.currentTime >= SECONDS)) finish()
    },
    onError() {
      // Without an address there is nothing that could have failed.
      if (address.value) hasFailed.value = true
      isPlaying.value = false
    },
  }
}
