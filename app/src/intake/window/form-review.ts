// Forms of welding procedures and of welders' tests, checked before they join the registers.
import { nameKey, plural } from '../../kernel/common/text.ts'
import { db } from '../../kernel/window/database.ts'
import { uid } from '../../kernel/window/ids.ts'
import { commit, go } from '../../kernel/window/screen.ts'
import { takeUndo } from '../../kernel/window/undo.ts'
import { type Html, html } from '../../page/html.ts'
import { showUndo } from '../../page/toast.ts'
import { normDate } from '../../readers/forms/dates.ts'
import { parseWPQ, type WpqFormResult, type WpqProcessRow } from '../../readers/forms/wpq.ts'
import { parseWPS, type WpsFormResult } from '../../readers/forms/wps.ts'
import { processesInField } from '../../welding/common/processes.ts'
import type { QualificationRow, WelderRecord, WpsRecord } from '../../welding/common/records.ts'
import type { SortedDocument } from '../common/channels.ts'
import { countQualifications, upsertQual, upsertWps } from '../common/register-rows.ts'
import { registers } from './import-kinds.ts'
import { takeDocuments } from './kinds.ts'
import { eachInTurn } from './pauses.ts'
import { closeReview, counted, type Problem, review } from './review.ts'
import {
  addRowButton,
  type ReviewItem,
  type ReviewRow,
  type RowColumn,
  reviewCard,
  reviewField,
  reviewRows,
} from './review-card.ts'
import { type Change, changeBy, together } from './what-stands.ts'

const INTRO =
  'These values were read from the files. Check each one against its form before saving — fields marked “not found” need filling in. A copy of each file is kept with the record.'

/** "2 forms still need a WPS number" */
const needs = (count: number, what: string): string =>
  `${plural(count, 'form still needs', 'forms still need')} a ${what}`

/**
 * What the reader says about its own success stays out of the data: `found` turns into the item's
 * `missing` set and `empty` decides its tick. `basis` is added because the reader does not supply
 * it, and it starts blank.
 */
type Wps = Omit<WpsFormResult, 'found' | 'empty'> & { basis: string }
type WpsItem = ReviewItem<Wps>

const WPS_FIELDS: [key: keyof Wps, label: string][] = [
  ['number', 'WPS no.'],
  ['revision', 'Rev'],
  ['process', 'Process'],
  ['pNos', 'P-Nos'],
  ['thkMin', 'Min thk (in)'],
  ['thkMax', 'Max thk (in)'],
  ['diaQual', 'Diameter qualified'],
  ['fNo', 'F-No'],
  ['positions', 'Positions'],
  ['basis', 'Qualified by'],
  ['pqr', 'PQR / SWPS'],
]
/** A form does not say it. Left open, it stays as it is in the register, or is a PQR. */
const BASES = [['', '—'], 'PQR', 'SWPS', 'Prequalified'] as const
const MORE_OF_WPS: [key: keyof Wps, label: string][] = [
  ['fillers', 'Filler (AWS class)'],
  ['preheat', 'Min. preheat (°F)'],
  ['pwht', 'PWHT'],
  ['code', 'Code'],
]

/**
 * Reads the forms one after another into items, then hands them to the review together with the
 * ways to draw, count and save them. The promise ends when the review does.
 */
async function reviewWps(documents: readonly SortedDocument[]): Promise<void> {
  const items = await eachInTurn(documents, (document): WpsItem => {
    const { found, empty, ...read } = parseWPS(document.text)
    // Only keys marked false are kept: { number: true, pNos: false } leaves a set with 'pNos'
    // alone.
    const missing = new Set(Object.entries(found).flatMap(([key, isFound]) => (isFound ? [] : key)))
    // A blank form must not hold up the others.
    return { document, include: !empty, data: { ...read, basis: '' }, missing }
  })
  await review<WpsItem>({
    title: () => `Review WPS forms (${items.length})`,
    intro: INTRO,
    items,
    // The card's forecast gets the same `storeWps` that `saveWps` uses, so what is announced and
    // what is stored follow one rule.
    card: (item, at) => wpsCard(item, at, changeBy(items, at, 'number', db.wps, storeWps)),
    saveLabel: () => `Save ${counted(items)} WPS`,
    save: saveWps,
  })
}

