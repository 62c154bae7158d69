// A project's own records, and groups as `Map.groupBy` makes them, filled item by item: in steps, or where an item
// belongs to several groups.

export function addTo<Key, Item>(groups: Map<Key, Item[]>, key: Key, item: Item): void {
  const group = groups.get(key)
  if (group) group.push(item)
  else groups.set(key, [item])
}

export const ofProject = <Item extends { projectId?: string }>(list: readonly Item[], projectId: string): Item[] =>
  list.filter(item => item.projectId === projectId)
