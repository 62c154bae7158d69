// Welders' tests on forms, checked before they join the welder register: a row for each process.
import { db } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { normDate } from '../../../papers/readers/forms/dates.ts'
import { isMetric } from '../../../papers/readers/forms/lines.ts'
import { parseWPQ, type WpqFormResult, type WpqProcessRow } from '../../../papers/readers/forms/wpq.ts'
import { missingIn } from '../../../papers/readers/found.ts'
import { knownNames } from '../../../papers/readers/scan-errors.ts'
import { asPages } from '../../../papers/readers/sheets/as-pages.ts'
import { processesInField, processesTested } from '../../../trade/processes.ts'
import { stampKey } from '../../../trade/typed-values.ts'
import type { QualificationRow, WelderRecord } from '../../welding/common/records.ts'
import { holderOf } from '../../welding/common/stamp-holder.ts'
import { lengthLabel, withLimits } from '../../welding/window/size-unit.ts'
import type { SortedDocument } from '../common/channels.ts'
import { countQualifications, sameTest, upsertQual } from '../common/register-entries.ts'
import { dayOrder } from './day-order.ts'
import { eachForm } from './each-form.ts'
import { registers } from './import-kinds.ts'
import { takeDocuments } from './kinds.ts'
import { closeReview, type Problem, review } from './review.ts'
import {
  addRowButton,
  type ReviewItem,
  type ReviewRow,
  type RowColumn,
  reviewCard,
  reviewField,
  reviewRows,
} from './review-card.ts'
import { type Change, changeBy, together, updatesOrAdds } from './what-stands.ts'
import { INTRO, needs } from './wps-review.ts'

/**
 * What a form says once for all its processes. The rows hold what differs from process to process.
 */
type Test = Pick<WpqFormResult, 'stamp' | 'name' | 'wpqNo' | 'wpsFollowed' | 'qualDate'>

interface TestRow extends ReviewRow, Omit<WpqProcessRow, 'found'> {
  /**
   * Partial, because a row that the user adds was not read from a form and so has nothing found or
   * missed.
   */
  found: Partial<WpqProcessRow['found']>
}

interface TestItem extends ReviewItem<Test, TestRow> {
  rows: TestRow[]
  /** What the form says of a test that was not passed. */
  failure: string
}

/**
 * With `found` empty, no field of an added row is marked as "Not found on the form": that mark
 * needs an explicit false.
 */
const newTestRow = (): TestRow => ({
  ...{ id: uid(), include: true, process: '', minThk: '', maxThk: '', diaQual: '', positions: '', fNo: '' },
  found: {},
})

async function reviewWpqs(documents: readonly SortedDocument[]): Promise<void> {
  // The order of day and month is judged from all documents of the group together and then holds
  // for each form in it.
  const { isDayFirst, doubts } = dayOrder(documents.map(asPages))
  const items = await eachForm(documents, 'wpq', (document, { text, page }): TestItem => {
    const { stamp: read, name, wpqNo, wpsFollowed, qualDate, found, empty, quals, failure } = parseWPQ(text, isDayFirst)
    // Only a stamp from a scan is matched with the stamps of the register, as characters may have
    // been misread there. In other documents it stays as read, so that a new stamp is not turned
    // into a known one.
    const stamp = document.ocr ? knownNames(db.welders.map(welder => welder.stamp))(read) : read
    // The limits are put in the form the review shows. storeTests takes them back with 'read'
    // before they are stored.
    const rows = quals.map((qual): TestRow => withLimits('show', { ...newTestRow(), ...qual }, ...LIMITS))
    return {
      document,
      page,
      include: (!empty || quals.length > 0) && !failure,
      failure,
      data: { stamp, name, wpqNo, wpsFollowed, qualDate },
      missing: missingIn(found),
      // Where the units of the form agree with the usual order, they tell.
      doubts: isMetric(text) === isDayFirst ? new Map() : doubts({ text }, { qualDate }),
      rows: rows.length > 0 ? rows : [newTestRow()],
    }
  })
  await review<TestItem>({
    title: () => `Review WPQ forms (${items.length})`,
    intro: INTRO,
    items,
    // The save is tried on copies for each card, with the forms above it stored first. Stamps are
    // compared by stampKey, so "K 207" in the register is found for "K207" on the form.
    card: (item, at) => testCard(item, at, changeBy(items, at, 'stamp', db.welders, storeTests, stampKey)),
    saveLabel: () => `Save ${items.filter(({ include }) => include).length} WPQ`,
    save: saveTests,
    newRow: newTestRow,
    // A value the user has touched counts as found, so its mark does not come back even if he
    // empties the field again.
    edited(_item, key, row) {
      if (row) (row as TestRow).found = { ...(row as TestRow).found, [key]: true }
    },
  })
}

