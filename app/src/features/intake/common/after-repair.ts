// Some logs have columns of their own for the examination that follows a repair: "RT2 Result" beside "RT1 Result", "R1
// Report" and "R1 Result". The last one that was made tells how the weld ended.
import { detectMethod } from '../../../papers/readers/nde/methods.ts'
import { normResult } from '../../../trade/result-words.ts'
import { WITHOUT_REPAIR } from './nde-results.ts'

type Row = Record<string, string>

const RESULT = /\b(?:result|status|acc\w* ?\/ ?rej\w*|a ?\/ ?r)\b/i
/** "VT after repair" and "UT 2" hold a result, too. */
const EXAMINATION = /^(?:[RUMPV]T|visual|x-?ray)(?: ?[2-9]|\b.*\b(?:after repair|re-?(?:test|shot)))$/i
/** Others, such as "RT2" and "Reshoot", may be of a weld that nobody repaired. */
const REPAIR = /\brepair|\bR ?[1-9]\b/i
const AGAIN = /\b(?:after repair|repair(?:ed)?|R ?[1-9]|re-?(?:shoo?t|shot|test|RT|x-?ray)|[RUMPV]T ?[2-9])\b/i

interface LaterResults {
  /** Of the first result. */
  key: string
  method: string
  /** The headings of those that follow it. */
  later: string[]
}

/** Report and day of a result. */
const DETAILS: Readonly<Record<string, readonly string[]>> = {
  ndeResult: ['ndeReport', 'ndeDate'],
  visual: ['', 'visualDate'],
}

const methodNamed = (heading: string) => detectMethod(heading.replace(/\d/g, ' '))

const resultsAgain = (headers: readonly string[]): string[] =>
  headers.filter(header => (RESULT.test(header) || EXAMINATION.test(header)) && AGAIN.test(header))

function laterResults(columns: Row, headers: readonly string[]): LaterResults[] {
  const again = resultsAgain(headers)
  const isOfWeld = (key: string) => /^x_[A-Z]+$/.test(key) && !WITHOUT_REPAIR.includes(key.slice(2))
  const results = Object.entries(columns).filter(([key]) => key === 'ndeResult' || key === 'visual' || isOfWeld(key))
  return results.flatMap(([key, first]): LaterResults[] => {
    const method = methodNamed(first)
    // What no heading calls visual is NDE.
    const named = key === 'visual' ? ['VT'] : ['', method]
    const later = again.filter(header => named.includes(methodNamed(header)))
    return later.length > 0 && !AGAIN.test(first) ? [{ key, method, later }] : []
  })
}

/** Puts the results, reports and days after repair in place of the first ones. */
export function afterRepair(columns: Row, headers: readonly string[]): (record: Row, row: Row) => Row {
  const results = laterResults(columns, headers)
  // A log of repairs alone has no other result.
  const only = results.length === 0 && !columns.ndeResult ? resultsAgain(headers).find(methodNamed) : undefined
  if (only)
    return (record, row) =>
      normResult(row[only])
        ? { ...record, x_method: methodNamed(only), ndeResult: `after repair ${row[only]}` }
        : record
  const besides = (heading: string, detail: RegExp) =>
    headers.find(
      header => detail.test(header) && header.replace(detail, '').trim() === heading.replace(RESULT, '').trim(),
    )
  return (record, row) => {
    const read = { ...record }
    const meant = repairedOf(results, record)
    for (const { key, method, later } of results) {
      const last = later.findLast(heading => normResult(row[heading]))
      // A column of repairs may have been taken for that of another examination.
      for (const other of Object.keys(columns)) if (other !== key && later.includes(columns[other]!)) delete read[other]
      if (!last || !(methodNamed(last) || meant.includes(key))) continue
      const isRepaired = REPAIR.test(last) || normResult(record[key]) === 'Reject'
      read[key] = isRepaired ? [record[key], `after repair ${row[last]}`].filter(Boolean).join(', ') : row[last]!
      // Neither the first report nor its day is that of the last result.
      const own = DETAILS[key] ?? [`${key}_report`, `${key}_date`]
      for (const detail of [...own, `x_${method}_report`, `x_${method}_date`]) delete read[detail]
      const found = [/\b(?:report|rpt|shot|film)\b\.?(?: ?(?:no\b\.?|#))?/i, /\bdate\b/i].map(
        detail => row[besides(last, detail) ?? ''],
      )
      own.forEach((detail, at) => {
        if (found[at] && detail) read[detail] = found[at]
      })
    }
    return read
  }
}

/** "Result after repair" beside those of several methods is about the one that rejected the weld. */
function repairedOf(results: readonly LaterResults[], record: Row): string[] {
  const keys = results.map(({ key }) => key)
  const given = keys.filter(key => record[key])
  const rejected = given.filter(key => normResult(record[key]) === 'Reject')
  return [rejected, given, keys].find(some => some.length > 0) ?? []
}
