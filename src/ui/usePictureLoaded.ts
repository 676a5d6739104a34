import { ref, watch, type Ref } from 'vue'

/** Whether a picture is there. One that the browser has at hand is complete at once and needs no skeleton. */
export function usePictureLoaded(
  image: Readonly<Ref<HTMLImageElement | null>>,
  source: () => unknown,
): Ref<boolean> {
  const isLoaded = ref(false)
  watch(source, () => (isLoaded.value = false))
  watch(image, (element) => (isLoaded.value = !!element?.complete && element.naturalWidth > 0), {
    flush: 'post',
  })
  return isLoaded
}
