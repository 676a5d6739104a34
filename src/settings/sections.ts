/*
 * Turns the address of a settings page into one of a fixed list of sections, and gives each its
 * title and its way back. An address goes through settingsSection, and the section or null it
 * yields is what sectionTitle and sectionParent work on; null means the settings home in both. For
 * feedback, feedbackTemplate first checks the template key in the query, which sectionParent then
 * takes as its second argument.
 */
import type { RouteLocationNormalized } from 'vue-router'
import { t } from '@/core/messages/catalog'
import type { BackEntry } from '@/core/navigation/sourceBack'
import { isTemplateKey } from '@/templates/catalog/keys'
import { templateDetailPath } from '@/templates/catalog/templateRoutes'

export const SETTINGS_SECTIONS = [
  'security',
  'general',
  'notifications',
  'privacy',
  'report',
  'report-result',
  'help',
  'support',
  'feedback',
  'my-feedback',
  'storage',
  'storage-clean',
  'storage-result',
  'releases',
  'about',
  'deletion',
  'deletion-verify',
  'deletion-confirm',
  'deletion-pending',
  'deletion-result',
] as const
/**
 * A name added to the list widens this type, and SECTION_TITLES then fails to compile until it has
 * a title. A missing entry in parents goes unnoticed: back simply leads to the settings home.
 */
export type SettingsSection = (typeof SETTINGS_SECTIONS)[number]

export const STORAGE_STEPS = ['storage', 'storage-clean', 'storage-result'] as const

const SECTION_TITLES: Readonly<Record<SettingsSection, string>> = {
  security: 'set.security',
  general: 'set.general',
  notifications: 'set.notifications',
  privacy: 'set.privacy',
  report: 'set.report.title',
  'report-result': 'set.report.resultTitle',
  help: 'set.help',
  support: 'set.supportTitle',
  feedback: 'set.feedback',
  'my-feedback': 'set.myFeedbackTitle',
  storage: 'set.storage',
  'storage-clean': 'set.storageCleanTitle',
  'storage-result': 'set.storageResultTitle',
  releases: 'set.releases',
  about: 'set.about',
  deletion: 'set.deletion.title',
  'deletion-verify': 'set.deletion.verifyTitle',
  'deletion-confirm': 'set.deletion.confirmTitle',
  'deletion-pending': 'set.deletion.pendingTitle',
  'deletion-result': 'set.deletion.resultTitle',
}

/** The sections that stand below another one; the rest stands below the settings home. */
const parents: Partial<Record<SettingsSection, SettingsSection>> = {
  'report-result': 'report',
  support: 'help',
  feedback: 'help',
  'my-feedback': 'help',
  'storage-clean': 'storage',
  'storage-result': 'storage',
  deletion: 'security',
  'deletion-verify': 'deletion',
  'deletion-confirm': 'deletion',
  'deletion-pending': 'security',
  'deletion-result': 'security',
}

/** The section that an address names. Null for the settings home, which also stands for every unknown name. */
export function settingsSection({ params }: Pick<RouteLocationNormalized, 'params'>): SettingsSection | null {
  // The match is exact, so 'Security' gives null, as does a missing parameter.
  return SETTINGS_SECTIONS.find((section) => section === params.section) ?? null
}

export function sectionTitle(section: SettingsSection | null): string {
  return t(section ? SECTION_TITLES[section] : 'set.title')
}

/** The template that feedback is about. */
export function feedbackTemplate({ query }: Pick<RouteLocationNormalized, 'query'>): string {
  // The key ends up in a path, so a value such as '../devices' becomes the empty text and counts
  // as no template.
  return isTemplateKey(query.template) ? query.template : ''
}

/** Where back leads when there is nothing to go back to. */
export function sectionParent(section: SettingsSection | null, template = ''): BackEntry {
  if (!section) return { label: t('me.title'), to: '/profile' }
  if (section === 'feedback' && template) {
    return { label: t('tpl.detail'), to: templateDetailPath(template) }
  }
  const parent = parents[section]
  // 'deletion-verify' gives /settings/deletion; 'general' has no parent, so sectionTitle(null)
  // names the home and the path is /settings.
  return { label: sectionTitle(parent ?? null), to: parent ? `/settings/${parent}` : '/settings' }
}
