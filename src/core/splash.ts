import { ref } from 'vue'

/** True while the start picture covers the app; consents, updates and promotions wait for it. */
export const splashVisible = ref(false)
