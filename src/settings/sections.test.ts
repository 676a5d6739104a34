/*
 * Checks how an address becomes a section, and which title and way back that section gets. The way
 * back is compared with English texts, so the label is covered as well as the path.
 */
import { expect, test } from 'vitest'
import { feedbackTemplate, sectionParent, sectionTitle, SETTINGS_SECTIONS, settingsSection } from './sections'

const at = (section?: string) => settingsSection({ params: section ? { section } : {} })

test.each([undefined, 'xyz', 'Security', 'profile'])('/settings/%s shows the settings home', (segment) => {
  expect(at(segment)).toBeNull()
})

test('every section has a title, and back leads to the page above it', async () => {
  const titles = SETTINGS_SECTIONS.map((section) => sectionTitle(section))
  // vue-i18n hands back the key when a text is missing, so a title still starting with 'set.' has
  // none.
  expect(titles.filter((title) => title.startsWith('set.'))).toEqual([])
  expect(new Set(titles).size).toBe(SETTINGS_SECTIONS.length)

  expect(sectionParent(at())).toEqual({ label: 'My account', to: '/profile' })
  expect(sectionParent(at('general'))).toEqual({ label: 'Settings', to: '/settings' })
  expect(sectionParent(at('storage-clean'))).toEqual({ label: 'Storage & cache', to: '/settings/storage' })
  expect(sectionParent(at('deletion-verify'))).toEqual({ label: 'Delete account', to: '/settings/deletion' })
  // Pending skips the deletion page and goes straight to security, unlike the verify step.
  expect(sectionParent(at('deletion-pending'))).toEqual({
    label: 'Account & security',
    to: '/settings/security',
  })
})

test('feedback about a template leads back to that template', () => {
  const parentWith = (template: string) =>
    sectionParent(at('feedback'), feedbackTemplate({ query: { template } })).to
  expect(parentWith('video--12')).toBe('/templates/video--12')
  // Not a template key, so the usual parent of feedback counts again.
  expect(parentWith('../devices')).toBe('/settings/help')
})
