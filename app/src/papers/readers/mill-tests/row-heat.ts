// Finds the heat that a table's row belongs to: by its number, or by the plate, lot or coil that another
// table gives for it.

import { specsIn } from '../../../trade/steel-names.ts'
import { fold } from '../cell-kinds.ts'
import type { LayoutToken } from './cell-words.ts'
import { colFor, type TableColumn } from './columns.ts'
import { isHeatLike, numOf } from './values.ts'

/** The nearest: the end of a long description can reach under the column of heats too. */
export function heatUnderItsColumn(tokens: LayoutToken[], columns: TableColumn[]): LayoutToken | undefined {
  const column = columns.find(({ key }) => key === 'heat')
  if (!column) return undefined
  const distance = ({ x0, x1 }: LayoutToken) => Math.abs(x0 + x1 - column.x0 - column.x1)
  const heats = tokens.filter(token => isHeatLike(token.s) && colFor(columns, token) === column && !isGrade(token))
  const heat = heats.sort((a, b) => distance(a) - distance(b))[0]
  return heat && WITH_BLANK.test(heat.cell.s) ? { ...heat, s: heat.cell.s } : heat
}

/** "E 44187" */
const WITH_BLANK = /^[A-Z]{1,2} \d{4,6}$/

/** The X52 of "API 5L X52" */
const isGrade = ({ s, cell }: LayoutToken) => specsIn(cell.s).some(spec => spec.endsWith(` ${s.toUpperCase()}`))

/** Where the header is set off from its column, a code with letters before at least two values is the heat. */
export function heatBesideItsColumn(tokens: LayoutToken[]): LayoutToken | undefined {
  const heat = tokens.find(token => isHeatLike(token.s) && !/^\d+$/.test(token.s))
  return tokens.filter(token => token !== heat && numOf(token.s) !== undefined).length > 1 ? heat : undefined
}

/** Heats by what else names a row: "PLATE T51190". Empty where several heats have it. */
export type HeatsByPiece = Map<string, string>

const PIECE =
  /^(?:(?:item|blech|rohr|probe|essai|prova|ensayo|prueba|próbk[ai]|tôle|chapa|lamiera|tub[eo]|boru|plate|lot|coil|pipe|piece|pc|slab|sample|specimen|test|lab|serial|sr|sl|s|line|mark|bundle|batch|product|tube|roll|pos|position|tag)(?![a-z])[ ./-]*)*(?:no|nr|number|#|id|code)?[ .:]*$/i

/** What names the pieces of a row, each with the heading of its column. */
export const piecesOn = (tokens: LayoutToken[], columns: TableColumn[]): string[] =>
  tokens.flatMap(token => {
    const column = colFor(columns, token)
    if (!column || !/^(?:\?|desc)$/.test(column.key) || !/\d/.test(token.s) || !PIECE.test(column.label)) return []
    const heading = fold(column.label.replace(/\b(?:no|nr|number|id|code)\b|[^a-z ]/gi, ' ')).toUpperCase()
    return `${heading} ${token.s.toUpperCase()}`
  })
