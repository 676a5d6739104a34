import { deviceName, type Device } from '@/core/api/devices'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { type Span } from '@/playback/schedule/spanTexts'
import type { ImpactDevice } from './impactView'
import type { InsertPlan, TaskPlan } from './plans'

/** When a new task plays: queued, it waits for the others to end. */
export function planSpan(plan: TaskPlan, mode: string): Span {
  return mode === 'queue' && plan.conflicts.length && plan.queueStartAt
    ? { start: plan.queueStartAt, end: plan.queueEndAt }
    : { start: plan.startAt, end: plan.endAt }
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

export function conflictModeLabel(mode: string): string {
  return t(MODE_LABELS.get(mode) ?? 'play.mNormal')
}

const HANGING = { landscape: 'play.ciLandscape', portrait: 'play.ciPortrait' } as const

export function impactDevice(device: Device, storeName = ''): ImpactDevice {
  const { id, uniqueCode, orientation } = device
  const online = device.status === 'online'
  const hanging = orientation && HANGING[orientation]
  return {
    id,
    name: deviceName(device),
    online,
    meta: joined(storeName, uniqueCode, hanging && t(hanging)),
    note: online ? undefined : t('play.ciOffline'),
  }
}

/** By asset, as the task's own page calls them. */
export type AssetNames = ReadonlyMap<number, string>

/** What stands for each asset of a task. Where names are missing, pictures and films count apart. */
export function insertAssetLabels({ assets }: Pick<InsertPlan, 'assets'>, names: AssetNames): string[] {
  const counts = { image: 0, video: 0 }
  return assets.map(({ id, type }) => {
    const [key, n] = type === 'video' ? ['play.ciVideoN', ++counts.video] : ['play.ciImageN', ++counts.image]
    return names.get(id) ?? t(key, { n })
  })
}