const LIMITS = ['minThk', 'maxThk', 'diaQual'] as const

/**
 * A function and not a constant, so that the labels are asked for anew at each call and follow the
 * unit that lengthLabel goes by.
 */
const testColumns = (): RowColumn<TestRow>[] =>
  (
    [
      ['process', 'Process'],
      ['minThk', lengthLabel('Min thk (in)')],
      ['maxThk', lengthLabel('Max thickness qualified (in)')],
      ['diaQual', 'Diameter qualified'],
      ['positions', 'Positions qualified'],
      ['fNo', 'F-No'],
    ] as const
  ).map(([key, label]) => ({
    key,
    label,
    // The process of a filled row must be one that is known, as saveTests refuses the form
    // otherwise. A missing minimum thickness is not marked, whereas the other fields are if the
    // reader looked for them in vain and they are still empty.
    doubt: row =>
      key === 'process' && isFilled(row) && processesInField(row.process).length === 0
        ? 'No welding process that is known'
        : key !== 'minThk' && row.found[key] === false && !row[key] && 'Not found on the form',
  }))

/**
 * The minimum thickness is left out on purpose of the check: a row that holds nothing else counts
 * as blank and is not saved.
 */
const isFilled = ({ process, maxThk, diaQual, positions, fNo }: TestRow): boolean =>
  [process, maxThk, diaQual, positions, fNo].some(text => text.trim())

/** The welder's tests that the rows are about, as one, named as on the form. */
function testsOf({ stamp, name, quals }: WelderRecord, data: Test, rows: readonly TestRow[]): QualificationRow & Test {
  // A row may name several processes, which the register keeps as separate tests. Each is looked
  // up by itself, and those without a test on record drop out.
  const tests = rows.flatMap(row =>
    processesTested(row.process).flatMap(process => sameTest(quals, { ...data, ...row, process }) ?? []),
  )
  // The register calls it `wps` and the form `wpsFollowed`. The review finds the stored value by
  // the name of the field, so it is renamed here. Without any test, the defaults below keep the
  // fields as empty strings.
  const { wps: wpsFollowed = '', ...values } = together(tests) as QualificationRow
  return { wpqNo: '', qualDate: '', ...values, wpsFollowed, stamp, name }
}

function testCard(item: TestItem, at: number, welder: Change<WelderRecord> | undefined): Html {
  const { data, rows, document } = item
  // The change of the whole welder is narrowed to the tests of the given rows, so that tests of
  // other processes do not show up beside them.
  const changeOf = (rows: readonly TestRow[]) =>
    welder && { before: testsOf(welder.before, data, rows), after: testsOf(welder.after, data, rows) }
  /** An older test than the one in the register is kept out. */
  const isTaken = (row: TestRow) => changeOf([row])?.after.doc?.includes(document.stored)
  // The fields above the table are compared only with tests that this form replaces, which is told
  // by its stored paper being on the test after the trial save. If the form replaces a GTAW test
  // of 2019-02-01 while a later SMAW test of 2022-02-01 stays, the date field says "was
  // 2019-02-01" and leaves out the other.
  const change = changeOf(rows.filter(isTaken))
  const stranger = holderOf(data, db.welders)
  const field = (key: keyof Test, label: string, type?: 'date') => reviewField(item, at, key, label, { type, change })
  // Gives "none" for a filled row whose process has no test on record, and nothing for a blank
  // row.
  const onRecord = (row: TestRow) => {
    const known = changeOf([row])?.before
    if (!known?.process) return isFilled(row) && 'none'
    // An unticked row is not taken either, but there the form makes no claim, so the date stands
    // without the warning.
    return row.include && !isTaken(row)
      ? html`<span class="tag warn" title="The register has a later test of this process, which stays">${known.qualDate} stays</span>`
      : known.qualDate
  }
  // The tag tells of a failed test first. While the stamp is blank or belongs to someone else
  // there is no tag, since the save would neither add nor update a welder.
  return reviewCard(
    item,
    at,
    [data.stamp, data.name].filter(Boolean).join(' · '),
    item.failure
      ? html`<span class="tag high">test not passed</span>`
      : data.stamp.trim() && !stranger && updatesOrAdds(welder, `updates welder ${data.stamp}`, 'new welder'),
    html`${
      item.failure &&
      html`<p class="problem">The form says that this test was not passed: “${item.failure}”. Tick it only if it was passed in the end.</p>`
    }${stranger && html`<p class="problem">${stranger}.</p>`}
      <div class="fields">
        ${field('stamp', 'Welder stamp')}${field('name', 'Welder name')}
        ${field('wpqNo', 'WPQ no.')}${field('wpsFollowed', 'WPS followed')}
        ${field('qualDate', 'Test date', 'date')}
      </div>
      ${reviewRows(at, 'Processes', rows, [...testColumns(), { label: 'Test on record', cell: onRecord }], row =>
        changeOf([row]),
      )}
      ${addRowButton(at, 'Add process')}`,
  )
}

