// Brings in a log or register that is a table: from a workbook, a text file, or printed in a document. The user sees
// which column feeds what, and every value that changes, before anything is stored.
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { inShort, plural } from '../../../base/kernel/common/text.ts'
import { workOut } from '../../../base/kernel/window/bulk-change.ts'
import { db, proj, revision } from '../../../base/kernel/window/database.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { finish, pause, workOn } from '../../../base/kernel/window/steps.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { redrawDialog } from '../../../base/page/dialogs.ts'
import { field, options } from '../../../base/page/fields.ts'
import { type Html, html, type Value } from '../../../base/page/html.ts'
import { showFailure, showUndo, toast } from '../../../base/page/toast.ts'
import { lineColumn } from '../../../papers/readers/sheets/import-columns.ts'
import { yearAbove } from '../../../papers/readers/sheets/table.ts'
import type { SortedDocument } from '../common/channels.ts'
import { type ImportLine, type Trial, tryImport } from '../common/import-trial.ts'
import { withKnownNames } from '../common/scanned-names.ts'
import { changedLines, type LineGroup, labelsOf, lineGroups } from './import-changes.ts'
import { IMPORT_KINDS, type ImportKind } from './import-kinds.ts'
import { rowsOf } from './import-rows.ts'
import {
  type ImportTable,
  importTables,
  namelessFields,
  otherWelders,
  SHORT_TYPES,
  TYPE_MEANINGS,
  wideOf,
  withMeaning,
} from './import-tables.ts'
import { keepMatched } from './matched-columns.ts'
import { closeReview, type Problem, review } from './review.ts'
import { bound, type ReviewItem, reviewCard, reviewField } from './review-card.ts'

interface Import extends ReviewItem<ImportTable['columns'], ImportLine> {
  kind: ImportKind
  sheets: ImportTable[]
  /** The one that is imported; its columns are the item's data. */
  sheet: ImportTable
  /** Works out the trial; it is another one after each change of the columns or the data. */
  work?: Steps<void>
  /** Of the data that the trial was made on. */
  revision?: number
  trial?: Trial
  /** Ends when the rows are in. */
  stored?: Promise<void>
  /** Whether the user changed which column feeds what. */
  isMatched?: true
  /** Whether blank cells and accepts of the log overrule results on record. */
  isLastWord: boolean
  groups: LineGroup[]
  /** Key of the group that is shown. */
  group: string
}

let open: Import | undefined

/** Ends when the rows are in, or the user has cancelled. */
export async function importLog(of: keyof typeof IMPORT_KINDS, document: SortedDocument): Promise<void> {
  const kind = IMPORT_KINDS[of]
  const { file, pages, layout } = document
  const { all: sheets, best: sheet } = await importTables(kind, document)
  if (!sheet && pages && !layout)
    return showFailure(
      `${file} has ${plural(pages, 'page')}, too many to read its tables. Split it, or upload the workbook that it was printed from.`,
    )
  if (!sheet) return showFailure(`${file}: no table could be read`)
  const item: Import = {
    ...{ document, kind, sheets, sheet, data: sheet.columns },
    ...{
      include: true,
      missing: new Set(namelessFields(kind, sheet)),
      rows: [],
      groups: [],
      group: '',
      isLastWord: false,
    },
  }
  await review<Import>({
    title: () => `Upload ${kind.title}: ${file}`,
    intro: 'Untick a row to leave what is there now as it is. Nothing is stored before you upload.',
    items: [item],
    card,
    saveLabel: () => `Upload into ${kind.target()}`,
    save,
    edited(_item, key, line) {
      if (line) return keepTogether(item, line as ImportLine)
      if (key !== 'include') item.isMatched = true
      if (key === 'jointType' || key === 'size') setColumns(item, withMeaning(item.sheet.rows, item.sheet.columns))
      compare(item)
    },
  })
  if (open === item) open = undefined
  // The next review looks for these records, and would close when their screen opens.
  await item.stored
}

function setColumns(item: Import, columns: ImportTable['columns']): void {
  item.data = item.sheet.columns = columns
  item.missing = new Set(namelessFields(item.kind, item.sheet))
}

