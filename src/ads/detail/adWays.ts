import type { Ad } from '@/core/api/adRecord'
import { currentCreation, isCurrentRecord } from '../adContent'
import { adPlayback } from '../adPlayback'
import { canOpenInCanvas } from '../canvas/canvasPictures'

interface EditWay {
  text: 'adDetail.editAd' | 'adDetail.replaceWork' | 'adDetail.regenerate'
  to: { path: string; query: Record<string, string> }
}

/** Where a merchant goes on with a work, by how it was made. Null for one that can only be used as it is. */
export function editWay(work: Ad): EditWay | null {
  const id = String(work.id)
  if (canOpenInCanvas(work)) {
    return { text: 'adDetail.editAd', to: { path: '/create/canvas', query: { adId: id } } }
  }
  if (work.adType === 'upload') {
    return { text: 'adDetail.replaceWork', to: { path: '/create/upload', query: { replace: id } } }
  }
  const to = creationRoute(work)
  return to && { text: 'adDetail.regenerate', to }
}

/** The page that made the work, with what was asked of it. */
export function creationRoute(work: Ad): EditWay['to'] | null {
  const creation = currentCreation(work)
  if (!creation) return null
  const path = creation.method === 'template' ? '/create/template' : '/create/ai'
  return { path, query: { adId: String(work.id) } }
}

/** Where the service sums up, the task of each display is stopped by itself. */
export function canTakeOffline(work: Ad): boolean {
  return work.status === 'published' && !adPlayback(work)
}

const CAN_PLAY_AGAIN = ['draft', 'approved', 'offline', 'expired']

export function canSetPlayback(work: Ad): boolean {
  return (
    isCurrentRecord(work) ||
    CAN_PLAY_AGAIN.includes(work.status ?? '') ||
    (work.status === 'published' && adPlayback(work) !== null)
  )
}
