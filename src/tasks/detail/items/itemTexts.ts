/*
 * Builds the line under an item from its number, its type and its playing rule.
 */
import { t } from '@/core/messages/catalog'
import { taskItemRuleText, type TaskItem } from '@/playback/delivery/taskItem'

export function itemMetaText(item: TaskItem): string {
  const type = t(item.type === 'video' ? 'td.typeVideo' : 'td.typeImage')
  return t('td.itemMeta', { n: item.index, type, rule: taskItemRuleText(item) })
}
