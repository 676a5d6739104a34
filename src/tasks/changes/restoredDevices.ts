import { t } from '@/core/messages/catalog'
import { deliveryOf } from '@/playback/delivery/delivery'
import type { ImpactDevice } from '../impact/impactView'
import type { RestorePlan } from '../impact/plans'
import type { TaskChange } from './taskChange'

/** The displays on which tasks come back, each once, with what the change knows about them. */
export function restoredDevices(
  { items }: Pick<RestorePlan, 'items'>,
  { tasks, affected }: Pick<TaskChange, 'tasks' | 'affected'>,
): ImpactDevice[] {
  const ids = new Set(items.map(({ deviceId }) => deviceId))
  return Array.from(ids, (id) => {
    const isHere = ({ deviceId }: { deviceId: number }) => deviceId === id
    const told = [...tasks, ...affected].filter(isHere).map(deliveryOf).find(Boolean)
    const online = !told || told.deviceOnline === true
    return {
      id,
      name: items.find(isHere)?.deviceName || String(id),
      online,
      meta: tasks.find(isHere)?.storeName ?? '',
      note: online ? undefined : t('play.ciOffline'),
    }
  })
}
