// Work that takes turns: one piece after the other, or so many at a time.

/** In the order in which they are asked for. One that fails ends none of the others. */
export function inTurns(): <Result>(work: () => Promise<Result>) => Promise<Result> {
  let last: Promise<unknown> = Promise.resolve()
  return work => {
    const next = last.then(work, work)
    last = next.catch(() => {})
    return next
  }
}

/** So many at a time, in the order in which they are asked for. */
export function inLanes(count: number): <Result>(work: () => Promise<Result>) => Promise<Result> {
  let free = count
  const waiting: (() => void)[] = []
  return async work => {
    if (free > 0) free--
    else await new Promise<void>(resolve => waiting.push(resolve))
    try {
      return await work()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else free++
    }
  }
}

/** Works on `count` items at a time, and answers the results in their order. After a failure no other is begun. */
export async function sideBySide<Item, Result>(
  count: number,
  items: readonly Item[],
  work: (item: Item, at: number) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = []
  let next = 0
  const lane = async () => {
    while (next < items.length) {
      const at = next++
      try {
        results[at] = await work(items[at]!, at)
      } catch (failure) {
        next = items.length
        throw failure
      }
    }
  }
  await Promise.all(Array.from({ length: count }, lane))
  return results
}
