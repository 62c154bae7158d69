// Tells when a report is on a drawing that the project does not have: its weld 14 is then not the project's FW-14.
import { weldKey } from '../../../trade/weld-key.ts'
import { labelled, lines } from '../labelled-values.ts'
import type { LayoutTable } from '../layout-tables.ts'
import type { KnownWeld } from './known-welds.ts'
import { drawingKey } from './name-words.ts'
import { drawingColumn, weldColumn } from './result-columns.ts'
import { logOf } from './weld-log.ts'

const LABEL =
  /\b(?:drawing|dwg|isometric)\b\.?(?:\s?(?:no\b\.?|number\b|#))?|\biso\b\.?\s?(?:no\b\.?|number\b|#|(?=:))/i
const DRAWING = /^(?=\S*\d)[a-z\d][\w"'./-]{3,}/i

/** As written behind its label. */
const drawingNamed = (text: unknown): string => labelled(text, LABEL, DRAWING)

/** The drawing that it names; empty when some drawing of the project stands in it, or that of a weld found is much alike. */
export function otherDrawing(
  text: unknown,
  tables: readonly LayoutTable[],
  known: readonly KnownWeld[],
  found: readonly { drawing: string }[],
): string {
  const named = drawingNamed(text) || inTables(tables)
  // A form may stand beside the table: "Drawing   SV12".
  const isWeld = known.some(({ weldNo }) => weldKey(weldNo) === weldKey(named))
  if (!named || isWeld || found.some(({ drawing }) => isAlike(named, drawing))) return ''
  const { index } = logOf(known)
  const isNamed = (line: string) => index.mentions(line).some(({ places }) => places.size > 0)
  return index.named(named).places.size > 0 || lines(text).some(isNamed) ? '' : named
}

function inTables(tables: readonly LayoutTable[]): string {
  for (const { headers, rows } of tables) {
    const weld = weldColumn(headers)
    const drawing = weld < 0 ? -1 : drawingColumn(headers, weld)
    const named = rows.map(cells => DRAWING.exec(cells[drawing] ?? '')?.[0]).find(Boolean)
    if (named) return named
  }
  return ''
}

/** Offices shorten their drawings' numbers: "3001 Sh. 2" is of P-3001-A1. A log without drawings tells nothing. */
const isAlike = (named: string, drawing: string): boolean =>
  drawing === '' ||
  withoutZeros(named) === withoutZeros(drawing) ||
  (named.match(/\d{3,}/g) ?? []).some(number => drawing.match(/\d+/g)?.includes(number))

/** "ISO-1" is ISO-001. */
const withoutZeros = (drawing: string): string => drawingKey(drawing).replace(/\b0+(?=\d)/g, '')
