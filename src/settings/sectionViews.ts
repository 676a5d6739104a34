import type { Component } from 'vue'
import type { RouteLocationNormalized } from 'vue-router'
import SectionNotHere from './SectionNotHere.vue'
import { settingsSection, type SettingsSection } from './sections'

type View = () => Promise<{ default: Component }>

const storage: View = () => import('./storage/StorageSettings.vue')
const deletion: View = () => import('@/account/deletion/DeletionFlow.vue')

/** What stands in each section. One view for several sections stays while the merchant moves between them. */
const views: Partial<Record<SettingsSection, View>> = {
  security: () => import('./security/SecuritySection.vue'),
  general: () => import('./general/GeneralSettings.vue'),
  notifications: () => import('./notifications/NotificationPrefs.vue'),
  privacy: () => import('./privacy/PrivacySection.vue'),
  help: () => import('./help/HelpSection.vue'),
  support: () => import('./support/SupportContacts.vue'),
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

const fetched = new Map<View, Component>()

/** Fetched before the address changes, as pages are: a weak signal leaves the merchant in the section before. */
export async function fetchSectionView(to: RouteLocationNormalized): Promise<void> {
  const section = settingsSection(to)
  const view = section && views[section]
  if (view && !fetched.has(view)) fetched.set(view, (await view()).default)
}

export function sectionView(section: SettingsSection): Component {
  const view = views[section]
  return (view && fetched.get(view)) ?? SectionNotHere
}
