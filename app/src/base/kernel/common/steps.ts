// Long work in steps: it yields every millisecond or two, where a window may pause it to serve its user.

export type Steps<Result> = Generator<void, Result>

/** Without pauses. */
export function atOnce<Result>(steps: Steps<Result>): Result {
  let step = steps.next()
  while (!step.done) step = steps.next()
  return step.value
}

/** A list in parts that each take a millisecond or two. */
export function* inParts<Item>(list: readonly Item[]): Generator<Item[]> {
  for (let start = 0; start < list.length; start += 1000) yield list.slice(start, start + 1000)
}
