import type { Tone } from '@/ui/tone'
import type { RejectedTarget, TargetCategory } from './batchTargets'

/** In the order in which they matter. */
export const CATEGORIES = {
  abnormal: { label: 'batch.catAbnormal', tone: 'danger' },
  conflict: { label: 'batch.catConflict', tone: 'warning' },
  offline: { label: 'batch.catOffline', tone: 'neutral' },
  normal: { label: 'batch.catNormal', tone: 'success' },
} as const satisfies Record<TargetCategory, { label: string; tone: Tone }>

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
