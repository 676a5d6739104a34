import { deviceName, type Device } from '@/core/api/devices'
import { formatDateTime, type TimeValue } from '@/core/format/time'
import type { Translate } from '../delivery/deliveryTexts'
import { isOpenEndTime } from '../schedule/schedule'
import type { ImpactDevice } from './impactView'
import type { InsertPlan, TaskPlan } from './plans'

const DAY = { month: '2-digit', day: '2-digit' } as const
const MOMENT = { ...DAY, hour: '2-digit', minute: '2-digit' } as const

export const dayText = (time: TimeValue) => formatDateTime(time, DAY)
export const momentText = (time: TimeValue) => formatDateTime(time, MOMENT)
export const joined = (...texts: (string | false | undefined)[]) => texts.filter(Boolean).join(' · ')

export function isOpenEnd(time: string | undefined): boolean {
  return !time || isOpenEndTime(time)
}

export interface Span {
  start: string
  end?: string
}

/** When a new task plays: queued, it waits for the others to end. */
export function planSpan(plan: TaskPlan, mode: string): Span {
  return mode === 'queue' && plan.conflicts.length && plan.queueStartAt
    ? { start: plan.queueStartAt, end: plan.queueEndAt }
    : { start: plan.startAt, end: plan.endAt }
}

export function impactSpanText(translate: Translate, start: string, end?: string): string {
  return isOpenEnd(end)
    ? translate('play.ciFrom', { start: momentText(start) })
    : spanText(translate, start, end)
}

/** The same within a sentence. */
export function spanWithinText(translate: Translate, start: string, end?: string): string {
  return isOpenEnd(end)
    ? translate('play.ciFromWithin', { start: momentText(start) })
    : spanText(translate, start, end)
}

/** With its end, also where that stands for "until stopped". */
export function spanText(translate: Translate, start: TimeValue, end: TimeValue): string {
  return translate('play.ciSpan', { start: momentText(start), end: momentText(end) })
}

const MODE_LABELS = new Map([
  ['temporary', 'play.mTemporary'],
  ['queue', 'play.mQueue'],
  ['replace', 'play.mReplace'],
  ['add', 'play.mAdd'],
  ['swap', 'play.mSwap'],
  ['restore', 'play.mRestore'],
  ['mixed', 'play.mMixed'],
])

export function conflictModeLabel(translate: Translate, mode: string): string {
  return translate(MODE_LABELS.get(mode) ?? 'play.mNormal')
}

const HANGING = { landscape: 'play.ciLandscape', portrait: 'play.ciPortrait' } as const

export function impactDevice(translate: Translate, device: Device, storeName = ''): ImpactDevice {
  const { id, uniqueCode, orientation } = device
  const online = device.status === 'online'
  const hanging = orientation && HANGING[orientation]
  return {
    id,
    name: deviceName(device),
    online,
    meta: joined(storeName, uniqueCode, hanging && translate(hanging)),
    note: online ? undefined : translate('play.ciOffline'),
  }
}

/** What stands for each asset of a task, which have no names: pictures and films count apart. */
export function insertAssetLabels(translate: Translate, { assets }: Pick<InsertPlan, 'assets'>): string[] {
  const counts = { image: 0, video: 0 }
  return assets.map(({ type }) =>
    type === 'video'
      ? translate('play.ciVideoN', { n: ++counts.video })
      : translate('play.ciImageN', { n: ++counts.image }),
  )
}
