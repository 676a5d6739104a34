import { afterAll, beforeEach, vi } from 'vitest'
import { createPinia, setActivePinia } from 'pinia'
import { loadTexts, setLocalePreference } from '@/core/messages/catalog'
import './window'

await loadTexts()
await setLocalePreference('en-US')

beforeEach(() => {
  localStorage.clear()
  sessionStorage.clear()
  setActivePinia(createPinia())
})

// The next file runs in the same process.
afterAll(() => void vi.unstubAllEnvs())
