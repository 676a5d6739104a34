import type { Component } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import { settingsSection, type SettingsSection } from './sections'

type View = () => Promise<{ default: Component }>

const storage: View = () => import('./storage/StorageSettings.vue')
const deletion: View = () => import('@/account/deletion/DeletionFlow.vue')

/** What stands in each section. One view for several sections stays while the merchant moves between them. */
const views: Readonly<Record<SettingsSection, View>> = {
  security: () => import('./security/SecuritySection.vue'),
  general: () => import('./general/GeneralSettings.vue'),
  notifications: () => import('./notifications/NotificationPrefs.vue'),
  privacy: () => import('./privacy/PrivacySection.vue'),
  report: () => import('@/support/report/ReportForm.vue'),
  'report-result': () => import('@/support/report/ReportResult.vue'),
  help: () => import('./help/HelpSection.vue'),
  support: () => import('./support/SupportContacts.vue'),
  feedback: () => import('@/support/feedback/FeedbackForm.vue'),
  'my-feedback': () => import('@/support/tickets/MyFeedback.vue'),
  storage,
  'storage-clean': storage,
  'storage-result': storage,
  releases: () => import('./releases/ReleaseNotes.vue'),
  about: () => import('./about/AboutSection.vue'),
  deletion,
  'deletion-verify': deletion,
  'deletion-confirm': deletion,
  'deletion-pending': deletion,
  'deletion-result': deletion,
}

/** What comes after a section that sends something: the answer to that must not wait for the signal once more. */
const next: Partial<Record<SettingsSection, SettingsSection>> = { report: 'report-result' }

const fetched = new Map<View, Component>()

async function fetchView(section: SettingsSection): Promise<void> {
  const view = views[section]
  if (!fetched.has(view)) fetched.set(view, (await view()).default)
}

/** Fetched before the address changes, as pages are: a weak signal leaves the merchant in the section before. */
export async function fetchSectionView(to: RouteLocationNormalized): Promise<void> {
  const section = settingsSection(to)
  const sections = [section, section && next[section]].filter((one) => one != null)
  await Promise.all(sections.map(fetchView))
}

export function sectionView(section: SettingsSection): Component | undefined {
  return fetched.get(views[section])
}
