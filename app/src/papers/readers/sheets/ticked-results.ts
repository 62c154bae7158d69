// Two columns to be ticked, "X-Ray Acc." and "X-Ray Rej.", say together what other logs write under "X-Ray Result". Where
// the day stands in place of a tick, it is that of the result.
import { fold, isDate } from '../cell-kinds.ts'

/**
 * The lazy group keeps what stands before the verdict: "X-Ray Acc." gives "X-Ray", and a bare
 * "Accepted" gives an empty subject, which pairs with a bare "Rejected".
 */
const ACCEPT = /^(.*?)\s*\b(?:acc|accept|accepted|acceptable|pass|passed|ok)\.?(?: date)?$/i
const REJECT = /^(.*?)\s*\b(?:rej|reject|rejected|fail|failed|repair)\.?(?: date)?$/i
const TICK = /^(?:[x✓✔√☒☑•●*1y]|yes|acc\w*\.?|rej\w*\.?)$/i
const BLANK = /^(?:|[-–—0]|n\/?a|no)$/i

export function withTickedResults(headers: string[], rows: unknown[][]): { headers: string[]; grid: unknown[][] } {
  const accepts = headers.flatMap((header, at) => {
    const [, subject] = ACCEPT.exec(header) ?? []
    const isPair =
      subject !== undefined && REJECT.exec(headers[at + 1] ?? '')?.[1]?.toLowerCase() === subject.toLowerCase()
    const isTick = (cell: unknown) => isTicked(cell) || BLANK.test(fold(cell))
    // One cell that is neither tick, day nor blank, such as a count of 3, leaves both columns as
    // they were; with no rows the headers alone decide.
    return isPair && rows.every(row => isTick(row[at]) && isTick(row[at + 1])) ? [at] : []
  })
  if (accepts.length === 0) return { headers, grid: rows }
  // Where both cells hold a day, that of the accept column wins.
  const dayOf = (row: unknown[], at: number) => [row[at], row[at + 1]].find(cell => isDate(fold(cell))) ?? ''
  const subjectOf = (at: number) => ACCEPT.exec(headers[at]!)![1]
  const hasDate = (at: number) => headers.includes(`${subjectOf(at)} Date`.trim())
  // A day gets a column of its own only if some row has one and no header already bears that name.
  const dated = accepts.filter(at => !hasDate(at) && rows.some(row => dayOf(row, at)))
  const named = headers.map((header, at) => {
    if (accepts.includes(at)) return `${subjectOf(at)} Result`.trim()
    return dated.includes(at - 1) ? `${subjectOf(at - 1)} Date`.trim() : header
  })
  // The reject column gives its place to the date or is dropped; headers and cells pass the same
  // filter by their old places, so they stay aligned.
  const isLeft = (_: unknown, at: number) => !accepts.includes(at - 1) || dated.includes(at - 1)
  const resultOf = (row: unknown[], at: number) => {
    const [isAccepted, isRejected] = [at, at + 1].map(place => isTicked(row[place]))
    // Two ticks in one row are kept as a contradiction, and none gives an empty result.
    return isAccepted && isRejected ? 'Accept / Reject' : isRejected ? 'Reject' : isAccepted ? 'Accept' : ''
  }
  const cellOf = (row: unknown[], at: number) => {
    if (accepts.includes(at)) return resultOf(row, at)
    return dated.includes(at - 1) ? dayOf(row, at - 1) : row[at]
  }
  return {
    headers: named.filter(isLeft),
    grid: rows.map(row => headers.map((_, at) => cellOf(row, at)).filter(isLeft)),
  }
}

const isTicked = (cell: unknown): boolean => TICK.test(fold(cell)) || isDate(fold(cell))
