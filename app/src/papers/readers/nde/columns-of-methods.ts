// Some logs have columns of their own for each method: "RT Result, RT Report, MT Result, MT Report".
import { inEnglish } from '../sheets/headings.ts'
import { detectMethod, type NdeMethod, withoutMethod } from './methods.ts'
import { isBlank } from './verdicts.ts'

type Cells = Readonly<Record<string, unknown>>

/** An analyzer lists the elements beside each weld. */
export const areOfAlloys = (headers: readonly string[]): boolean =>
  headers.filter(header => /^(?:% ?)?(?:cr|ni|mo|mn|cu|ti|nb)(?: ?[[(]?%[\])]?)?$/i.test(header.trim())).length > 2

/** Also "C" and "NC", to be ticked. */
const RESULT = /^(?:results?|status|interp\w*|acc\w*(?: ?\/ ?rej\w*)?|n?c|ok|(?:un)?sat)?\.?$/i

const columnsIn = (headers: readonly string[]) =>
  headers.map(header => {
    // "Líq. Penetrante (PT) result" is "PT result".
    const english = inEnglish(header)
      .replace(/^.*\(([RUMPV]T|[DL]PI|MPI)\)/, '$1')
      .replace(/^visual\b(?! ?(?:exam|insp))/i, 'VT')
      // "Líq. Penetrantes PT"
      .replace(
        /^(?!.*\b(?:date|report|by|no|requir\w*|ext\w*|scope|rate|level|class|proc\w*|spec\w*|length)\b)\D* ([RUMPV]T|PAUT)$/i,
        '$1',
      )
      .replace(/^LP$/i, 'PT')
    // Between nickel and molybdenum stands chromium, no computed radiograph.
    const isOther = (areOfAlloys(headers) && /\bcr\b/i.test(english)) || /\bto follow\b|\bplanned\b/i.test(header)
    const method = isOther ? '' : detectMethod(english)
    return { header, method, detail: method && withoutMethod(english) }
  })

const methodsIn = (columns: ReturnType<typeof columnsIn>): Set<NdeMethod> =>
  new Set(columns.flatMap(({ method, detail }) => (method && RESULT.test(detail) ? method : [])))

export const hasSeveralMethods = (headers: readonly string[]): boolean => methodsIn(columnsIn(headers)).size > 1

/** "VT Result" tells by which method its welds were examined, where no other column has results. */
export function methodOfResults(headers: readonly string[]): NdeMethod | '' {
  const columns = columnsIn(headers)
  const [method = '', other] = methodsIn(columns)
  return other || columns.some(({ method, header }) => !method && header && RESULT.test(header)) ? '' : method
}

/** Answers each examination that a row tells of as a row of its own, and its method where the columns name it. */
export function examinationsOf(headers: readonly string[]): (row: Cells) => { method: NdeMethod | ''; row: Cells }[] {
  const columns = columnsIn(headers)
  const methods = methodsIn(columns)
  if (methods.size < 2) return row => [{ method: [...methods][0] ?? (areOfAlloys(headers) ? 'PMI' : ''), row }]
  // "RT Result, Report No, PT Result, Report No": each method has the one in its place.
  const shared = Map.groupBy(
    columns.filter(({ method }) => !method),
    ({ header }) => header.replace(/ \(\d+\)$/, ''),
  )
  for (const [detail, repeated] of shared)
    if (repeated.length === methods.size)
      for (const [at, method] of [...methods].entries()) Object.assign(repeated[at]!, { method, detail })
  const common = columns.filter(({ method }) => !method)
  return row =>
    [...methods].flatMap(method => {
      const own = columns.filter(column => column.method === method)
      if (own.every(({ header }) => isBlank(String(row[header] ?? '')))) return []
      const cells = [
        ...common.map(({ header }) => [header, row[header]]),
        ...own.map(({ header, detail }) => [detail || 'Result', row[header]]),
      ]
      return { method, row: Object.fromEntries(cells) }
    })
}
