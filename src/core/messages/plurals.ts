/** Arabic has six forms: zero, one, two, few (3 to 10), many (11 to 99) and other. */
export function arabicPluralRule(count: number, forms: number): number {
  if (forms <= 1) return 0
  if (forms === 2) return count === 1 ? 0 : 1
  return Math.min(arabicForm(Math.abs(count)), forms - 1)
}

function arabicForm(count: number): number {
  if (!Number.isInteger(count)) return 5
  if (count <= 2) return count
  const rest = count % 100
  if (rest >= 3 && rest <= 10) return 3
  return rest >= 11 ? 4 : 5
}

/** The first form for exactly 1, the second for everything else. */
export function twoFormRule(count: number, forms: number): number {
  return forms <= 1 || count === 1 ? 0 : 1
}
