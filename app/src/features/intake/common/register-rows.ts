// How rows of registers and forms get into the WPS register and the welder register.

import { validDate } from '../../../base/kernel/common/days.ts'
import { filled } from '../../../base/kernel/common/filled.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { thicknessRange } from '../../../papers/readers/forms/thickness.ts'
import { toDate } from '../../../papers/readers/sheets/dates.ts'
import { lengthText } from '../../../trade/lengths.ts'
import { pNosInField } from '../../../trade/p-numbers.ts'
import { processesInField, procsOf } from '../../../trade/processes.ts'
import { normResult } from '../../../trade/result-words.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import { bareList, firstLast, mayBeOnePerson } from '../../../trade/written-values.ts'
import { fNosIn } from '../../welding/common/qualified-ranges.ts'
import type { ContinuityEntry, QualificationRow, WelderRecord, WpsRecord } from '../../welding/common/records.ts'
import { partedRevision } from './registered-names.ts'
import { saysNothing } from './weld-log-cells.ts'
import type { ImportedRow, ImportResult } from './weld-rows.ts'

/** A length in inches; what is none stays as it was written. */
const length = (text: string): string => lengthText(text) || text.trim()

const EMPTY_WPS = {
  ...{ number: '', revision: '', process: '', pNos: '', thkMin: '', thkMax: '' },
  ...{ diaQual: '', fNo: '', positions: '', pqr: '' },
}

export interface Registers {
  wps: WpsRecord[]
  welders: WelderRecord[]
  newId: () => string
}

type Outcome = 'added' | 'updated' | 'skipped'

/** A blank value leaves what the register says. */
export function upsertWps(
  read: Partial<WpsRecord>,
  { wps, newId }: Registers,
): { outcome: Outcome; record?: WpsRecord } {
  const values = filled({
    ...read,
    number: read.number?.trim(),
    process: processesInField(read.process).join('/') || nameKey(read.process),
    pNos: read.pNos && pNosInField(read.pNos),
    fNo: read.fNo && (/FM ?\d/.test(read.fNo) ? read.fNo.trim() : bareList(read.fNo)),
    thkMin: read.thkMin && length(read.thkMin),
    thkMax: read.thkMax && length(read.thkMax),
  })
  if (!values.number) return { outcome: 'skipped' }
  const known = wps.find(({ number }) => nameKey(number) === nameKey(values.number))
  const record = known ?? { id: newId(), ...EMPTY_WPS }
  if (!known) wps.push(record)
  // Beside a PQR the basis is a person's choice.
  const isOpen = !record.pqr || basisNamed(record.pqr)
  const basis = basisNamed(values.pqr) ?? (values.pqr && record.basis && isOpen ? 'PQR' : undefined)
  Object.assign(record, values, basis && { basis })
  return { outcome: known ? 'updated' : 'added', record }
}

/** What stands in place of a PQR's number. */
const BASES = [
  ['Prequalified', /^pre-?qual/i],
  ['SWPS', /^(?:AWS )?(?:SWPS|B2\.1)\b/i],
] as const

const basisNamed = (pqr = '') => BASES.find(([, named]) => named.test(pqr))?.[0]

/** "1/8 - Unl.", "1/8 min", "1/8+" and "3/4 max" in the usual words. */
const limits = (written: string): string =>
  written
    .trim()
    .replace(/\bunl(?:im|td)?\b\.?/gi, 'unlimited')
    .replace(/(\d\S*(?: ?(?:in|mm)\b\.?)?) ?(?:\+|min(?:imum)?\b\.?)$/i, '$1 and over')
    .replace(/^([^a-z]*\d\S*(?: ?(?:in|mm)\b\.?)?) ?max(?:imum)?\.?$/i, 'up to $1')

/** Many registers have one column for both: 3/16" to 1-1/2", or up to 3/4". */
function thicknesses({ thkMin, thkMax }: ImportedRow): Partial<WpsRecord> {
  if (thkMin !== undefined && thkMax !== undefined) return { thkMax: limits(thkMax) }
  const both = limits(thkMin ?? thkMax ?? '')
  if (!both) return {}
  // The end depends on the plate that was tested.
  const [, least] = /^(.+?) ?(?:to|thru|[-–]) ?2 ?T$/i.exec(both) ?? []
  if (least) return { thkMin: least, thkMax: '' }
  const range = thicknessRange(both)
  if (range) return { thkMin: range[0], thkMax: range[1] }
  return /^\s*(?:up ?to|max|under|below|less than|[≤<])/i.test(both) ? { thkMin: '', thkMax: both } : {}
}

