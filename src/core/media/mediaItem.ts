/** One medium to show. Readers of a work know its kind and address alone. */
export interface MediaItem {
  type: 'image' | 'video'
  url: string
  /** Pixels. */
  width?: number
  height?: number
  /** Seconds, of a video. */
  duration?: number
}