/** `wps` are those of its number, or all. */
const storeWps = ({ data, document }: WpsItem, wps: WpsRecord[]) =>
  upsertWps({ ...data, doc: document.stored, docName: document.file, source: document.file }, { ...registers(), wps })

function wpsCard(item: WpsItem, at: number, change: Change | undefined): Html {
  const { data } = item
  const field = ([key, label]: [key: keyof Wps, label: string]) =>
    reviewField(item, at, key, label, { change, choices: key === 'basis' ? BASES : undefined })
  // While the number is blank there is no tag, because new and updated cannot be told apart
  // without it. The details below start open as soon as one of their fields holds a value.
  return reviewCard(
    item,
    at,
    data.number,
    data.number.trim() &&
      (change ? html`<span class="tag">updates ${data.number}</span>` : html`<span class="tag good">new WPS</span>`),
    html`<div class="fields">${WPS_FIELDS.map(field)}</div>
      <details ${MORE_OF_WPS.some(([key]) => data[key]) && html`open`}><summary>Also read from the form</summary>
        <div class="fields">${MORE_OF_WPS.map(field)}</div></details>`,
  )
}

/**
 * Checks all items before storing any: one without a number stops the whole save. The problem
 * returned points at the first such item and counts them all, so two of five give "2 forms still
 * need a WPS number".
 */
function saveWps(items: WpsItem[]): Problem<WpsItem> | undefined {
  const [nameless, ...others] = items.filter(({ data }) => !data.number.trim())
  if (nameless) return { item: nameless, key: 'number', text: needs(1 + others.length, 'WPS number') }
  // The step back is taken after the check, so a refused save leaves none behind, and before
  // `storeWps` is handed the register.
  takeUndo('WPS forms')
  const saved = items.map(item => storeWps(item, db.wps))
  const added = saved.filter(({ outcome }) => outcome === 'added').length
  closeReview()
  // A result without a record adds nothing to the commit: `flatMap` dissolves the empty list.
  commit(...saved.flatMap(({ record }) => record ?? []))
  go('wps')
  showUndo(`WPS: ${added} added, ${saved.length - added} updated`)
  return undefined
}

type Test = Pick<WpqFormResult, 'stamp' | 'name' | 'wpqNo' | 'wpsFollowed' | 'qualDate'>

/**
 * `found` is partial because a row added by hand was never read from a form. A key that is absent
 * raises no doubt; only an explicit false does.
 */
interface TestRow extends ReviewRow, Omit<WpqProcessRow, 'found'> {
  found: Partial<WpqProcessRow['found']>
}

/**
 * `rows` is stated as present, and `reviewWpqs` keeps to that with one blank row where no process
 * was read.
 */
interface TestItem extends ReviewItem<Test, TestRow> {
  rows: TestRow[]
}

/**
 * Each call makes its own id and its own `found`, so that rows share neither. The row starts
 * ticked but blank, and `isFilled` keeps it from being saved or complained about until something
 * is typed.
 */
const newTestRow = (): TestRow => ({
  ...{ id: uid(), include: true, process: '', maxThk: '', diaQual: '', positions: '', fNo: '' },
  found: {},
})

