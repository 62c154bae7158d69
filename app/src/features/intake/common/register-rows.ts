// Lists of procedures, lists of welders and continuity logs: how their rows get into the registers.
import type { Day } from '../../../base/kernel/common/records.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { thicknessRange } from '../../../papers/readers/forms/thickness.ts'
import { toDate } from '../../../papers/readers/sheets/dates.ts'
import { processesInField, processesTested, procsOf } from '../../../trade/processes.ts'
import { normResult } from '../../../trade/result-words.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import { firstLast, mayBeOnePerson } from '../../../trade/written-values.ts'
import type { ContinuityEntry, QualificationRow, WpsRecord } from '../../welding/common/records.ts'
import { holderOf } from '../../welding/common/stamp-holder.ts'
import {
  countQualifications,
  fillersIn,
  inInches,
  type Outcome,
  type QualificationResult,
  type Registers,
  upsertQual,
  upsertWps,
} from './register-entries.ts'
import { partedRevision } from './registered-names.ts'
import { saysNothing } from './weld-log-cells.ts'
import type { ImportedRow, ImportResult } from './weld-rows.ts'

/** "1/8 - Unl.", "1/8 min", "1/8+" and "3/4 max" in the usual words. */
const limits = (written: string): string =>
  written
    .trim()
    .replace(/\bunl(?:im|td)?\b\.?/gi, 'unlimited')
    .replace(/(\d\S*(?: ?(?:in|mm)\b\.?)?) ?(?:\+|min(?:imum)?\b\.?)$/i, '$1 and over')
    .replace(/^([^a-z]*\d\S*(?: ?(?:in|mm)\b\.?)?) ?max(?:imum)?\.?$/i, 'up to $1')

/** Many registers have one column for both: 3/16" to 1-1/2", or up to 3/4". */
function thicknesses({ thkMin, thkMax }: ImportedRow): Partial<WpsRecord> {
  // With two columns each has its own limit, and only the maximum needs the usual words. The
  // minimum passes through from the row.
  if (thkMin !== undefined && thkMax !== undefined) return { thkMax: limits(thkMax) }
  const both = limits(thkMin ?? thkMax ?? '')
  if (!both) return {}
  // The end depends on the plate that was tested.
  const [, least] = /^(.+?) ?(?:to|thru|[-–]) ?2 ?T$/i.exec(both) ?? []
  // The blank maximum must be given here: it overrides the row's "1/8 - 2T", which would else be
  // stored as a thickness. For a known procedure the blank then leaves the registered maximum.
  if (least) return { thkMin: least, thkMax: '' }
  const range = thicknessRange(both)
  if (range) return { thkMin: range[0], thkMax: range[1] }
  // What is no range but begins like an upper limit moves to the maximum, whichever column it
  // stood in. Other text stays where it was written.
  return /^\s*(?:up ?to|max|under|below|less than|[≤<])/i.test(both) ? { thkMin: '', thkMax: both } : {}
}

/**
 * Each row is written to the registers before the next step, so steps that are not run to the end
 * leave the rows before them in place. The sentence about the result is made only on request, from
 * the outcomes gathered on the way.
 */
export function* applyWpsRows(rows: readonly ImportedRow[], source: string, registers: Registers): Steps<ImportResult> {
  const results: ReturnType<typeof upsertWps>[] = []
  for (const row of rows) {
    const [number, revision] = partedRevision(row.number?.trim() ?? '')
    // Asked with the number as written: a register that holds "HW-12 Rev. 1" as a number of its
    // own must find that record, and not have it parted into HW-12 and 1. A revision column also
    // prevents the parting.
    const isStored = registers.wps.some(one => nameKey(one.number) === nameKey(row.number))
    const own = row.revision || !revision || isStored ? {} : { number, revision }
    // The order decides: the parted number and the limits must come after the row, to override its
    // raw cells.
    results.push(upsertWps({ ...row, ...own, ...thicknesses(row), source }, registers))
    yield
  }
  const skipped = results.filter(({ outcome }) => outcome === 'skipped').length
  const kept = skipped > 0 ? [`${skipped} rows without a WPS number skipped`] : []
  return {
    kept,
    summary(isTaken) {
      // Only records that the caller takes are counted. The skipped rows have no record and are
      // told in full through `kept`.
      const count = (wanted: Outcome) =>
        results.filter(({ outcome, record }) => outcome === wanted && record && isTaken(record)).length
      return `WPS register: ${[`${count('added')} added`, `${count('updated')} updated`, ...kept].join(', ')}`
    },
  }
}