export function* applyWpsRows(rows: readonly ImportedRow[], source: string, registers: Registers): Steps<ImportResult> {
  const results: ReturnType<typeof upsertWps>[] = []
  for (const row of rows) {
    const [number, revision] = partedRevision(row.number?.trim() ?? '')
    const isStored = registers.wps.some(one => nameKey(one.number) === nameKey(row.number))
    const own = row.revision || !revision || isStored ? {} : { number, revision }
    results.push(upsertWps({ ...row, ...own, ...thicknesses(row), source }, registers))
    yield
  }
  const skipped = results.filter(({ outcome }) => outcome === 'skipped').length
  const kept = skipped > 0 ? [`${skipped} rows without a WPS number skipped`] : []
  return {
    kept,
    summary(isTaken) {
      const count = (wanted: Outcome) =>
        results.filter(({ outcome, record }) => outcome === wanted && record && isTaken(record)).length
      return `WPS register: ${[`${count('added')} added`, `${count('updated')} updated`, ...kept].join(', ')}`
    },
  }
}

const EMPTY_QUALIFICATION = {
  ...{ process: '', wpqNo: '', maxThk: '', diaQual: '', positions: '', fNo: '', qualDate: '', wps: '', source: '' },
}

export type Who = Pick<WelderRecord, 'stamp' | 'name' | 'company'>
/** "welder": he is new himself. "older": the register knows a later test. "stranger": the stamp is another welder's. */
type QualificationOutcome = Outcome | 'welder' | 'older' | 'stranger'

/** Yards give the stamp of a welder who left to the next one: the tests of one qualify the other for nothing. */
export function holderOf({ stamp, name }: Partial<Who>, welders: readonly WelderRecord[]): string | undefined {
  const holder = welders.find(welder => stampKey(welder.stamp) === stampKey(stamp))
  return holder && name && !mayBeOnePerson(holder.name, name)
    ? `${holder.stamp} is the stamp of ${holder.name}, not of ${name}`
    : undefined
}

/**
 * The test that another one of this process and F-No takes the place of. Tests with other fillers qualify for
 * other welds, and stay.
 */
export function sameTest(
  quals: readonly QualificationRow[],
  { process, fNo }: Pick<QualificationRow, 'process' | 'fNo'>,
): QualificationRow | undefined {
  const tests = quals.filter(qual => procsOf(qual).includes(process))
  const tested = testedFiller(fNo)
  return tests.find(test => testedFiller(test.fNo) === tested) ?? tests.find(test => !tested || !testedFiller(test.fNo))
}

/**
 * Who was tested with F-No 4 is qualified for "1–4" (ASME IX, QW-433). FM4 of ISO 9606 is another group, and a test of
 * its own. Empty: nobody knows.
 */
const testedFiller = (qualified = ''): string | number =>
  qualified.match(FILLER_GROUPS)?.[0].replace(' ', '') ?? (Math.max(0, ...fNosIn(qualified).map(Number)) || '')

const FILLER_GROUPS = /\bFM ?[1-6]\b/g

/** "6, 4" or "F4" names two or one; "ISO 9606-1 141 T BW FM5 S s2" the group alone. */
const fillersIn = (written = ''): readonly string[] =>
  written.match(FILLER_GROUPS) ?? (/\b(?:EN|ISO)\b/.test(written) ? [] : (written.match(/\d{1,2}/g) ?? []))

/** `read.process` is a code such as GTAW. */
export function upsertQual(
  who: Partial<Who>,
  read: QualificationRow,
  { welders, newId }: Registers,
): { outcome: QualificationOutcome; welder?: WelderRecord } {
  const stamp = stampKey(who.stamp)
  if (!stamp || !read.process) return { outcome: 'skipped' }
  const values = filled(read)
  const known = welders.find(welder => stampKey(welder.stamp) === stamp)
  if (!known) {
    const qual = { ...EMPTY_QUALIFICATION, ...values }
    const welder = { id: newId(), stamp, name: who.name ?? '', company: who.company ?? '', quals: [qual] }
    welders.push(welder)
    return { outcome: 'welder', welder }
  }
  if (holderOf(who, [known])) return { outcome: 'stranger' }
  known.name ||= who.name ?? ''
  known.company ||= who.company ?? ''
  const qual = sameTest(known.quals, read)
  // An older list knows nothing of the welds since.
  if (qual?.contDate && (values.contDate ?? '') < qual.contDate) delete values.contDate
  const isOlder = Boolean(qual?.qualDate && read.qualDate && read.qualDate < qual.qualDate)
  // A requalification does not unmake the first test, on which the welds of its time rest.
  const days = [qual?.firstDate, qual?.qualDate, read.qualDate].filter(validDate).sort()
  const first = qual && days[0] !== days.at(-1) && { firstDate: days[0] }
  if (isOlder) {
    known.quals = known.quals.map(one => (one === qual ? { ...one, ...first } : one))
    return { outcome: 'older', welder: known }
  }
  // What the procedure builder knows is of its own test, not of the one that takes its place.
  const isOther = qual?.builderId && read.wpqNo && nameKey(read.wpqNo) !== nameKey(qual.wpqNo)
  const before = isOther && { builderId: undefined, minThk: undefined, ofWall: undefined }
  known.quals = qual
    ? known.quals.map(one => (one === qual ? { ...one, ...before, ...values, ...first } : one))
    : [...known.quals, { ...EMPTY_QUALIFICATION, ...values }]
  return { outcome: qual ? 'updated' : 'added', welder: known }
}

