// Reads a welder continuity log that has no table, line by line: the welder, the process and the days on which
// it was used. A day credited to the wrong process keeps a lapsed welder at work, so a doubtful one is left out.

import type { Day } from '../../../base/kernel/common/records.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { dateLike, toISO } from '../dates.ts'
import { lines, PERSON } from '../labelled-values.ts'
import { STAMP_LABEL } from './tables.ts'

/** The keys are column headings that the continuity import knows. */
export interface ContinuityRow {
  Stamp: string
  Name: string
  Process: string
  'Date tested': Day
  'Date used': Day
}

/** One row for each day on which a welder used a process. `stamps` are those of the welders on record. */
export function parseContinuityText(text?: string | null, stamps?: readonly string[] | null): ContinuityRow[] {
  const known = new Set(stamps?.map(nameKey))
  const all = lines(text)
  const heading = all.findIndex(hasDueColumn)
  // A card names its welder once, above rows that hold the numbers of jobs.
  const isCard = all.some(line => STAMP_LABEL.test(line))
  return all.flatMap((line, at) => rowsOf(line, { known, isCard, hasDue: heading !== -1 && at > heading }))
}

const hasDueColumn = (line: string) =>
  /process/i.test(line) && /\b(?:expir|due\b|valid\b)/i.test(line) && line.trim().split(/\s{2,}/).length >= 3

interface Log {
  /** The stamps on record. */
  known: ReadonlySet<string>
  isCard: boolean
  /** The last date of each row is the day on which the qualification lapses. */
  hasDue: boolean
}

function rowsOf(line: string, { known, isCard, hasDue }: Log): ContinuityRow[] {
  const processes = Array.from(line.matchAll(PROCESSES))
  const [first] = processes
  const stamp = first && stampIn(line, known, isCard)
  if (!first || !stamp) return []

  const before = line.slice(0, first.index)
  const after = processes.map((process, index) => {
    const dates = datesIn(line.slice(process.index + process[0].length, processes[index + 1]?.index))
    return hasDue ? withoutLatest(dates) : dates
  })
  // "GTAW 3/2/2026 SMAW 4/20/2026" is clear. Where one process has no date after it, the dates may precede theirs.
  const areClear = processes.length === 1 || after.every(dates => dates.length > 0)
  return processes.flatMap((process, index) => {
    const days = areClear ? after[index]!.filter(day => day !== '') : []
    const row = {
      Stamp: stamp.text,
      Name: nameIn(before.slice(0, stamp.at)),
      Process: process[0].toUpperCase().match(CODES)!.join('/'),
      'Date tested': (areClear && index === 0 && datesIn(before).at(-1)) || '',
    }
    return (days.length ? days : ['']).map(day => ({ ...row, 'Date used': day }))
  })
}

// The verb "saw" is no process.
const CODE = '(?:GTAW|SMAW|GMAW|FCAW|PAW|(?-i:SAW))'
const CODES = new RegExp(CODE, 'g')
const PROCESSES = new RegExp(`\\b${CODE}\\b(?:\\s*(?:[/&+,-]|and\\b)\\s*${CODE}\\b)*`, 'gi')

/** Every date of the text; empty for one that cannot be read, so that no other takes its place. */
function datesIn(text: string): Day[] {
  const days: Day[] = []
  let rest = text
  for (let date = dateLike(rest); date; date = dateLike(rest)) {
    days.push(toISO(date))
    rest = rest.slice(rest.indexOf(date) + date.length)
  }
  return days
}

/** The day on which the qualification lapses lies after every use. */
const withoutLatest = (days: Day[]) => days.toSorted().slice(0, -1)

interface Stamp {
  text: string
  at: number
}

/** A plain number counts only where nothing else on the line looks like a stamp: it may be the line's own number. */
function stampIn(line: string, known: ReadonlySet<string>, onlyKnown: boolean): Stamp | undefined {
  const words = Array.from(line.matchAll(/[^\s,;:()]+/g), word => ({ text: word[0].toUpperCase(), at: word.index }))
  const onRecord = words.filter(word => known.has(word.text))
  return (
    onRecord.find(word => !/^\d+$/.test(word.text)) ??
    words.find(word => !onlyKnown && /^[A-Z]{1,3}-?\d{2,5}$/.test(word.text) && !OTHER_CODE.test(word.text)) ??
    onRecord[0]
  )
}

/** Documents, months (Mar-26), electrodes and pipe materials are written like stamps. */
const OTHER_CODE =
  /^(?:(?:WPS|PQR|WPQ|ISO|JOB|REV|SCH|NPS|DN|PO|NO|[RUMPV]T|JAN|FEB|MAR|APR|MAY|JUN|JUL|AUG|SEP|OCT|NOV|DEC)-?\d+|E\d{4,5}|S?A-?(?:36|53|105|106|234|312|333|335|516))$/

const NAME = new RegExp(
  `^[\\s\\d]*(?:(?:[Ww]elder|[Nn]ame)\\b:?\\s*)?(${PERSON.source}(?:, ${PERSON.source})?)(?![\\w-])`,
  'u',
)
const nameIn = (text: string) => NAME.exec(text)?.[1] ?? ''