async function reviewWpqs(documents: readonly SortedDocument[]): Promise<void> {
  const items = await eachInTurn(documents, (document): TestItem => {
    const { stamp, name, wpqNo, wpsFollowed, qualDate, found, empty, quals } = parseWPQ(document.text)
    // The reading is spread last, so its values win over the blanks, and what it lacks keeps the
    // default.
    const rows = quals.map((qual): TestRow => ({ ...newTestRow(), ...qual }))
    // A form reported as empty is still ticked if processes were read from it.
    return {
      document,
      include: !empty || quals.length > 0,
      data: { stamp, name, wpqNo, wpsFollowed, qualDate },
      missing: new Set(Object.entries(found).flatMap(([key, isFound]) => (isFound ? [] : key))),
      rows: rows.length > 0 ? rows : [newTestRow()],
    }
  })
  await review<TestItem>({
    title: () => `Review WPQ forms (${items.length})`,
    intro: INTRO,
    items,
    card: (item, at) => testCard(item, at, changeBy(items, at, 'stamp', db.welders, storeTests)),
    saveLabel: () => `Save ${items.filter(({ include }) => include).length} WPQ`,
    save: saveTests,
    newRow: newTestRow,
    // An edited cell no longer counts as not found, even if it is left blank again. Edits of the
    // form's own fields come without a row and change nothing here.
    edited(_item, key, row) {
      if (row) (row as TestRow).found = { ...(row as TestRow).found, [key]: true }
    },
  })
}

const TEST_COLUMNS: RowColumn<TestRow>[] = (
  [
    ['process', 'Process'],
    ['maxThk', 'Max thickness qualified (in)'],
    ['diaQual', 'Diameter qualified'],
    ['positions', 'Positions qualified'],
    ['fNo', 'F-No'],
  ] as const
).map(([key, label]) => ({
  key,
  label,
  // An unknown process is reported before a missing value: "Brazing" gets the first message. The
  // second needs both a false in `found` and a blank cell, and a wholly blank added row gets
  // neither.
  doubt: row =>
    key === 'process' && isFilled(row) && processesInField(row.process).length === 0
      ? 'No welding process that is known'
      : row.found[key] === false && !row[key] && 'Not found on the form',
}))

/**
 * One field with more than spaces is enough. A row with only an F-No is therefore filled, and
 * needs a known process before the form can be saved.
 */
const isFilled = ({ process, maxThk, diaQual, positions, fNo }: TestRow): boolean =>
  [process, maxThk, diaQual, positions, fNo].some(text => text.trim())

/** What the welder's record says of these processes, named as on the form. */
function testsOf({ stamp, name, quals }: WelderRecord, processes: readonly string[]): object {
  const own = quals.filter(({ process }) => processes.includes(nameKey(process)))
  // A qualification keeps under `wps` what the form calls `wpsFollowed`. The rename lets the card
  // look up old and new values by the key of its field.
  const { wps: wpsFollowed, ...values } = together(own) as QualificationRow
  return { ...values, wpsFollowed, stamp, name }
}

function testCard(item: TestItem, at: number, change: Change<WelderRecord> | undefined): Html {
  const { data, rows, document } = item
  // `change` covers the whole welder, while a form speaks of some processes only. Both sides are
  // cut down to those, so that other qualifications do not show up as differences.
  const changeOf = (processes: string[]) =>
    change && { before: testsOf(change.before, processes), after: testsOf(change.after, processes) }
  // A qualification comes from this form if it carries the form's stored paper, which `storeTests`
  // writes into `doc`.
  const isTaken = ({ doc }: QualificationRow) => doc === document.stored
  const taken = changeOf(change?.after.quals.filter(isTaken).map(({ process }) => process) ?? [])
  const field = (key: keyof Test, label: string, type?: 'date') =>
    reviewField(item, at, key, label, { type, change: taken })
  // Tells what the register holds for the row's processes before the import. A known process
  // without a record is "new", and an unknown one leaves the cell empty.
  const inTheRegister = ({ process, include }: TestRow) => {
    const processes = processesInField(process)
    const known = change?.before.quals.filter(qual => processes.includes(nameKey(qual.process))) ?? []
    if (known.length === 0) return processes.length > 0 && 'new'
    const { qualDate } = together(known) as QualificationRow
    // The row is older if it is ticked and none of its processes carries this paper in the
    // forecast. With two processes, one that was taken is enough to avoid the warning. An unticked
    // row is never called older, as it is not stored at all.
    const isOlder = include && !change?.after.quals.some(qual => processes.includes(qual.process) && isTaken(qual))
    return isOlder ? html`<span class="tag warn">keeps its later test of ${qualDate}</span>` : `test of ${qualDate}`
  }
  return reviewCard(
    item,
    at,
    [data.stamp, data.name].filter(Boolean).join(' · '),
    data.stamp.trim() &&
      (change
        ? html`<span class="tag">updates welder ${data.stamp}</span>`
        : html`<span class="tag good">new welder</span>`),
    html`<div class="fields">
        ${field('stamp', 'Welder stamp')}${field('name', 'Welder name')}
        ${field('wpqNo', 'WPQ no.')}${field('wpsFollowed', 'WPS followed')}
        ${field('qualDate', 'Test date', 'date')}
      </div>
      ${reviewRows(
        at,
        'Processes',
        rows,
        [...TEST_COLUMNS, { label: 'In the register now', cell: inTheRegister }],
        ({ process }) => changeOf(processesInField(process)),
      )}
      ${addRowButton(at, 'Add process')}`,
  )
}

