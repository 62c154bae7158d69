// Long work in steps: it yields every millisecond or two, where a window may pause it to serve its user.

export type Steps<Result> = Generator<void, Result>

/** Without pauses. */
export function atOnce<Result>(steps: Steps<Result>): Result {
  let step = steps.next()
  while (!step.done) step = steps.next()
  return step.value
}

/** A list in parts that each take a millisecond or two. */
export function* inParts<Item>(list: Iterable<Item>, size = 1000): Generator<Item[]> {
  let part: Item[] = []
  for (const item of list) {
    part.push(item)
    if (part.length < size) continue
    yield part
    part = []
  }
  if (part.length > 0) yield part
}
