// The weld log as the readers of a report ask it.
import { remember } from '../../../base/kernel/common/remember.ts'
import { type KnownWeld, type Named, weldMatcher, weldPrefixes } from './known-welds.ts'
import { type PlaceIndex, placeIndex } from './places.ts'

export interface Log {
  index: PlaceIndex
  /** The letters that its weld numbers begin with */
  prefixes: ReadonlySet<string>
  /** Whether it has a weld of that number there. */
  has: (token: string, near: readonly string[]) => boolean
  /** The same with its own letters. */
  writes: (token: string, near: readonly string[]) => boolean
  /** Whether it has such a weld anywhere. */
  hasNumber: (token: string) => boolean
  find: (named: readonly Named[]) => (KnownWeld | undefined)[]
  match: ReturnType<typeof weldMatcher>
}

const logs = new WeakMap<readonly KnownWeld[], Log>()

/** Reports are read one after the other by the same list of welds, which is indexed once. */
export function logOf(known: readonly KnownWeld[]): Log {
  const log = logs.get(known) ?? indexed(known)
  logs.set(known, log)
  return log
}

function indexed(known: readonly KnownWeld[]): Log {
  const index = placeIndex(known)
  const match = weldMatcher(known, index)
  return {
    index,
    prefixes: weldPrefixes(known),
    has: (token, near) => match([{ token, near }])[0]!.weld !== undefined,
    writes: match.isWritten,
    hasNumber: remember(match.isNumber),
    find: named => match(named).map(({ weld }) => weld),
    match,
  }
}