/** Several lines of one record are stored together, or not at all. */
function keepTogether({ trial }: Import, { record, include }: ImportLine): void {
  for (const line of trial?.lines ?? []) if (line.record === record) line.include = include
}

/** Tries the import anew, while the user goes on. */
function compare(item: Import): void {
  const work = tried(item)
  item.work = work
  item.revision = revision
  if (workOn(work)) return
  void pause()
    .then(() => finish(work, () => item.work !== work))
    .then(isDone => isDone && redrawDialog())
}

function* tried(item: Import): Steps<void> {
  const { kind, document, sheet, trial: last } = item
  const read = yield* rowsOf(kind, sheet)
  const target = { ...db, project: proj(), newId: uid }
  const isScanned = document.layout?.some(({ ocr }) => ocr)
  const rows = isScanned ? withKnownNames(read, target) : read
  const trial = yield* tryImport(
    copies => kind.apply(rows, document.file, { ...copies, isLastWord: item.isLastWord }),
    target,
    Object.keys(labelsOf(kind)),
  )
  // A welder has a line for each day.
  const nameOf = ({ after }: ImportLine) => [...kind.names, 'date'].map(key => after[key]).join('|')
  const leftOut = new Set(last?.lines.filter(({ include }) => !include).map(nameOf))
  for (const line of trial.lines) line.include = !leftOut.has(nameOf(line))
  item.trial = trial
  item.groups = lineGroups(kind, trial.lines)
  item.work = undefined
}

function card(item: Import, at: number): Html {
  if (item.revision !== revision) compare(item)
  open = item
  const { kind, sheets, sheet, groups } = item
  const shown = groups.find(({ key }) => key === item.group) ?? groups[0]
  item.rows = [...(shown?.lines ?? [])]
  const headings = [['', '— skip —'] as const, ...sheet.headers]
  return reviewCard(
    item,
    at,
    `Rows found: ${sheet.rows.length.toLocaleString('en')}`,
    becomes(item),
    html`${
      sheets.length > 1 &&
      html`<div class="fields">${field(
        'Sheet',
        html`<select data-input="import-sheet">${options(
          sheets.map(({ name }, place) => [String(place), name] as const),
          String(sheets.indexOf(sheet)),
        )}</select>`,
      )}</div>`
    }
      ${notes(item).map(line => html`<p class="muted">${line}</p>`)}
      ${lastWord(item)}
      ${shortTypes(item, at)}
      ${shown && shown.lines.length > 0 && changedLines(at, kind, groups, shown)}
      <h3>Match columns</h3>
      <div class="fields">${kind.fields.map(({ key, label }) => reviewField(item, at, key, label, { choices: headings }))}</div>
      <p class="muted">${kind.note}</p>`,
  )
}

function lastWord({ trial, isLastWord }: Import): Html | false {
  const count = trial?.stays ?? 0
  if (count === 0 && !isLastWord) return false
  return html`<label class="tick"><input type="checkbox" data-input="import-last-word" ${isLastWord && html`checked`}>${
    isLastWord
      ? 'The log also empties and overrules results on record'
      : `${plural(count, 'result')} on record ${count === 1 ? 'stays' : 'stay'}, though the log leaves ${count === 1 ? 'it' : 'them'} blank or accepts a reject without a later report. Tick to take what the log says.`
  }</label>`
}

function shortTypes({ sheet: { columns } }: Import, at: number): Html | false {
  const meaning = columns[SHORT_TYPES]
  if (meaning === undefined) return false
  const choice = html`<select ${bound(at, SHORT_TYPES)} ${!meaning && html`class="needs-value"`}>${options(TYPE_MEANINGS, meaning)}</select>`
  return html`<div class="fields">${field(`SW and FW under “${columns.jointType}” are`, choice)}</div>`
}

function becomes({ trial, work }: Import): Value {
  if (!trial || work) return html`<span aria-busy="true">Comparing with what is there now…</span>`
  const changed = trial.lines.filter(({ differs }) => differs.length > 0)
  const added = changed.filter(({ before }) => !before).length
  const counts = [[added, 'new'] as const, [changed.length - added, 'changed'] as const]
  const said = counts.flatMap(([count, what]) => (count > 0 ? `${count.toLocaleString('en')} ${what}` : []))
  return [...(said.length > 0 ? said : ['nothing changes']), ...trial.kept].join(', ')
}

