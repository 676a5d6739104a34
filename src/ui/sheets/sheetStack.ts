/** The shown sheets of the whole program, in the order they were shown. Only the last one takes keys. */
export const sheetStack: PropertyKey[] = []

export function pushSheet(id: PropertyKey): void {
  removeSheet(id)
  sheetStack.push(id)
}

/** Tells whether the sheet was the top one. */
export function removeSheet(id: PropertyKey): boolean {
  const wasTop = isTopSheet(id)
  const index = sheetStack.indexOf(id)
  if (index >= 0) sheetStack.splice(index, 1)
  return wasTop
}

export function isTopSheet(id: PropertyKey): boolean {
  return sheetStack.length > 0 && sheetStack.at(-1) === id
}
