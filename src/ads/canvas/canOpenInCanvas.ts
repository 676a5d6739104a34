import type { Ad } from '@/core/api/adRecord'

/** Whether the canvas can open a work. There is no canvas yet, so works are changed in the other ways. */
export function canOpenInCanvas(_work: Ad): boolean {
  return false
}
