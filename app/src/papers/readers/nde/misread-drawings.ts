// Scanning reads ISO-23 as 1SO-23 or 150-23. Without the drawing, a weld number that several drawings have names none.
import type { PageLayout } from '../document.ts'
import type { KnownWeld } from './known-welds.ts'

const LIKE: Record<string, string> = { I: '1', L: '1', O: '0', Q: '0', S: '5', B: '8' }

const look = (drawing: string): string => drawing.toUpperCase().replace(/[ILOQSB]/g, sign => LIKE[sign]!)

/** What a scan says, with each number that looks like one drawing of the project, and like no other, written as it is there. */
export function withKnownDrawings(
  text: unknown,
  layout: PageLayout | null | undefined,
  known: readonly KnownWeld[],
): { text: unknown; layout?: PageLayout | null } {
  if (!layout?.some(({ ocr }) => ocr)) return { text, layout }
  const drawings = Map.groupBy(new Set(known.flatMap(({ drawing }) => drawing || [])), look)
  const mended = (line: string) =>
    line.replace(/\w[\w./-]{2,}\w/g, word => {
      const [alike, ...others] = /\D/.test(word) ? (drawings.get(look(word)) ?? []) : []
      return alike && others.length === 0 ? alike : word
    })
  return {
    text: mended(String(text ?? '')),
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