/**
 * The check in `saveTests` and the storing in `storeTests` both go through here, so an unticked or
 * blank row neither blocks the save nor reaches the register.
 */
const filledRows = ({ rows }: TestItem): TestRow[] => rows.filter(row => row.include && isFilled(row))

/** `welders` are those of its stamp, or all. */
const storeTests = (item: TestItem, welders: WelderRecord[]) =>
  filledRows(item).flatMap(({ process: processes, maxThk, diaQual, positions, fNo }) =>
    processesInField(processes).map(process => {
      // Runs once per process named in the row: two processes give two qualifications with the
      // same ranges, date and paper.
      const { stamp, name, wpqNo, wpsFollowed, qualDate } = item.data
      const paper = { doc: item.document.stored, docName: item.document.file, source: item.document.file }
      // The date is normalised here and not on reading, because it can be retyped during the
      // review.
      const test = { wpqNo, qualDate: normDate(qualDate), wps: wpsFollowed, ...paper }
      const qual = { process, maxThk, diaQual, positions, fNo, ...test }
      return upsertQual({ stamp, name }, qual, { ...registers(), welders })
    }),
  )

function saveTests(items: TestItem[]): Problem<TestItem> | undefined {
  // Each filled row must name a known process. For any other, `processesInField` gives an empty
  // list, and `storeTests` would pass over the row silently.
  const isComplete = (item: TestItem) => {
    const rows = filledRows(item)
    return item.data.stamp.trim() && rows.length > 0 && rows.every(row => processesInField(row.process).length > 0)
  }
  const [incomplete, ...others] = items.filter(item => !isComplete(item))
  if (incomplete) {
    // A missing stamp is pointed at first; with a stamp in place, the fault lies in the rows. The
    // text is the same for both.
    const key = incomplete.data.stamp.trim() ? 'process' : 'stamp'
    return { item: incomplete, key, text: needs(1 + others.length, 'welder stamp and process') }
  }
  takeUndo('WPQ forms')
  const quals = countQualifications()
  for (const result of items.flatMap(item => storeTests(item, db.welders))) quals.add(result)
  closeReview()
  commit(...quals.changed)
  go('welders')
  const { older } = quals.counts
  // Tests that the register kept out for being older are mentioned only if there are some: two of
  // them end the line with ", 2 older kept out".
  showUndo(`WPQ: ${quals.newWelders()}, ${quals.added()}${older > 0 ? `, ${older} older kept out` : ''}`)
  return undefined
}

/**
 * Ties both reviews to their kinds of document. Importing the module registers nothing, so this
 * has to be called first.
 */
export function installFormReviews(): void {
  takeDocuments('wps', {
    name: 'WPS form',
    title: 'Upload WPS forms (PDF, scan or Word)',
    extensions: ['pdf', 'docx'],
    take: reviewWps,
  })
  takeDocuments('wpq', {
    name: 'WPQ form',
    title: 'Upload WPQ forms (PDF, scan or Word)',
    extensions: ['pdf', 'docx'],
    take: reviewWpqs,
  })
}
