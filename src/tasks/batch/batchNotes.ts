import type { Ad } from '@/core/api/adRecord'
import { ratioOrientation } from '@/core/media/orientation'
import { t } from '@/core/messages/catalog'
import type { BatchDisplay } from './useBatchDisplays'

type Displays = readonly Pick<BatchDisplay, 'storeId' | 'orientation'>[]

/** The service publishes copies of works that belong to another store than a display does. */
export function copyNote(works: readonly Ad[], displays: Displays): string {
  const isCopied = works.some(({ storeId }) => storeId && displays.some((one) => one.storeId !== storeId))
  return isCopied ? t('batch.copyNote') : ''
}

export function fitNote(works: readonly Ad[], displays: Displays): string {
  const isBarred = works.some(({ aspectRatio }) => {
    const lies = ratioOrientation(aspectRatio)
    return lies && displays.some(({ orientation }) => orientation && orientation !== lies)
  })
  return isBarred ? t('batch.fitNote') : ''
}
