import { ref, type Ref } from 'vue'

export interface Busy {
  isBusy: Ref<boolean>
  /** Does nothing while another action runs. */
  run: <T>(work: () => Promise<T>) => Promise<T | undefined>
}

/** One action at a time. */
export function useBusy(): Busy {
  const isBusy = ref(false)
  return {
    isBusy,
    run: async (work) => {
      if (isBusy.value) return
      isBusy.value = true
      return work().finally(() => (isBusy.value = false))
    },
  }
}
