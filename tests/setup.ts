import { beforeEach } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import { loadTexts, setLocalePreference } from '@/core/messages/catalog'

await loadTexts()
await setLocalePreference('en-US')

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  setActivePinia(createPinia())
})
