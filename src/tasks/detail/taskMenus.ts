import { t } from '@/core/messages/catalog'
import type { TaskDetail } from '@/playback/schedule/taskDetail'
import type { UiMenuItem } from '@/ui/menus/menuItem'
import { canDeleteItems } from './items/taskItems'

/** What a merchant can do with a task as a whole. */
export function taskMenu(detail: TaskDetail): UiMenuItem[] {
  const { items = [], editable, group } = detail
  const preview: UiMenuItem = {
    key: 'preview',
    label: t('td.menuPreview'),
    icon: 'play',
    disabled: !items.length,
  }
  if (!editable) return [preview]
  return [
    preview,
    { key: 'add', label: t('td.menuAdd'), icon: 'plus' },
    { key: 'replace', label: t('td.menuReplace'), icon: 'image' },
    ...deletion(t('td.menuDelete'), detail),
    group === 'running'
      ? { key: 'stop', label: t('td.menuStop'), icon: 'close', danger: true }
      : { key: 'cancel', label: t('td.menuCancel'), icon: 'close', danger: true },
  ]
}

/** What a merchant can do with one item of a task. */
export function itemMenu(detail: TaskDetail): UiMenuItem[] {
  return [
    { key: 'replace', label: t('td.adReplace'), icon: 'image' },
    { key: 'edit', label: t('td.adEdit'), icon: 'edit' },
    { key: 'time', label: t('td.adTime'), icon: 'clock' },
    ...deletion(t('td.adDelete'), detail),
  ]
}

function deletion(label: string, detail: TaskDetail): UiMenuItem[] {
  return canDeleteItems(detail) ? [{ key: 'delete', label, icon: 'trash', danger: true }] : []
}
