import type { Translate } from '@/core/messages/catalog'
import { taskItemRuleText, type TaskItem } from '@/playback/delivery/taskItem'

export function itemMetaText(translate: Translate, item: TaskItem): string {
  const type = translate(item.type === 'video' ? 'td.typeVideo' : 'td.typeImage')
  return translate('td.itemMeta', { n: item.index, type, rule: taskItemRuleText(translate, item) })
}
