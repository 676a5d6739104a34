import { h } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { askInSheet } from '@/ui/sheets/askInSheet'
import { adOnCanvasBefore } from '../canvas/canvasBefore'
import { findNewerWork } from './newerWork'
import NewerWorkSheet from './NewerWorkSheet.vue'

interface Known {
  /** A newer version that the merchant has seen and does not mean: without one, that on the canvas they come from. */
  knownId?: number
  /** They would be afraid to lose what they changed. */
  hasChanges?: boolean
}

/** Undefined when the merchant decides nothing. */
export const askForVersion = (newer: Ad, hasChanges = false) =>
  askInSheet<'newer' | 'own'>((sheet, onChoose) =>
    h(NewerWorkSheet, { ...sheet, work: newer, hasChanges, onChoose }),
  )

/**
 * For whoever may be at work on an old version unawares. The result asks, where somebody has saved a newer one, with
 * which to go on: that one, their own (also where there is no newer one), or null when they decide nothing.
 */
export function versionChoice({ knownId, hasChanges = false }: Known = {}) {
  /** `ownId` is the version that they are at work on, where that follows the one named `id`. */
  return async (id: number, ownId = id): Promise<Ad | 'own' | null> => {
    const newer = await findNewerWork(id, knownId ?? (adOnCanvasBefore() || undefined))
    if (!newer || newer.id === ownId) return 'own'
    const chosen = await askForVersion(newer, hasChanges)
    // Nobody is asked about the same version twice.
    if (chosen === 'own') knownId = newer.id
    return chosen === 'newer' ? newer : (chosen ?? null)
  }
}