/** Counts what happened to qualifications, and says it. */
export function countQualifications() {
  const changed = new Set<object>()
  const counts = { welder: 0, added: 0, updated: 0, older: 0, skipped: 0, stranger: 0 }
  return {
    changed,
    counts,
    add({ outcome, welder }: ReturnType<typeof upsertQual>): void {
      counts[outcome]++
      if (welder) changed.add(welder)
    },
    newWelders: () => plural(counts.welder, 'new welder'),
    /** "3 qualifications added, 1 updated" */
    added: () => `${plural(counts.added + counts.welder, 'qualification')} added, ${counts.updated} updated`,
  }
}

type QualificationResult = ReturnType<typeof upsertQual>

const countOf = (results: readonly QualificationResult[], isTaken = (_record: { id: string }) => true) => {
  const quals = countQualifications()
  for (const result of results) if (!result.welder || isTaken(result.welder)) quals.add(result)
  return quals
}

const dayOf = (text: string | undefined) => toDate(text) || normDate(text)

const undatedIn = (rows: readonly ImportedRow[], fields: readonly string[]): string[] => [
  ...new Set(rows.flatMap(row => fields.flatMap(key => (!saysNothing(row[key]) && !dayOf(row[key]) ? row[key]! : [])))),
]

/** "GTAW/SMAW" with the F-numbers "6, 4" gives each process its own. */
export function* applyWpqRows(rows: readonly ImportedRow[], source: string, registers: Registers): Steps<ImportResult> {
  const results: QualificationResult[] = []
  let failed = 0
  const strangers = new Set<string>()
  for (const row of rows) {
    yield
    // Nobody is qualified by a test that was not passed.
    if (
      normResult(row.result) === 'Reject' ||
      /\b(?:dis|un|not[ -]?)qualified\b|\brevoked\b|\bwithdrawn\b/i.test(row.result ?? '')
    ) {
      failed++
      continue
    }
    const processes = processesInField(row.process)
    // "6 mm / 16 mm" of "GTAW+SMAW"
    const walls = processes.length > 1 ? (row.maxThk ?? '').split(/\s+[/+]\s+|,\s+|;\s*/) : []
    const wallOf = (at: number) => (walls.length === processes.length ? walls[at] : row.maxThk)
    const fNumbers = fillersIn(row.fNo)
    if (!row.stamp || processes.length === 0) results.push({ outcome: 'skipped' })
    else {
      const who = { ...row, name: firstLast(row.name ?? '') }
      const holder = holderOf(who, registers.welders)
      if (holder) strangers.add(holder)
      for (const [at, process] of processes.entries()) {
        const wall = limits(wallOf(at) ?? '')
        const [least, most] = thicknessRange(wall) ?? []
        const qual = {
          process,
          wpqNo: row.wpqNo,
          qualDate: normDate(row.qualDate),
          contDate: normDate(row.contDate),
          ...(least && { minThk: least }),
          maxThk: most ?? (wall && length(wall)),
          diaQual: row.diaQual,
          positions: row.positions,
          fNo: fNumbers[at] ?? fNumbers[0],
          wps: row.wps,
          source,
        }
        results.push(upsertQual(who, qual, registers))
      }
    }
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

interface ContinuityRegisters extends Registers {
  continuity: ContinuityEntry[]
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
  const welderOf = (stamp: string) => registers.welders.find(welder => stampKey(welder.stamp) === stampKey(stamp))
  for (const row of rows) {
    yield
    const { stamp = '', name = '', ref = '' } = row
    const processes = processesInField(row.process)
    const date = dayOf(row.date)
    if (!stamp || processes.length === 0) {
      if (stamp || date) skipped++
      continue
    }
    for (const process of processes) {
      const key = `${stampKey(stamp)}|${process}`
      const qualDate = toDate(row.qualDate)
      const known = welderOf(stamp)?.quals.find(qual => procsOf(qual).includes(process))
      if (!seen.has(key) && (!known || (qualDate && qualDate !== known.qualDate)))
        results.push(upsertQual({ stamp, name: firstLast(name) }, { process, qualDate, source }, registers))
      seen.add(key)
      if (date) entries.push({ stamp: stamp.trim(), process, date, ref, source })
    }
    const released = toDate(row.released)
    const welder = welderOf(stamp)
    if (released && welder) welder.released = released
  }
  const before = continuity.length
  const { dup } = addEntries(entries, continuity)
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
