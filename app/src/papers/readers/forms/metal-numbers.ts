// The P-numbers of the base metals and the F-numbers of the filler metals that a procedure qualifies.

import { bareList, numList } from '../../../trade/written-values.ts'
import { type Form, rowsOf, together, type Wording } from './fields.ts'
import { withoutMaterials } from './material-spec.ts'

const P_NUMBER: readonly Wording[] = [['p-no', 'base metal material qualified']]
const F_NUMBER: readonly Wording[] = [['f-no', 'filler metal electrode qualified']]

/** "P-No. / Gr." */
const WITH_GROUP = /(?<=\bP-?\s?No\.?)\s*\/\s*(?:group|grp|gr)\b\.?(?:\s*no\b\.?)?/gi
/** The group numbers stand between the P-numbers. */
const GROUP = /\b(?:group|grp|gr)\b\.?\s*(?:nos?\.?)?\s*:?\s*\d(?:\s*(?:,|&|\/|or|and)\s*\d(?!\w))*/gi

export function pNumbers(form: Form, lines: string[]): string {
  const numbersIn = (text: string) => numList(withoutMaterials(text.replace(WITH_GROUP, '').replace(GROUP, ' ')), 'P')
  const labelled = together(rowsOf(form, P_NUMBER)).map(cells => `P-No. ${cells[0]}`)
  const start = lines.findIndex(line => /base\s+metals?|QW-403|base\s+material/i.test(line))
  return (
    numbersIn(labelled.join('; ')) ||
    numbersIn((start < 0 ? lines : lines.slice(start, start + 8)).join('\n')) ||
    numbersIn(lines.filter(line => /P[- ]?No/i.test(line)).join('\n'))
  )
}

const startsWithNumber = (cell: string) => /^\W*F?[ -]?(?:No\.?\s*)?\d{1,2}(?![\d./])/i.test(cell)

export function fNumbers(form: Form, lines: string[]): string {
  // "Filler No. (F): 6"
  const inBrackets = rowsOf(form, [['filler no', 'metal']]).filter(({ field }) => /\(F\)/.test(field.remark))
  const rows = [...rowsOf(form, F_NUMBER), ...inBrackets].filter(({ cells }) => startsWithNumber(cells[0]!))
  const cells = together(rows).flatMap(row => {
    const end = row.findIndex(cell => !startsWithNumber(cell))
    return end < 0 ? row : row.slice(0, end)
  })
  // Classifications and remarks between the numbers hold digits of their own: "6 (ER70S-2)".
  const labelled = bareList(cells.join(' ').replace(/\([^()]*\)|\bE[RC]?\d\S*/g, ' '))
  const fahrenheit = /(?<!\w)F(?=[\s:]+-?\d)/gi
  return labelled || numList(lines.join('\n').replace(fahrenheit, ' '), 'F')
}
