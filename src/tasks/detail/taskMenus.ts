import type { Translate } from '@/core/messages/catalog'
import type { TaskDetail } from '@/playback/schedule/taskDetail'
import type { UiMenuItem } from '@/ui/menus/menuItem'
import { canDeleteItems } from './items/taskItems'

/** What a merchant can do with a task as a whole. */
export function taskMenu(translate: Translate, detail: TaskDetail): UiMenuItem[] {
  const { items = [], editable, group } = detail
  const preview: UiMenuItem = {
    ...{ key: 'preview', label: translate('td.menuPreview'), icon: 'play' },
    disabled: !items.length,
  }
  if (!editable) return [preview]
  return [
    preview,
    { key: 'add', label: translate('td.menuAdd'), icon: 'plus' },
    { key: 'replace', label: translate('td.menuReplace'), icon: 'image' },
    ...deletion(translate('td.menuDelete'), detail),
    group === 'running'
      ? { key: 'stop', label: translate('td.menuStop'), icon: 'close', danger: true }
      : { key: 'cancel', label: translate('td.menuCancel'), icon: 'close', danger: true },
  ]
}

/** What a merchant can do with one item of a task. */
export function itemMenu(translate: Translate, detail: TaskDetail): UiMenuItem[] {
  return [
    { key: 'replace', label: translate('td.adReplace'), icon: 'image' },
    { key: 'edit', label: translate('td.adEdit'), icon: 'edit' },
    { key: 'time', label: translate('td.adTime'), icon: 'clock' },
    ...deletion(translate('td.adDelete'), detail),
  ]
}

function deletion(label: string, detail: TaskDetail): UiMenuItem[] {
  return canDeleteItems(detail) ? [{ key: 'delete', label, icon: 'trash', danger: true }] : []
}
