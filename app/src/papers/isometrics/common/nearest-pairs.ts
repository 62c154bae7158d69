/** Pairs up what lies together, the nearest first, each once. `apart` answers nothing where two are no pair. */
export function nearestPairs<One, Other>(
  some: readonly One[],
  others: readonly Other[],
  apart: (one: One, other: Other) => number | undefined,
): [One, Other][] {
  const all = some.flatMap(one =>
    others.flatMap(other => {
      const d = apart(one, other)
      return d === undefined ? [] : { one, other, d }
    }),
  )
  const taken = new Set<unknown>()
  return all
    .sort((a, b) => a.d - b.d)
    .flatMap(({ one, other }): [One, Other][] => {
      if (taken.has(one) || taken.has(other)) return []
      taken.add(one).add(other)
      return [[one, other]]
    })
}
