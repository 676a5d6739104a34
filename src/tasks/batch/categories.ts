import type { WallLight } from '@/devices/DisplayWall.vue'
import type { Tone } from '@/ui/tone'
import type { RejectedTarget, TargetCategory } from './batchTargets'

interface Category {
  label: string
  tone: Tone
  light: WallLight
  /** The merchant has to do something before anything can be published. */
  isOpen: boolean
}

/** In the order in which they matter. */
export const CATEGORIES: Readonly<Record<TargetCategory, Category>> = {
  abnormal: { label: 'batch.catAbnormal', tone: 'danger', light: 'danger', isOpen: true },
  conflict: { label: 'batch.catConflict', tone: 'warning', light: 'warning', isOpen: true },
  offline: { label: 'batch.catOffline', tone: 'neutral', light: 'expected', isOpen: false },
  normal: { label: 'batch.catNormal', tone: 'success', light: 'on', isOpen: false },
}

/** Why the service refused a display that is still in the batch. */
export function rejectionKey(status: RejectedTarget['status']): string {
  switch (status) {
    case 'plan_changed':
      return 'batch.reasonPlanChanged'
    case 'resolution_required':
      return 'batch.reasonResolution'
    default:
      return 'batch.reasonCollateral'
  }
}
