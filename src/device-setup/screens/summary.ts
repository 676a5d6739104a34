import type { Tone } from '@/ui/tone'

/** One fact on a card. */
export interface SummaryRow {
  label: string
  value: string
  tone?: Tone
}

/** A fact that is either well or the reason for some trouble. */
export const stateRow = (label: string, isWell: boolean, well: string, trouble: string): SummaryRow =>
  isWell ? { label, value: well, tone: 'success' } : { label, value: trouble, tone: 'warning' }
