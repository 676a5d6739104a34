/** Groups in the order in which their ids first occur, each with its items in the list's order. */
export function groupItemsBy<Item, Id>(
  list: readonly Item[],
  idOf: (item: Item) => Id,
): { id: Id; items: Item[] }[] {
  const groups = new Map<Id, Item[]>()
  for (const item of list) {
    const id = idOf(item)
    const items = groups.get(id)
    if (items) items.push(item)
    else groups.set(id, [item])
  }
  return [...groups].map(([id, items]) => ({ id, items }))
}
