import { watch } from 'vue'
import { comebacks } from '@/core/async/comebacks'

/** What a dropped signal left blank in the page is fetched again when things may be well. */
export function retryLostMedia(): void {
  watch(comebacks, retry, { flush: 'post' })
}

function retry(): void {
  for (const image of document.images) {
    const isLost = image.src !== '' && image.complete && image.naturalWidth === 0
    if (isLost) image.setAttribute('src', image.src)
  }
  for (const film of document.querySelectorAll('video')) if (film.error) film.load()
}
