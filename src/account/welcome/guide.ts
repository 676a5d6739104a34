export const LAST_SLIDE = 3

export type Motion = 'forward' | 'back'

export interface GuidePlace {
  slide: number
  /** The slides seen before this one, the latest last. */
  trail: readonly number[]
}

export function isSlide(value: unknown): value is number {
  return typeof value === 'number' && Number.isInteger(value) && value >= 1 && value <= LAST_SLIDE
}

export function readSlide(query: unknown): number {
  const slide = typeof query === 'string' ? Number(query) : NaN
  return isSlide(slide) ? slide : 1
}

export function readTrail(stored: unknown): number[] {
  return Array.isArray(stored) ? stored.filter(isSlide) : []
}

/** The slide seen before this one, which may be a later one; without any, the one in front of it. */
export function placeBefore({ slide, trail }: GuidePlace): GuidePlace {
  const seen = trail.findLastIndex((earlier) => earlier !== slide)
  return seen < 0 ? { slide: slide - 1, trail: [] } : { slide: trail[seen] ?? 1, trail: trail.slice(0, seen) }
}

/** How many slides a drag over the picture moves on: a drag to the left goes forward in every language. */
export function swipedSlides(dx: number, dy: number): -1 | 0 | 1 {
  if (Math.abs(dx) <= 50 || Math.abs(dx) <= 1.5 * Math.abs(dy)) return 0
  return dx < 0 ? 1 : -1
}
