// The P-numbers of the base metals and the F-numbers of the filler metals that a procedure qualifies.

import { pNosOfMetals } from '../../../trade/p-numbers.ts'
import { bareList, numList } from '../../../trade/written-values.ts'
import { type Form, rowsOf, together, type Wording } from './fields.ts'
import { withoutMaterials } from './material-spec.ts'
import { processTables } from './process-table.ts'

const P_NUMBER: readonly Wording[] = [['p-no', 'base metal material qualified']]
const STEEL: readonly Wording[] = [['base metal'], ['material group'], ['material']]
const F_NUMBER: readonly Wording[] = [['f-no', 'filler metal electrode qualified']]

/** "P-No. / Gr." */
const WITH_GROUP = /(?<=\bP-?\s?No\.?)\s*\/\s*(?:group|grp|gr)\b\.?(?:\s*no\b\.?)?/gi
/** The group numbers stand between the P-numbers. */
const GROUP = /\b(?:group|grp|gr)\b\.?\s*(?:nos?\.?)?\s*:?\s*\d(?:\s*(?:,|&|\/|or|and)\s*\d(?!\w))*/gi

/** "P-No./Group No.   8/1 to 8/1", "P-No. 8/1 to P-No. 8/1" */
const WITH_GROUPS = /\b(\d{1,2}[A-H]?)\/[1-4] to ((?:P-?\s?No\.?\s*)?\d{1,2}[A-H]?)\/[1-4](?!\d)/gi
const withoutGroups = (text: string): string => text.replace(WITH_GROUPS, '$1 to $2').replace(GROUP, ' ')

export function pNumbers(form: Form, lines: string[]): string {
  const numbersIn = (text: string) => numList(withoutMaterials(withoutGroups(text.replace(WITH_GROUP, ''))), 'P')
  const labelled = together(rowsOf(form, P_NUMBER)).map(cells => `P-No. ${cells[0]}`)
  const start = lines.findIndex(line => /base\s+metals?|QW-403|base\s+material/i.test(line))
  return (
    pairs(lines) ||
    numbersIn(labelled.join('; ')) ||
    numbersIn((start < 0 ? lines : lines.slice(start, start + 8)).join('\n')) ||
    numbersIn(lines.filter(line => /P[- ]?No/i.test(line)).join('\n')) ||
    steelsOf(form)
  )
}

/** European forms name the steel, or its group of ISO 15608: "P265GH / Gruppe 1.1". The checks know their P-Nos. */
const steelsOf = (form: Form): string => {
  const parts = together(rowsOf(form, STEEL)).flatMap(cells => cells.flatMap(cell => cell.split(/ ?[/,;] ?/)))
  return [...new Set(parts.filter(part => !AMERICAN.test(part) && pNosOfMetals(part).length > 0))].join(', ')
}

/** Such a form that names no P-No is left to its reader. */
const AMERICAN = /\bS?A[- ]?\d{2,3}\b|\bAPI\b/i

const PAIR =
  /\bP[- ]?Nos?\.?[\s:]*(\d{1,2}[A-H]?)\s+to\s+(?:P[- ]?Nos?\.?[\s:]*)?(\d{1,2}[A-H]?(?:(?:,\s*|\s+)(?:or\s+|and\s+)?\d{1,2}[A-H]?(?!\w))*)/i

/** "P-No. 8 to P-No. 1" qualifies no weld between two metals of P-No. 8: a register keeps it as "8 to 1". */
function pairs(lines: string[]): string {
  const named = lines.map(line => PAIR.exec(withoutMaterials(withoutGroups(line)))).find(found => found !== null)
  const [, one = '', others = ''] = named ?? []
  return bareList(others)
    .split(', ')
    .flatMap(other => (other ? (other.toUpperCase() === one.toUpperCase() ? one : `${one} to ${other}`) : []))
    .join(', ')
    .toUpperCase()
    .replaceAll(' TO ', ' to ')
}

const PROCESS = /(?<!\w)(?:[GS]MAW|GTAW|FCAW|[SP]AW)(?:: ?|(?!\w))/g

const startsWithNumber = (cell: string) => /^\W*F?[ -]?(?:No\.?\s*)?\d{1,2}(?![\d./])/i.test(cell)

export function fNumbers(form: Form, lines: string[]): string {
  const inTable = processTables(form).find(table => table.every(({ under }) => startsWithNumber(under(F_NUMBER))))
  if (inTable) return bareList(inTable.map(({ under }) => under(F_NUMBER)).join(', '))
  // "Filler No. (F): 6"
  const inBrackets = rowsOf(form, [['filler no', 'metal']]).filter(({ field }) => /\(F\)/.test(field.remark))
  const rows = [...rowsOf(form, F_NUMBER), ...inBrackets]
    // "F-No. GTAW   6", "F-No.   GTAW: 6, SMAW: 4"
    .map(row => ({ ...row, cells: row.cells.map(cell => cell.replace(PROCESS, '')).filter(Boolean) }))
    .filter(({ cells }) => startsWithNumber(cells[0] ?? ''))
  const cells = together(rows).flatMap(row => {
    const end = row.findIndex(cell => !startsWithNumber(cell))
    return end < 0 ? row : row.slice(0, end)
  })
  // Classifications and remarks between the numbers hold digits of their own: "6 (ER70S-2)".
  const labelled = bareList(cells.join(' ').replace(/\([^()]*\)|\bE[RC]?\d\S*/g, ' '))
  const fahrenheit = /(?<!\w)F(?=[\s:]+-?\d)/gi
  return labelled || numList(lines.join('\n').replace(fahrenheit, ' '), 'F')
}