const countOf = (results: readonly QualificationResult[], isTaken = (_record: { id: string }) => true) => {
  const quals = countQualifications()
  // An outcome without a welder has nothing that could be taken or refused, so it counts in any
  // case.
  for (const result of results) if (!result.welder || isTaken(result.welder)) quals.add(result)
  return quals
}

const dayOf = (text: string | undefined) => toDate(text) || normDate(text)

/**
 * Gathers cells that say something but give no day, each text once however many rows repeat it.
 */
const undatedIn = (rows: readonly ImportedRow[], fields: readonly string[]): string[] => [
  ...new Set(rows.flatMap(row => fields.flatMap(key => (!saysNothing(row[key]) && !dayOf(row[key]) ? row[key]! : [])))),
]

export function* applyWpqRows(rows: readonly ImportedRow[], source: string, registers: Registers): Steps<ImportResult> {
  const results: QualificationResult[] = []
  let failed = 0
  const strangers = new Set<string>()
  // The order matters: the first row of a new stamp creates the welder, and later rows are
  // measured against his name.
  for (const row of holdersFirst(rows)) {
    yield
    // Asked before stamp and process, so a failed test without a stamp counts as failed and not as
    // skipped.
    if (isFailed(row)) {
      failed++
      continue
    }
    const tests = row.stamp ? testsIn(row) : []
    if (tests.length === 0) {
      results.push({ outcome: 'skipped' })
      continue
    }
    const who = { ...row, name: firstLast(row.name ?? '') }
    const holder = holderOf(who, registers.welders)
    if (holder) strangers.add(holder)
    // Each process has an outcome of its own: "GTAW/SMAW" of an unknown welder gives "welder" and
    // then "added".
    for (const test of tests) results.push(upsertQual(who, { ...test, source }, registers))
  }
  const { older, skipped, stranger } = countOf(results).counts
  const kept = [
    ...(older > 0 ? [`${older} older records kept out`] : []),
    ...(skipped > 0 ? [`${skipped} rows skipped (no stamp or process)`] : []),
    ...(failed > 0 ? [`${plural(failed, 'failed test')} left out`] : []),
    ...(stranger > 0 ? [`${plural(stranger, 'test')} left out (${[...strangers].join('; ')})`] : []),
  ]
  return {
    kept,
    undated: undatedIn(rows, ['qualDate', 'contDate']),
    summary(isTaken) {
      const quals = countOf(results, isTaken)
      return `WPQ: ${[quals.newWelders(), quals.added(), ...kept].join(', ')}`
    },
  }
}

/** Of two in one list with the same stamp, he has it now who was tested last. */
function holdersFirst(rows: readonly ImportedRow[]): readonly ImportedRow[] {
  const holders = new Map<string, { name: string; day: Day }>()
  for (const row of rows) {
    const [stamp, name = '', day] = [stampKey(row.stamp), row.name, normDate(row.qualDate)]
    // Rows without a name or a day, and failed tests, decide nothing. On equal days the first in
    // the list remains the holder, because the comparison is strict.
    if (name && !isFailed(row) && day > (holders.get(stamp)?.day ?? '')) holders.set(stamp, { name, day })
  }
  const isHolder = ({ stamp, name = '' }: ImportedRow) => mayBeOnePerson(holders.get(stampKey(stamp))?.name ?? '', name)
  // No row is dropped here, and the order within both groups stays. Whoever is not the holder
  // comes later, when `upsertQual` can compare him with the welder already registered.
  return [...rows.filter(isHolder), ...rows.filter(row => !isHolder(row))]
}

/** Nobody is qualified by a test that was not passed. */
const isFailed = ({ result = '' }: ImportedRow): boolean =>
  normResult(result) === 'Reject' || /\b(?:dis|un|not[ -]?)qualified\b|\brevoked\b|\bwithdrawn\b/i.test(result)

