import { onBeforeUnmount, ref, watch } from 'vue'
import { useRouter } from 'vue-router'
import { pickFor, waitingInput } from '@/core/media/imageSource'
import { takePhoto, type CameraProblem } from '@/core/platform/camera'

/** The choice between album and camera for the input that waits. */
export function useImageSource() {
  const problem = ref<Exclude<CameraProblem, 'cancelled'> | null>(null)
  const isTaking = ref(false)
  let turn = 0

  // Not on closing: the sheet would change its content while it goes away.
  watch(waitingInput, (input) => {
    if (input) problem.value = null
  })

  function close(): void {
    turn++
    isTaking.value = false
    waitingInput.value = null
  }

  function openAlbum(): void {
    const input = waitingInput.value
    close()
    input?.click()
  }

  async function openCamera(): Promise<void> {
    const input = waitingInput.value
    if (!input || isTaking.value) return
    const mine = ++turn
    isTaking.value = true
    const photo = await takePhoto().catch(() => 'unavailable' as const)
    if (mine !== turn) return
    if (photo === 'denied' || photo === 'unavailable') {
      isTaking.value = false
      problem.value = photo
      return
    }
    close()
    if (photo !== 'cancelled') pickFor(input, photo)
  }

  onBeforeUnmount(useRouter().afterEach(() => waitingInput.value && close()))
  onBeforeUnmount(close)

  return { problem, isTaking, close, openAlbum, openCamera }
}
