import type { Translate } from '@/core/messages/catalog'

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

export function taskItemTitle(translate: Translate, { title, type, index }: TaskItem): string {
  return title || translate(type === 'video' ? 'td.itemVideo' : 'td.itemImage', { n: index })
}

export function taskItemRuleText(translate: Translate, { type, plays, duration }: TaskItem): string {
  if (type !== 'video') return translate('td.seconds', { n: duration || 10 })
  const n = plays || 1
  return translate('td.playsSwitch', { n }, n)
}