/** "GTAW/SMAW" with the F-numbers "6, 4" and the walls "6 mm / 16 mm" gives each process its own. */
function testsIn(row: ImportedRow): QualificationRow[] {
  const { wpqNo, diaQual, positions, wps, maxThk = '' } = row
  const processes = processesTested(row.process)
  // A slash or plus parts the walls only between blanks, and a comma only before one, so "1/8" and
  // "2,5 mm" stay whole.
  const walls = processes.length > 1 ? maxThk.split(/\s+[/+]\s+|,\s+|;\s*/) : []
  const fNumbers = fillersIn(row.fNo)
  return processes.map((process, at) => {
    // The walls are shared out only if there are as many as processes. Otherwise the whole text
    // holds for each: "GTAW/SMAW" with "6 mm" gives 6 mm to both.
    const wall = limits(walls.length === processes.length ? walls[at]! : maxThk)
    const [least, most] = thicknessRange(wall) ?? []
    // A single F-number serves all processes of the row. A wall that is no range becomes the
    // maximum alone.
    return {
      ...{ process, wpqNo, diaQual, positions, wps },
      qualDate: normDate(row.qualDate),
      contDate: normDate(row.contDate),
      ...(least && { minThk: least }),
      maxThk: most ?? (wall && inInches(wall)),
      fNo: fNumbers[at] ?? fNumbers[0],
    }
  })
}

interface ContinuityRegisters extends Registers {
  continuity: ContinuityEntry[]
  /**
   * Must append the new entries to the given log itself, because the summary counts those behind
   * its former length. `dup` is the number it left out as recorded before.
   */
  addEntries: (entries: Omit<ContinuityEntry, 'id'>[], log: ContinuityEntry[]) => { added: number; dup: number }
}

/** Days on which welders used a process; a log that tells the test dates also completes the register. */
export function* applyContRows(
  rows: readonly ImportedRow[],
  source: string,
  { continuity, addEntries, ...registers }: ContinuityRegisters,
): Steps<ImportResult> {
  const results: QualificationResult[] = []
  const entries: Omit<ContinuityEntry, 'id'>[] = []
  const seen = new Set<string>()
  let skipped = 0
  // Searched anew at each call, since a row may have added the welder whom the next one names.
  const welderOf = (stamp: string) => registers.welders.find(welder => stampKey(welder.stamp) === stampKey(stamp))
  for (const row of rows) {
    yield
    const { stamp = '', name = '', ref = '' } = row
    const processes = processesInField(row.process)
    const date = dayOf(row.date)
    if (!stamp || processes.length === 0) {
      // A row with neither stamp nor day is taken for an empty line and not reported.
      if (stamp || date) skipped++
      continue
    }
    for (const process of processes) {
      const key = `${stampKey(stamp)}|${process}`
      const qualDate = toDate(row.qualDate)
      const known = welderOf(stamp)?.quals.find(qual => procsOf(qual).includes(process))
      // The register is offered a welder's process once per log, at its first row, for instance
      // "D101|GTAW". That happens if it lacks the process, even without a test date, or if the log
      // tells another test date than the stored one.
      if (!seen.has(key) && (!known || (qualDate && qualDate !== known.qualDate)))
        results.push(upsertQual({ stamp, name: firstLast(name) }, { process, qualDate, source }, registers))
      seen.add(key)
      if (date) entries.push({ stamp: stamp.trim(), process, date, ref, source })
    }
    const released = toDate(row.released)
    // Looked up after the processes, so that a welder added by this very row gets his release date
    // too.
    const welder = welderOf(stamp)
    if (released && welder) welder.released = released
  }
  const before = continuity.length
  const { dup } = addEntries(entries, continuity)
  // Judged after the last row, so that welders added on the way do not count as unknown.
  const unknown = new Set(entries.map(entry => stampKey(entry.stamp)).filter(stamp => !welderOf(stamp)))
  const kept = [
    ...(dup > 0 ? [`${dup} already recorded`] : []),
    ...(skipped > 0 ? [`${plural(skipped, 'row')} skipped (no welder stamp or process)`] : []),
  ]
  return {
    kept,
    undated: undatedIn(rows, ['date', 'qualDate', 'released']),
    summary(isTaken) {
      const quals = countOf(results, isTaken)
      const { welder, added, updated } = quals.counts
      return [
        `Continuity log: ${continuity.slice(before).filter(isTaken).length} added`,
        ...kept.map(said => `, ${said}`),
        unknown.size > 0 && ` — ${plural(unknown.size, 'stamp')} not in the welder register`,
        welder + added + updated > 0 &&
          ` · welder register: ${welder > 0 ? `${quals.newWelders()}, ` : ''}${quals.added()}`,
      ]
        .filter(Boolean)
        .join('')
    },
  }
}