function notes({ kind, sheet, trial }: Import): string[] {
  const { headerRow, twoRowHeader, above, headers, columns } = sheet
  const { repeated = 0, undated = [] } = trial ?? {}
  const { months, procs } = wideOf(kind, headers)
  const wide = months.length > 0 ? months.map(({ h }) => h) : procs
  const others = otherWelders(kind, sheet)
  const year = yearAbove(above)
  const used = new Set([...Object.values(columns), ...wide, ...others, lineColumn(headers)])
  // Those without a heading are called by their place.
  const unused = headers.filter(heading => !used.has(heading) && !/^Column \d+$/.test(heading))
  return [
    headerRow > 0 &&
      `Header found on row ${headerRow + 1}${twoRowHeader ? ' (two header rows joined)' : ''} — the title rows above it are ignored.`,
    wide.length > 0 &&
      `${plural(wide.length, `${months.length > 0 ? 'month' : 'process'} column`)} found: ${wide.slice(0, 12).join(', ')}. Each date in them is recorded as a day the welder used the process.${
        months.length > 0
          ? ` An X or check mark counts as the last day of that month${year ? ` of ${year}` : ''}; a tilde or blank is skipped.`
          : ''
      } Leave "Date used" on skip.`,
    // Welds of several drawings have the same numbers: without that column the last one would stand for all.
    repeated > 0 &&
      `${plural(repeated, 'row')} repeat${repeated === 1 ? 's' : ''} a weld that stands above: the last row of each holds.${
        columns.drawing ? '' : ' Match the column of the drawings if there is one.'
      }`,
    undated.length > 0 && `No date could be read from ${inShort(undated.map(text => `“${text}”`))}.`,
    others.length > 0 && `Stamps from ${others.join(', ')} are added to the welder stamps too.`,
    unused.length > 0 && `Columns that are not used: ${unused.join(', ')}`,
  ].filter(line => line !== false)
}

function save([item]: Import[]): Problem<Import> | undefined {
  if (!item) return closeReview() as undefined
  if (item.sheet.columns[SHORT_TYPES] === '')
    return { item, key: SHORT_TYPES, text: 'Choose what SW and FW stand for: sockets and fillets need fewer checks' }
  if (item.isMatched) keepMatched(item.kind, item.sheet)
  closeReview()
  item.stored = store(item)
  return undefined
}

/** Once the user has closed the review. */
async function store(item: Import): Promise<void> {
  const { kind, document } = item
  let said = ''
  let count = 0
  const make = await workOut(`Uploading ${document.file}…`, function* () {
    if (item.revision !== revision) item.work = tried(item)
    item.revision = revision
    if (item.work) yield* item.work
    const { changes, lines, summary } = item.trial!
    const leftOut = new Set(lines.filter(({ include }) => !include).map(({ record }) => record))
    const isTaken = ({ id }: { id: string }) => !leftOut.has(id)
    const taken = changes.filter(isTaken)
    said = summary(isTaken)
    count = taken.length
    return taken
  })
  if (!make) return
  if (count === 0) {
    go(kind.screen)
    return toast(`${said.replace(/(\d) updated/, '$1 already there')} · nothing changed`)
  }
  takeUndo(`Import of ${document.file}`)
  make()
  const followed = kind.follow?.()
  commit(proj(), followed?.changed ?? [])
  showUndo(said + (followed?.said ?? ''))
  // Keys that were pressed meanwhile come before another screen is drawn.
  if (count > MANY) await pause()
  go(kind.screen)
}

const MANY = 1000

export function installImport(): void {
  EXT.actions['import-group'] = ({ dataset }) => {
    if (open) open.group = dataset.v ?? ''
    redrawDialog()
  }
  EXT.inputs['import-last-word'] = field => {
    if (!open) return
    open.isLastWord = (field as HTMLInputElement).checked
    compare(open)
    redrawDialog()
  }
  EXT.inputs['import-sheet'] = ({ value }) => {
    if (!open) return
    open.sheet = open.sheets[Number(value)] ?? open.sheet
    setColumns(open, open.sheet.columns)
    compare(open)
    redrawDialog()
  }
}
