// How one procedure or one welder's test gets into its register, from a form as from a row of a list.
import { filled } from '../../../base/kernel/common/filled.ts'
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { lengthText } from '../../../trade/lengths.ts'
import { pNosInField } from '../../../trade/p-numbers.ts'
import { isByMachine, processesInField, procsOf } from '../../../trade/processes.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import { bareList } from '../../../trade/written-values.ts'
import { coversTest, fNosIn, testDays } from '../../welding/common/qualified-ranges.ts'
import type { QualificationRow, WelderRecord, WpsRecord } from '../../welding/common/records.ts'
import { holderOf } from '../../welding/common/stamp-holder.ts'
import { replacedBy } from '../../welding/common/wps-revisions.ts'

export interface Registers {
  wps: WpsRecord[]
  welders: WelderRecord[]
  newId: () => string
}

export type Outcome = 'added' | 'updated' | 'skipped'

const EMPTY_WPS = {
  ...{ number: '', revision: '', process: '', pNos: '', thkMin: '', thkMax: '' },
  ...{ diaQual: '', fNo: '', positions: '', pqr: '' },
}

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
    thkMin: read.thkMin && inInches(read.thkMin),
    thkMax: read.thkMax && inInches(read.thkMax),
  })
  if (!values.number) return { outcome: 'skipped' }
  const known = wps.find(({ number }) => nameKey(number) === nameKey(values.number))
  const record = known ?? { id: newId(), ...EMPTY_WPS }
  if (!known) wps.push(record)
  // Beside a PQR the basis is a person's choice.
  const isOpen = !record.pqr || basisNamed(record.pqr)
  const basis = basisNamed(values.pqr) ?? (values.pqr && record.basis && isOpen ? 'PQR' : undefined)
  Object.assign(record, replacedBy(record, values.revision), values, basis && { basis })
  return { outcome: known ? 'updated' : 'added', record }
}

/** What stands in place of a PQR's number. */
const BASES = [
  ['Prequalified', /^pre-?qual/i],
  ['SWPS', /^(?:AWS )?(?:SWPS|B2\.1)\b/i],
] as const

const basisNamed = (pqr = '') => BASES.find(([, named]) => named.test(pqr))?.[0]

/** A length in inches; what is none stays as it was written. */
export const inInches = (text: string): string => lengthText(text) || text.trim()

const EMPTY_QUALIFICATION = {
  ...{ process: '', wpqNo: '', maxThk: '', diaQual: '', positions: '', fNo: '', qualDate: '', wps: '', source: '' },
}

export type Who = Pick<WelderRecord, 'stamp' | 'name' | 'company'>

export interface QualificationResult {
  /** "welder": he is new himself. "older": the register knows a later test. "stranger": the stamp is another welder's. */
  outcome: Outcome | 'welder' | 'older' | 'stranger'
  welder?: WelderRecord
}

/**
 * The test that another one of this process and F-No takes the place of. Tests with other fillers qualify for
 * other welds, and stay.
 */
export function sameTest(quals: readonly QualificationRow[], read: QualificationRow): QualificationRow | undefined {
  const [process = ''] = procsOf(read)
  const isOfMachine = isByMachine(read.process)
  const tests = quals.filter(qual => procsOf(qual).includes(process) && isByMachine(qual.process) === isOfMachine)
  const tested = testedFiller(read.fNo)
  const alike = tests.filter(test => testedFiller(test.fNo) === tested)
  const open = alike.length > 0 ? alike : tests.filter(test => !tested || !testedFiller(test.fNo))
  const isSameRecord = ({ wpqNo }: QualificationRow) => wpqNo && nameKey(wpqNo) === nameKey(read.wpqNo)
  return open.find(isSameRecord) ?? open.find(test => !standsBeside(test, read))
}

/** Who was tested on small pipe and on thick walls has two records, until a later test covers the earlier one. */
function standsBeside(one: QualificationRow, other: QualificationRow): boolean {
  if (!one.wpqNo || !other.wpqNo) return false
  const isLater = (one.qualDate ?? '') > (other.qualDate ?? '')
  return !(isLater ? coversTest(one, other) : coversTest(other, one))
}

/**
 * Who was tested with F-No 4 is qualified for "1–4" (ASME IX, QW-433). FM4 of ISO 9606 is another group, and a test of
 * its own. Empty: nobody knows.
 */
const testedFiller = (qualified = ''): string | number =>
  qualified.match(FILLER_GROUPS)?.[0].replace(' ', '') ?? (Math.max(0, ...fNosIn(qualified).map(Number)) || '')

const FILLER_GROUPS = /\bFM ?[1-6]\b/g

/** "6, 4" or "F4" names two or one; "ISO 9606-1 141 T BW FM5 S s2" the group alone. */
export const fillersIn = (written = ''): readonly string[] =>
  written.match(FILLER_GROUPS) ?? (/\b(?:EN|ISO)\b/.test(written) ? [] : (written.match(/\d{1,2}/g) ?? []))

/** `read.process` is one, as `processesTested` names it. */
export function upsertQual(
  who: Partial<Who>,
  read: QualificationRow,
  { welders, newId }: Registers,
): QualificationResult {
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
  // A requalification does not unmake the tests before it, on which the welds of their time rest.
  const days = [...new Set([...testDays(qual ?? read), ...testDays(read)])].sort()
  const earlier = days.length > 1 && { earlierDates: days.slice(0, -1) }
  if (isOlder) {
    known.quals = known.quals.map(one => (one === qual ? { ...one, ...earlier } : one))
    return { outcome: 'older', welder: known }
  }
  // What the procedure builder knows is of its own test, not of the one that takes its place.
  const isOther = qual?.builderId && read.wpqNo && nameKey(read.wpqNo) !== nameKey(qual.wpqNo)
  const before = isOther && { builderId: undefined, minThk: undefined, ofWall: undefined }
  known.quals = qual
    ? known.quals.map(one => (one === qual ? { ...one, ...before, ...values, ...earlier } : one))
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
    add({ outcome, welder }: QualificationResult): void {
      counts[outcome]++
      if (welder) changed.add(welder)
    },
    newWelders: () => plural(counts.welder, 'new welder'),
    /** "3 qualifications added, 1 updated" */
    added: () => `${plural(counts.added + counts.welder, 'qualification')} added, ${counts.updated} updated`,
  }
}
