// Closes a reader's result: which values were read, and whether there was any.
import type { ReaderResult } from './document.ts'

/** A text or list counts as read when it is not empty. */
export function withFound<Values extends Record<Mark, string | readonly unknown[]>, Mark extends string>(
  values: Values,
  marks: readonly Mark[],
): Values & ReaderResult<Mark> {
  const found = Object.fromEntries(marks.map(mark => [mark, values[mark].length > 0])) as Record<Mark, boolean>
  return { ...values, found, empty: !marks.some(mark => found[mark]) }
}
