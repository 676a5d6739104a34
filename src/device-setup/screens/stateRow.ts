import type { Line } from '@/ui/UiLines.vue'

/** A fact that is either well or the reason for some trouble. */
export const stateRow = (label: string, isWell: boolean, well: string, trouble: string): Line =>
  isWell ? { label, value: well, tone: 'success' } : { label, value: trouble, tone: 'warning' }
