import { ref } from 'vue'

/**
 * Grows whenever things may be well again: the merchant comes back to the app or to another page, or the phone's network
 * returns. What has failed to load is tried again then.
 */
export const comebacks = ref(0)

export const noteComeback = () => void comebacks.value++

window.addEventListener('online', noteComeback)
document.addEventListener('visibilitychange', () => {
  if (document.visibilityState === 'visible') noteComeback()
})
