export type Orientation = 'portrait' | 'landscape'

/** Width over height of a ratio such as "16:9"; 0 for what is none. */
export function ratioShape(ratio: string | null | undefined): number {
  const [, width = 0, height = 0] = /^(\d+(?:\.\d+)?):(\d+(?:\.\d+)?)$/.exec(ratio ?? '')?.map(Number) ?? []
  return height && width / height
}

/** How a work of this ratio lies; nothing for a square and for what is no ratio. */
export function ratioOrientation(ratio: string | null | undefined): Orientation | '' {
  const shape = ratioShape(ratio)
  if (!shape || shape === 1) return ''
  return shape > 1 ? 'landscape' : 'portrait'
}
