/** Whole cents: to the nearest, halves away from zero. */
export function divRound(cents: number, by: number): number {
  const rounded = Math.round(Math.abs(cents) / by)
  return cents < 0 ? -rounded : rounded
}
