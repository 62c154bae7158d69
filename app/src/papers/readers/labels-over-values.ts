// The text of a Word table has each cell on its line: all labels of a row, then as many values.

const MOST_COLUMNS = 12

/** How many labels stand together around a line, which is the last of them, and how many values follow. */
export function labelsAround(
  line: number,
  isLabel: (line: number) => boolean,
  isValue: (line: number) => boolean,
): { labels: number; last: number; values: number } {
  let [first, last] = [line, line]
  while (line - first < MOST_COLUMNS && isLabel(first - 1)) first--
  while (last - line < MOST_COLUMNS && isLabel(last + 1)) last++
  const labels = last - first + 1
  let values = 0
  while (values <= labels && isValue(last + 1 + values)) values++
  return { labels, last, values }
}
