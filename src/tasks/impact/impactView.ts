import type { ConflictMode } from './plans'

export type ImpactMode = 'normal' | ConflictMode | 'add' | 'swap' | 'restore'

/** What a change does to the tasks of the displays concerned, in words that are ready to be shown. */
export interface ImpactView {
  mode: ImpactMode
  title: string
  /** In place of the sheet's usual title. */
  heading?: string
  rows: readonly (readonly [label: string, value: string])[]
  devices: readonly ImpactDevice[]
  changes: readonly ImpactChange[]
  /** How many tasks stay as they are. */
  unaffected: number
  /** What happens when the new playback ends. */
  ending: string
  /** What happens when something fails, in place of what usually does. */
  endingList?: readonly string[]
  notes: readonly string[]
  confirmLabel: string
  /** It takes time from a schedule for good. */
  danger: boolean
  version: string
}

/** What becomes of one existing task. */
export interface ImpactChange {
  key: string
  title: string
  meta: string
  danger: boolean
  effect: string
  before: string
  after: string
  detail: string
  /** What is kept. */
  retention: string
  /** What it plays, when that is what changes. */
  order?: { before: readonly OrderedAd[]; after: readonly OrderedAd[] }
}

export interface OrderedAd {
  title: string
  /** It is not there yet. */
  pending?: boolean
}

export interface ImpactDevice {
  id: number
  name: string
  online: boolean
  meta: string
  /** What being offline means for the change. */
  note?: string
}

export function versionOf({ previewVersion, token }: { previewVersion?: string; token: string }): string {
  return previewVersion || token.slice(0, 8)
}
