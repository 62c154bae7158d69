// Gives each row of a welder register its welder, where he stands once for all his processes.
import { fold } from '../cell-kinds.ts'
import { inEnglish } from './headings.ts'

const STAMP = /\b(?:stamp|stencil|symbol|id)\b|\bwelder (?:no|#)|^identification\b/i
const NAME = /\bname\b|^welder$/i

/** `rows` as they are, but for those that have a process and neither a stamp nor a name. */
export function withWelders(headers: readonly string[], rows: unknown[][]): unknown[][] {
  const names = headers.map(inEnglish)
  const isRegister =
    names.some(name => /\bprocess/i.test(name)) && !names.some(name => /\b(?:weld|joint) ?(?:no\b|#|id\b)/i.test(name))
  const [stamp, name] = [STAMP, NAME].map(label => names.findIndex(heading => label.test(heading)))
  const process = names.findIndex(heading => /\bprocess/i.test(heading))
  if (!isRegister || stamp! < 0 || name! < 0 || stamp === name) return rows
  const own = [stamp!, name!]
  const isNameless = (row: unknown[]) => own.every(at => fold(row[at]) === '') && fold(row[process]) !== ''
  // On a printed page he may stand beside the middle of his rows: nobody can tell then whose the first ones are.
  if (isNameless(rows[0] ?? [])) return rows
  let above: unknown[] = []
  return rows.map(row => {
    above = isNameless(row) ? row.map((cell, at) => (own.includes(at) ? above[at] : cell)) : row
    return above
  })
}

const ABOVE: [heading: string, label: RegExp][] = [
  [
    'Stamp',
    /^(?:welder(?:['’]?s)? )?(?:stamp|stencil|symbol|(?<=welder )id|id(?= no))\b(?: ?(?:no\b\.?|#))?(?: ?: ?|$)/i,
  ],
  ['Welder name', /^(?:welder(?:['’]?s)?(?: name)?|name(?: of welder)?)(?: ?: ?|$)/i],
  ['Process', /^(?:weld(?:ing)? )?process(?: ?: ?|$)/i],
]

/** A card of a welder's days names him above them: "Welder   Oskar Lind   Stamp   D102". */
export function withCard(headers: string[], rows: unknown[][], above: readonly string[]) {
  const said = ABOVE.flatMap(([heading, label]) => {
    const at = above.findIndex(text => label.test(text))
    const value = above[at]?.replace(label, '') || above[at + 1]
    return at < 0 || !value || headers.some(header => label.test(header)) ? [] : [{ heading, value }]
  })
  const names = [...headers, ...said.map(({ heading }) => heading)]
  // A log of welds may name its inspector and his stamp.
  const isCard =
    /\bdate|\bused\b/i.test(headers.join(' | ')) && ABOVE.every(([, label]) => names.some(name => label.test(name)))
  if (!isCard || headers.some(isOfWelder)) return { headers, grid: rows }
  const values = said.map(({ value }) => value)
  return {
    headers: names,
    grid: rows.map(row => [...headers.map((_, at) => row[at]), ...values]),
  }
}

const isOfWelder = (header: string): boolean => STAMP.test(header) || NAME.test(header) || /\bwelder/i.test(header)
