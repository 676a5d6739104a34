import { canOpenInCanvas } from '@/ads/canvas/canvasPictures'
import { newerOf } from '@/ads/newer/newerWork'
import type { Ad } from '@/core/api/adRecord'
import { listAdVersions } from '@/core/api/ads'
import { within } from '@/core/async/within'
import { keptDrawings, type KeptDrawing } from './keptDrawing'

/** However slow the service is, a canvas opens. */
const VERSIONS_WAIT = 5000

/** What the merchant has left unsaved where a work is opened. */
export interface FoundDrawing {
  drawing: KeptDrawing
  /** It opens by itself. Whoever came for something else is only told of it. */
  isMeant: boolean
  /** The version to open in place of the one that was asked for. */
  newerId?: number
}

/** Of a new work from a template, or from none. `storeId` is 0 for whoever comes for no store in particular. */
export function findNewDrawing(
  userId: number | undefined,
  templateId: number,
  storeId: number,
): FoundDrawing | null {
  const drawings = keptDrawings(userId).filter((one) => !one.adId && one.templateId === templateId)
  const meant = drawings.find((one) => !storeId || one.storeId === storeId)
  const drawing = meant ?? drawings[0]
  return drawing ? { drawing, isMeant: meant !== undefined } : null
}

/** Of an ad, on whichever of its versions. One that was saved elsewhere since goes before what was drawn. */
export async function findDrawingOn(userId: number | undefined, ad: Ad): Promise<FoundDrawing | null> {
  const drawings = keptDrawings(userId).filter(({ adId }) => adId)
  const own = drawings.find(({ adId }) => adId === ad.id)
  if (own && (ad.versionCount ?? 0) <= own.versionCount) return { drawing: own, isMeant: true }
  if (!drawings.length) return null
  const versions = await within(VERSIONS_WAIT, listAdVersions(ad.id)).catch(() => null)
  const { list = [] } = versions?.data ?? {}
  const drawing = own ?? drawings.find(({ adId }) => list.some(({ id }) => id === adId))
  if (!drawing) return null
  const newer = own && newerOf(list, ad.id)
  // A newer brief without media leaves the ad as it is.
  if (newer === null && versions) return { drawing, isMeant: true }
  return { drawing, isMeant: false, newerId: newer && canOpenInCanvas(newer) ? newer.id : 0 }
}
