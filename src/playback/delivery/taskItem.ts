import { t } from '@/core/messages/catalog'

/** One picture or film of a task. */
export interface TaskItem {
  /** From 1. */
  index: number
  type: 'image' | 'video'
  url: string
  assetIds: readonly number[]
  title?: string
  /** Of a video: how many times it plays before the next item. */
  plays?: number
  /** Of a picture: seconds. */
  duration?: number
  /** Items of the same group came from one ad and are deleted together. */
  group?: string
}

export function taskItemTitle({ title, type, index }: TaskItem): string {
  return title || t(type === 'video' ? 'td.itemVideo' : 'td.itemImage', { n: index })
}

export function taskItemRuleText({ type, plays, duration }: TaskItem): string {
  if (type !== 'video') return t('td.seconds', { n: duration || 10 })
  const n = plays || 1
  return t('td.playsSwitch', { n }, n)
}
