// The dialog in which a welder and their qualifications are edited. Nothing is stored before Save.
import type { Day } from '../../../base/kernel/common/records.ts'
import { command } from '../../../base/kernel/window/commands.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { docLink } from '../../../base/kernel/window/documents.ts'
import { editRecord, type FieldDef } from '../../../base/kernel/window/record-editor.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import type { Grid } from '../../../base/page/grid.ts'
import { toast } from '../../../base/page/toast.ts'
import { isByMachine, processesTested, procsOf } from '../../../trade/processes.ts'
import { stampKey, weldersOf } from '../../../trade/typed-values.ts'
import { testDays } from '../common/qualified-ranges.ts'
import type { QualificationRow, WelderRecord } from '../common/records.ts'
import { limitDoubt, MOST_OF_WELDER } from '../common/weld-entry.ts'
import { diaTip } from './diameter-tip.ts'
import { isMetric, LIMIT, lengthLabel, showWall } from './size-unit.ts'

const VERIFIED_TIP =
  "Last date the welder's continuity in this process was confirmed (company records). The due date rolls forward from the latest of this, the test date and any weld or continuity entry."

/** Whatever else a row holds, such as its paper, is carried through a save unseen. */
const qualifications = (): Grid => ({
  columns: [
    { k: 'process', label: 'Process', hint: 'e.g. GTAW' },
    { k: 'wpqNo', label: 'WPQ no.' },
    { k: 'minThk', label: lengthLabel('Min thickness (in)'), asText: LIMIT },
    { k: 'maxThk', label: lengthLabel('Max thickness (in)'), hint: `e.g. ${showWall('0.75')}`, asText: LIMIT },
    {
      k: 'diaQual',
      label: 'Diameter qualified',
      hint: isMetric() ? 'e.g. ≥ 25' : 'e.g. 1.0 min',
      tip: diaTip,
      asText: LIMIT,
    },
    { k: 'positions', label: 'Positions', hint: 'e.g. All' },
    { k: 'fNo', label: 'F-No' },
    { k: 'qualDate', label: 'Test date', type: 'date' },
    { k: 'contDate', label: 'Continuity verified to', type: 'date', tip: () => VERIFIED_TIP },
  ],
  add: 'Add process',
  // The paper has no column of its own, so the cast is what lets `doc` be read from a grid row.
  more: row => docLink((row as unknown as QualificationRow).doc),
})

/**
 * Built anew for each dialog, so that labels and hints follow the unit of length in force when it
 * opens.
 */
const fields = (): FieldDef<WelderRecord>[] => [
  { k: 'stamp', label: 'Stamp' },
  { k: 'name', label: 'Name' },
  { k: 'company', label: 'Company', full: true },
  { k: 'quals', label: 'Qualifications (WPQ)', type: 'grid', grid: qualifications() },
]

/** Edits a stored welder, or a new one without an id. */
export async function editWelder(id?: string): Promise<void> {
  // Without an id, or with one that no welder has, nothing is found and the dialog is titled as a
  // new entry.
  const welder = db.welders.find(other => other.id === id)
  const saved = await editRecord({
    list: 'welders',
    id,
    title: welder ? `Welder ${welder.stamp}` : 'Add welder',
    fields: fields(),
    preset: { quals: [{} as QualificationRow] },
    check,
    deleted: 'Welder deleted',
    wide: true,
  })
  if (saved) toast('Welder saved')
}

/**
 * Returns a message under the key of the field it belongs to, or undefined when the save may go
 * on. It also changes `values` in place, which is how the upper-case stamp and the split
 * qualifications get stored. The question of keepTests comes last, so nobody has to answer it for
 * a save that is then refused.
 */
async function check(values: Partial<WelderRecord>, welder: WelderRecord | undefined) {
  if (values.stamp !== undefined) {
    const stamp = values.stamp.toUpperCase()
    if (!stamp) return { stamp: 'Stamp is required' }
    // The welder being edited is left out by identity, since an unchanged stamp would otherwise
    // clash with itself.
    const isTaken = db.welders.some(other => other !== welder && stampKey(other.stamp) === stampKey(stamp))
    if (isTaken) return { stamp: 'That stamp already exists' }
    values.stamp = stamp
  }
  if (values.quals) {
    // Both limits of all rows go into one list, and the first doubt is shown for the whole grid.
    const doubt = values.quals
      .flatMap(({ minThk, maxThk }) => [minThk, maxThk])
      .map(limit => limitDoubt(limit, MOST_OF_WELDER))
      .find(Boolean)
    if (doubt) return { quals: doubt }
    // Each process has limits and a continuity of its own.
    values.quals = values.quals.flatMap(row =>
      (isByMachine(row.process) ? processesTested(row.process) : procsOf(row)).map(process => ({ ...row, process })),
    )
    // Has to follow the split, because keepTests looks for one process per row. A new welder has
    // no earlier tests to ask about.
    if (welder) await keepTests(welder, values.quals)
  }
  return undefined
}

/** Many type a new test over the one before it, or remove that: the welds made in between still rest on it. */
async function keepTests({ stamp, quals: before }: WelderRecord, quals: QualificationRow[]): Promise<void> {
  // With a test of 2026-01-05 typed over as 2026-06-01 and a weld of 2026-02-01, `earlier` is the
  // January day, the weld lies in between, and the question is asked. Yes puts that day into the
  // row's earlierDates; No leaves the row as it is.
  for (const row of quals) {
    // Days are compared as text, year first. No day sorts before an empty one, so a row without a
    // test date raises no question.
    const { process, qualDate = '' } = row
    // A row stored before may name several processes at once, hence the search within procsOf
    // instead of a plain comparison.
    const alike = (rows: QualificationRow[]) => rows.filter(other => procsOf(other).includes(process)).flatMap(testDays)
    const known = alike(quals)
    // A day that another row of the same process still has is not lost, so adding a second test
    // beside the first asks nothing.
    const earlier = alike(before).filter(day => day < qualDate && !known.includes(day))
    if (earlier.length === 0 || !hasWelded(stamp, earlier[0]!, qualDate)) continue
    const question = `${stamp} has welded since the ${process} test of ${earlier.join(', ')}, and before that of ${qualDate}. Was the earlier test passed, too?`
    if (await askConfirm(question, { ok: 'Yes, keep its date', cancel: 'No, the date was wrong' }))
      row.earlierDates = [...(row.earlierDates ?? []), ...earlier].sort()
  }
}

/**
 * The first day counts and the last does not: a weld made on the day of the new test can rest on
 * that. A weld without a date sorts before any real day and is passed over.
 */
const hasWelded = (stamp: string, from: Day, before: Day): boolean =>
  db.welds.some(
    ({ weldDate = '', welders }) =>
      weldDate >= from && weldDate < before && weldersOf(welders).includes(stampKey(stamp)),
  )

export function installWelderEditor(): void {
  command({
    name: 'add-welder',
    label: 'Add welder',
    icon: 'person',
    place: 30,
    screen: 'welders',
    // The arrow function passes nothing on, so no argument of the command can be taken for an id.
    run: () => editWelder(),
  })
  EXT.actions['edit-welder'] = row => editWelder(row.dataset.id)
}
