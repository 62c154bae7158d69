// Closes a reader's result: which values were read, and whether there was any.
import type { ReaderResult } from './document.ts'

type Read<Mark extends string> = Record<Mark, string | readonly unknown[]>

/** A text or list counts as read when it is not empty. */
export function marksOf<Mark extends string>(values: Read<Mark>, marks: readonly Mark[]): Record<Mark, boolean> {
  return Object.fromEntries(marks.map(mark => [mark, values[mark].length > 0])) as Record<Mark, boolean>
}

export function withFound<Values extends Read<Mark>, Mark extends string>(
  values: Values,
  marks: readonly Mark[],
): Values & ReaderResult<Mark> {
  const found = marksOf(values, marks)
  return { ...values, found, empty: !marks.some(mark => found[mark]) }
}

/** The values that somebody has to type. */
export const missingIn = (found: Readonly<Record<string, boolean>>): Set<string> =>
  new Set(Object.keys(found).filter(key => !found[key]))
