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
export type SettingsSection = (typeof SETTINGS_SECTIONS)[number]

export const STORAGE_STEPS = ['storage', 'storage-clean', 'storage-result'] as const
export type StorageStep = (typeof STORAGE_STEPS)[number]

/** Where the title's text is not named as its section. */
const SETTINGS_SECTION_TITLES: Partial<Record<SettingsSection, string>> = {
  report: 'report.title',
  'report-result': 'report.resultTitle',
  support: 'supportTitle',
  'my-feedback': 'myFeedbackTitle',
  'storage-clean': 'storageCleanTitle',
  'storage-result': 'storageResultTitle',
  deletion: 'deletion.title',
  'deletion-verify': 'deletion.verifyTitle',
  'deletion-confirm': 'deletion.confirmTitle',
  'deletion-pending': 'deletion.pendingTitle',
  'deletion-result': 'deletion.resultTitle',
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
  return SETTINGS_SECTIONS.find((section) => section === params.section) ?? null
}

export function sectionTitle(section: SettingsSection | null): string {
  return t(`set.${section ? (SETTINGS_SECTION_TITLES[section] ?? section) : 'title'}`)
}

/** The template that feedback is about. */
export function feedbackTemplate({ query }: Pick<RouteLocationNormalized, 'query'>): string {
  return isTemplateKey(query.template) ? query.template : ''
}

/** Where back leads when there is nothing to go back to. */
export function sectionParent(section: SettingsSection | null, template = ''): BackEntry {
  if (!section) return { label: t('me.title'), to: '/profile' }
  if (section === 'feedback' && template) {
    return { label: t('tpl.detail'), to: templateDetailPath(template) }
  }
  const parent = parents[section]
  return { label: sectionTitle(parent ?? null), to: parent ? `/settings/${parent}` : '/settings' }
}
