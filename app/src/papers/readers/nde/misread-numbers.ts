// Scanning reads ISO-23 as 1SO-23 or 150-23, and FW-10 as FW-1O: what the project knows tells which it is. A tick, which
// is no letter, becomes a "<".
import type { PageLayout } from '../document.ts'
import { knownNames } from '../scan-errors.ts'
import type { KnownWeld } from './known-welds.ts'

/** What a scan says, with each number that looks like one drawing or weld of the project written as it is there. */
export function withKnownNumbers(
  text: string,
  layout: PageLayout | null | undefined,
  known: readonly KnownWeld[],
): { text: string; layout?: PageLayout | null | undefined } {
  if (!layout?.some(({ ocr }) => ocr)) return { text, layout }
  const asKnown = knownNames(known.flatMap(({ drawing, weldNo }) => [drawing, weldNo]))
  const mended = (line: string) =>
    line
      .replace(/(?<=^|\s{2})<(?=$|\s{2})/gm, '✓')
      .replace(/\w[\w./-]{2,}\w/g, word => (/\D/.test(word) ? asKnown(word) : word))
  return {
    text: mended(text),
    layout: layout.map(page => ({
      ...page,
      lines: page.lines.map(line => ({
        ...line,
        text: mended(line.text),
        cells: line.cells?.map(cell => ({ ...cell, s: mended(cell.s) })),
      })),
    })),
  }
}
