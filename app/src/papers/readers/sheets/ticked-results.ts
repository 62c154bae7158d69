// Two columns to be ticked, "X-Ray Acc." and "X-Ray Rej.", say together what other logs write under "X-Ray Result".
import { fold } from '../cell-kinds.ts'

const ACCEPT = /^(.*?)\s*\b(?:acc|accept|accepted|acceptable|pass|passed|ok)\.?$/i
const REJECT = /^(.*?)\s*\b(?:rej|reject|rejected|fail|failed|repair)\.?$/i
const TICK = /^(?:[x✓✔√☒☑•●*1y]|yes|acc\w*\.?|rej\w*\.?)$/i
const BLANK = /^(?:|[-–—0]|n\/?a|no)$/i

export function withTickedResults(headers: string[], rows: unknown[][]): { headers: string[]; grid: unknown[][] } {
  const accepts = headers.flatMap((header, at) => {
    const [, subject] = ACCEPT.exec(header) ?? []
    const isPair =
      subject !== undefined && REJECT.exec(headers[at + 1] ?? '')?.[1]?.toLowerCase() === subject.toLowerCase()
    const isTick = (cell: unknown) => TICK.test(fold(cell)) || BLANK.test(fold(cell))
    return isPair && rows.every(row => isTick(row[at]) && isTick(row[at + 1])) ? [at] : []
  })
  if (accepts.length === 0) return { headers, grid: rows }
  const named = headers.map((header, at) =>
    accepts.includes(at) ? `${ACCEPT.exec(header)![1]} Result`.trim() : header,
  )
  const isLeft = (_: unknown, at: number) => !accepts.includes(at - 1)
  const resultOf = (row: unknown[], at: number) => {
    const [isAccepted, isRejected] = [at, at + 1].map(place => TICK.test(fold(row[place])))
    return isAccepted && isRejected ? 'Accept / Reject' : isRejected ? 'Reject' : isAccepted ? 'Accept' : ''
  }
  return {
    headers: named.filter(isLeft),
    grid: rows.map(row => headers.map((_, at) => (accepts.includes(at) ? resultOf(row, at) : row[at])).filter(isLeft)),
  }
}
