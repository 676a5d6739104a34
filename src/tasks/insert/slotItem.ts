/** One thing that a task plays, or is about to play. */
export interface SlotItem {
  key: number | string
  title: string
  /** A picture; of what a task plays already, the medium itself. */
  thumb: string
  video: boolean
  /** How long or how often it plays. */
  meta: string
}