/**
 * Both the check before saving and the storing go by these rows, so a row that is unticked or
 * blank neither blocks the save nor reaches the register.
 */
const filledRows = ({ rows }: TestItem): TestRow[] => rows.filter(row => row.include && isFilled(row))

/** `welders` are those of its stamp, or all. */
const storeTests = (item: TestItem, welders: WelderRecord[]) =>
  filledRows(item).flatMap(row => {
    const { process: processes, minThk, maxThk, diaQual, positions, fNo } = withLimits('read', row, ...LIMITS)
    // A row for "GTAW/SMAW" becomes two qualifications with the same limits, positions and paper.
    return processesTested(processes).map(process => {
      const { stamp, name, wpqNo, wpsFollowed, qualDate } = item.data
      const paper = { doc: item.document.stored, docName: item.document.file, source: item.document.file }
      const test = { wpqNo, qualDate: normDate(qualDate), wps: wpsFollowed, ...paper }
      const qual = { process, minThk, maxThk, diaQual, positions, fNo, ...test }
      // The given welders take the place of those in registers(). For a trial they are copies, for
      // the save they are db.welders itself, so both go through the same rules.
      return upsertQual({ stamp, name }, qual, { ...registers(), welders })
    })
  })

/**
 * All checks come before takeUndo, so a refused save changes nothing and leaves no undo step
 * behind. The returned problem names the form and the field to correct.
 */
function saveTests(items: TestItem[]): Problem<TestItem> | undefined {
  // The length is asked for as well, because `every` is true of an empty list and a form without
  // any filled row would pass.
  const isComplete = (item: TestItem) => {
    const rows = filledRows(item)
    return item.data.stamp.trim() && rows.length > 0 && rows.every(row => processesInField(row.process).length > 0)
  }
  const [incomplete, ...others] = items.filter(item => !isComplete(item))
  if (incomplete) {
    // Points to the stamp if that is blank, and otherwise to the process, the only other thing
    // that can be lacking.
    const key = incomplete.data.stamp.trim() ? 'process' : 'stamp'
    return { item: incomplete, key, text: needs(1 + others.length, 'welder stamp and process') }
  }
  // Asked only once all forms are complete. Tests stored under a stamp that another welder holds
  // would count as his.
  const taken = items.find(({ data }) => holderOf(data, db.welders))
  if (taken) {
    const text = `${holderOf(taken.data, db.welders)}. Type his own, or give the one who had it another in the register.`
    return { item: taken, key: 'stamp', text }
  }
  takeUndo('WPQ forms')
  const quals = countQualifications()
  // Forms are stored in the order of their cards, as changeBy assumes when it shows what each of
  // them replaces.
  for (const result of items.flatMap(item => storeTests(item, db.welders))) quals.add(result)
  closeReview()
  commit(quals.changed)
  go('welders')
  const { older } = quals.counts
  showUndo(`WPQ: ${quals.newWelders()}, ${quals.added()}${older > 0 ? `, ${older} older kept out` : ''}`)
  return undefined
}

/**
 * `isNamedByWelds` puts these forms in the first place when takeDropped sorts the groups, ahead of
 * papers that contain welds.
 */
export function installWpqReview(): void {
  takeDocuments('wpq', {
    name: 'WPQ form',
    screen: 'welders',
    title: 'Upload WPQ forms (PDF, scan or Word)',
    isNamedByWelds: true,
    extensions: ['pdf', 'docx'],
    take: reviewWpqs,
  })
}
