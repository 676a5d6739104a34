import { appUpdateSupported, lastUpdateCheck, updateChecking } from '@/app-update/checks'
import { t } from '@/core/messages/catalog'
import { cacheManagementAvailable } from '@/core/platform/appStorage'
import { purchasesHidden } from '@/core/platform/platform'
import { settings } from '@/core/settings'
import type { UserInfo } from '@/core/stores/user'
import type { IconName } from '@/ui/icons'
import { deletionHint } from '../deletionHint'
import { sectionTitle, type SettingsSection } from '../sections'

export interface SettingsHomeRow {
  key: string
  icon: IconName
  label: string
  hint?: string
  badge?: string
  path?: string
  /** Done on the spot, in place of leading somewhere. */
  action?: () => void
}

export interface SettingsHomeGroup {
  /** Names the group for who does not see it, too. */
  label: string
  untitled?: boolean
  rows: SettingsHomeRow[]
}

export function settingsHomeGroups(user: UserInfo | null, checkForUpdate: () => void): SettingsHomeGroup[] {
  const groups: (SettingsHomeGroup | false)[] = [
    { label: t('set.account'), rows: [toSection('security', 'shield', t('set.securityHint'))] },
    {
      label: t('set.service'),
      untitled: true,
      rows: [
        plans(),
        {
          key: 'history',
          icon: 'receipt',
          label: t('billing.historyEntryTitle'),
          hint: t('set.historyHint'),
          path: '/billing/history',
        },
      ],
    },
    {
      label: t('set.hardware'),
      rows: [
        {
          key: 'deviceUpdates',
          icon: 'refresh',
          label: t('set.deviceUpdates'),
          hint: t('set.deviceUpdatesHint'),
          path: '/devices/updates',
        },
        {
          key: 'deviceSecurity',
          icon: 'lock',
          label: t('set.deviceSecurity'),
          hint: t('set.deviceSecurityHint'),
          path: '/devices/security',
        },
      ],
    },
    {
      label: t('set.preferences'),
      rows: [
        toSection('notifications', 'bell', t('set.notifyPrefs.rowHint')),
        toSection('privacy', 'lock', t('set.privacyHint')),
        toSection('general', 'globe', t('set.generalHint')),
      ],
    },
    cacheManagementAvailable() && {
      label: t('set.storage'),
      untitled: true,
      rows: [toSection('storage', 'box', t('set.storageHint'))],
    },
    {
      label: t('set.support'),
      rows: [
        toSection('report', 'flag', t('set.report.rowHint')),
        toSection('help', 'help'),
        toSection('releases', 'history', t('set.currentVersion', { v: settings.versionName })),
        ...(appUpdateSupported() ? [updates(checkForUpdate)] : []),
        toSection('about', 'info', t('set.aboutHint')),
      ],
    },
    {
      label: t('set.deletion.title'),
      untitled: true,
      rows: [toSection('deletion', 'trash', deletionHint(user))],
    },
  ]
  return groups.filter((group) => group !== false)
}

function toSection(key: SettingsSection, icon: IconName, hint?: string): SettingsHomeRow {
  return { key, icon, label: sectionTitle(key), hint, path: `/settings/${key}` }
}

function plans(): SettingsHomeRow {
  const row = { key: 'billing', icon: 'wallet' } as const
  return purchasesHidden()
    ? { ...row, label: t('billing.profileEntryTitle'), hint: t('iosApp.billingHint'), path: '/billing' }
    : { ...row, label: t('billing.choosePlan'), hint: t('set.billingHint'), path: '/billing?view=plans' }
}

function updates(checkForUpdate: () => void): SettingsHomeRow {
  return {
    key: 'appUpdate',
    icon: 'cloud',
    label: t('appUpdate.row'),
    hint: updateChecking.value
      ? t('appUpdate.rowChecking')
      : t('appUpdate.rowHint', { version: settings.versionName }),
    badge: lastUpdateCheck.value ? t('appUpdate.newBadge') : '',
    action: checkForUpdate,
  }
}
