// Some logs have columns of their own for each method: "RT Result, RT Report, MT Result, MT Report".
import { inEnglish } from '../sheets/headings.ts'
import { detectMethod, type NdeMethod, withoutMethod } from './methods.ts'

type Cells = Readonly<Record<string, unknown>>

const RESULT = /^(?:results?|status|interp\w*|acc\w*(?: ?\/ ?rej\w*)?)?\.?$/i

/** Answers each examination that a row tells of as a row of its own, and its method where the columns name it. */
export function examinationsOf(headers: readonly string[]): (row: Cells) => { method: NdeMethod | ''; row: Cells }[] {
  const columns = headers.map(header => {
    const english = inEnglish(header)
    const method = detectMethod(english)
    return { header, method, detail: method && withoutMethod(english) }
  })
  const methods = new Set(columns.flatMap(({ method, detail }) => (method && RESULT.test(detail) ? method : [])))
  if (methods.size < 2) return row => [{ method: [...methods][0] ?? '', row }]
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
      if (own.every(({ header }) => !String(row[header] ?? '').trim())) return []
      const cells = [
        ...common.map(({ header }) => [header, row[header]]),
        ...own.map(({ header, detail }) => [detail || 'Result', row[header]]),
      ]
      return { method, row: Object.fromEntries(cells) }
    })
}
