/**
 * What hangs together, as groups of places among `count` things. `near` answers all that may touch one, and more;
 * `touch` is asked only for those that are in no group yet.
 */
export function hangingTogether(
  count: number,
  near: (at: number) => Iterable<number>,
  touch: (at: number, other: number) => boolean,
): number[][] {
  const groups: number[][] = []
  const taken = new Uint8Array(count)
  for (let first = 0; first < count; first++) {
    if (taken[first]) continue
    const group = [first]
    taken[first] = 1
    for (const at of group)
      for (const other of near(at)) {
        if (taken[other] || !touch(at, other)) continue
        taken[other] = 1
        group.push(other)
      }
    groups.push(group)
  }
  return groups
}
