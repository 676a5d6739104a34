/** How a work of this ratio lies; nothing for a square and for what is no ratio. */
export function ratioOrientation(ratio: string | undefined): 'landscape' | 'portrait' | '' {
  const [, width = 0, height = 0] = /^(\d+(?:\.\d+)?):(\d+(?:\.\d+)?)$/.exec(ratio ?? '')?.map(Number) ?? []
  if (width === height) return ''
  return width > height ? 'landscape' : 'portrait'
}
