/*
 * Mounts the release notes with the time zone set to Los Angeles, then switches the language to
 * Arabic on the mounted list.
 */
import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { messageCatalog, setLocalePreference } from '@/core/messages/catalog'
import ReleaseNotes from './ReleaseNotes.vue'

test('releases keep their day west of London, and their notes follow the language', async () => {
  vi.stubEnv('TZ', 'America/Los_Angeles')
  const list = mount(ReleaseNotes, { global: { plugins: [messageCatalog] } })
  const releases = () => list.findAll('article').map((release) => release.text())
  // Read as midnight UTC, 2026-11-17 would show here as 11/16.
  expect(releases().at(-1)).toContain('11/17/2026')
  expect(releases().filter((text) => text.includes('Current'))).toHaveLength(1)

  await setLocalePreference('ar')
  const [newest, older] = releases()
  expect(newest).toContain('العربية')
  // 1.11.0 has no Arabic notes, so its English ones show.
  expect(older).toContain('AI creation makes one to four images')
})
