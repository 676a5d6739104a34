interface Point {
  clientX: number
  clientY: number
}

/** What a finger that went from one point to another does to a row: shows its action, hides it, or neither. */
export function rowSwipe(from: Point, to: Point): 'reveal' | 'hide' | null {
  const dx = to.clientX - from.clientX
  const dy = to.clientY - from.clientY
  if (Math.abs(dx) < 48 || Math.abs(dx) < 1.3 * Math.abs(dy)) return null
  return dx < 0 ? 'reveal' : 'hide'
}
