import { ref } from 'vue'

/** Grows with each ad that has come back. Whoever left the bin before that finds their ads without it. */
export const restoredAds = ref(0)
