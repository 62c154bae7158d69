// Brings in a log or register that is a table: from a workbook, a text file, or printed in a document. The user sees
// which column feeds what, and every value that changes, before anything is stored.
import type { Patch } from '../../../base/kernel/common/changes.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { workOut } from '../../../base/kernel/window/bulk-change.ts'
import type { Change } from '../../../base/kernel/window/changes.ts'
import { db, proj, revision } from '../../../base/kernel/window/database.ts'
import { idsByName, uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { finish, pause, workOn } from '../../../base/kernel/window/steps.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { redrawDialog } from '../../../base/page/dialogs.ts'
import { showFailure, showUndo, toast } from '../../../base/page/toast.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import type { SortedDocument } from '../common/channels.ts'
import { type ImportLine, tryImport } from '../common/import-trial.ts'
import { withKnownNames } from '../common/scanned-names.ts'
import { type Import, importCard, isWeldLogInstead } from './import-card.ts'
import { labelsOf, lineGroups } from './import-changes.ts'
import { IMPORT_KINDS, type ImportKind } from './import-kinds.ts'
import { rowsOf } from './import-rows.ts'
import { type ImportTable, importTables, namelessFields, SHORT_TYPES, withMeaning } from './import-tables.ts'
import { keepMatched } from './matched-columns.ts'
import { closeReview, type Problem, review } from './review.ts'

/**
 * The import whose card was drawn last. The handlers in installImport are given a page element and
 * no item, so they find their import here.
 */
let open: Import | undefined

/** Ends when the rows are in, or the user has cancelled. */
export async function importLog(of: keyof typeof IMPORT_KINDS, document: SortedDocument): Promise<void> {
  const kind = IMPORT_KINDS[of]
  const { file, pages, layout } = document
  const { all: sheets, best: sheet } = await importTables(kind, document)
  // Comes before the general message below, which would otherwise hide the advice to split the
  // document.
  if (!sheet && pages && !layout)
    return showFailure(
      `${file} has ${plural(pages, 'page')}, too many to read its tables. Split it, or upload the workbook that it was printed from.`,
    )
  if (!sheet) return showFailure(`${file}: no table could be read`)
  // One object for the whole review: the card, the handlers and the trial change it in place.
  // `decided` outlives a trial, so ticks are not lost when the lines are made anew.
  const item: Import = {
    ...{ document, kind, sheets, sheet, data: sheet.columns },
    include: !isWeldLogInstead(kind, document),
    missing: new Set(namelessFields(kind, sheet)),
    ...{ rows: [], groups: [], group: '' },
    isLastWord: false,
    decided: new Map(),
  }
  await review<Import>({
    title: () => `Upload ${kind.title}: ${file}`,
    intro: 'Untick a row to leave what is there now as it is. Nothing is stored before you upload.',
    items: [item],
    card(item, at) {
      // Data may change while the review is open. compare() notes the new revision at once, so the
      // redraw that follows a trial does not start another.
      if (item.revision !== revision) compare(item)
      open = item
      return importCard(item, at)
    },
    saveLabel: () => `Upload into ${kind.target()}`,
    save,
    edited(_item, key, line) {
      // A tick changes nothing that the trial has worked out, so this returns before the costly
      // comparison.
      if (line) return keepTogether(item, line as ImportLine)
      if (key !== 'include') item.isMatched = true
      if (key === 'jointType' || key === 'size') setColumns(item, withMeaning(item.sheet.rows, item.sheet.columns))
      compare(item)
    },
  })
  // Another import may have been drawn since, and must keep its place.
  if (open === item) open = undefined
  // The next review looks for these records, and would close when their screen opens.
  await item.stored
}

function setColumns(item: Import, columns: ImportTable['columns']): void {
  // Both names hold one object: the trial and keepMatched read the columns from the sheet, so they
  // must not part.
  item.data = item.sheet.columns = columns
  item.missing = new Set(namelessFields(item.kind, item.sheet))
}

/** Several lines of one record are stored together, or not at all. */
function keepTogether({ kind, trial, decided }: Import, { record, include }: ImportLine): void {
  for (const line of trial?.lines ?? []) {
    if (line.record !== record) continue
    line.include = include
    // Kept under the name of the line, not the id of its record: a new trial draws new ids from
    // uid.
    decided.set(nameOf(kind, line), include)
  }
}

/** A welder has a line for each day. */
const nameOf = ({ names }: ImportKind, { after }: ImportLine): string =>
  [...names, 'date'].map(key => after[key]).join('|')

/** Tries the import anew, while the user goes on. */
function compare(item: Import): void {
  const work = tried(item)
  // Marks the latest trial. An older one that is still under way sees another value here and gives
  // up.
  item.work = work
  item.revision = revision
  if (workOn(work)) return
  void pause()
    .then(() => finish(work, () => item.work !== work))
    .then(isDone => isDone && redrawDialog())
}

/**
 * Fills `trial` and `groups` in steps, so that the page can respond between them. It reads the
 * item's choices as it goes, which is why a changed choice needs a new run.
 */
function* tried(item: Import): Steps<void> {
  const { kind, document, sheet } = item
  const read = yield* rowsOf(kind, sheet)
  const target = { ...db, project: proj(), newId: uid }
  // One page that was read by OCR is enough to have names compared with the known ones.
  const isScanned = document.layout?.some(({ ocr }) => ocr)
  const rows = isScanned ? withKnownNames(read, target) : read
  // kind.apply gets the copies that tryImport hands it, together with the user's two choices.
  const trial = yield* tryImport(
    copies => kind.apply(rows, document.file, { ...copies, isLastWord: item.isLastWord, areOthers: item.areOthers }),
    target,
    Object.keys(labelsOf(kind)),
  )
  // What the user ticked goes first. Without that, `areOthers === false` ticks even a line that
  // the trial would leave out.
  for (const line of trial.lines)
    line.include = item.decided.get(nameOf(kind, line)) ?? (line.include || item.areOthers === false)
  item.trial = trial
  item.groups = lineGroups(kind, trial.lines)
  // Tells store() that the trial is whole and needs no more steps.
  item.work = undefined
}

function save([item]: Import[]): Problem<Import> | undefined {
  if (!item) return closeReview() as undefined
  // Just an empty string stops the upload; undefined passes, as then there is nothing to ask.
  if (item.sheet.columns[SHORT_TYPES] === '')
    return { item, key: SHORT_TYPES, text: 'Choose what SW and FW stand for: sockets and fillets need fewer checks' }
  if (item.isMatched) keepMatched(item.kind, item.sheet)
  closeReview()
  // Set in the same run as closeReview(), with no await between: importLog goes on after the
  // review and reads this promise.
  item.stored = store(item)
  return undefined
}

/** Once the user has closed the review. */
async function store(item: Import): Promise<void> {
  const { kind, document } = item
  let said = ''
  let count = 0
  const make = await workOut(`Uploading ${document.file}…`, function* () {
    // Data that changed since the last trial calls for a new one; otherwise an unfinished trial is
    // carried on from where it stood.
    if (item.revision !== revision) item.work = tried(item)
    item.revision = revision
    if (item.work) yield* item.work
    const { changes, lines, summary } = item.trial!
    // One unticked line leaves out its whole record.
    const leftOut = new Set(lines.filter(({ include }) => !include).map(({ record }) => record))
    const isTaken = ({ id }: { id: string }) => !leftOut.has(id)
    const taken = changes.filter(isTaken)
    said = summary(isTaken)
    count = taken.length
    return asForAll(taken)
  })
  // Without anything to carry out, no undo is taken and the screen stays.
  if (!make) return
  if (count === 0) {
    go(kind.screen)
    // "3 updated" becomes "3 already there".
    return toast(`${said.replace(/(\d) updated/, '$1 already there')} · nothing changed`)
  }
  // Taken before make() changes the data, so that undo leads back to the state before the import.
  takeUndo(`Import of ${document.file}`)
  make()
  // Runs once the records are in, and its own changes go into the same commit.
  const followed = kind.follow?.()
  commit(proj(), followed?.changed ?? [])
  showUndo(said + (followed?.said ?? ''))
  // Keys that were pressed meanwhile come before another screen is drawn.
  if (count > MANY) await pause()
  go(kind.screen)
}

const MANY = 1000

/** A colleague who imports the same log at this time adds the same welds, not as many more. */
function asForAll(changes: readonly Patch[]): Change[] {
  const idOf = idsByName(db.welds)
  return changes.map(change => {
    // Changes to welds that exist, and to other collections, keep their ids.
    if (change.c !== 'welds' || !change.add) return change
    const { projectId, drawing, sheet, weldNo } = change.set as unknown as WeldRecord
    return { ...change, id: idOf(projectId, drawing, sheet, weldNo), back: true }
  })
}

export function installImport(): void {
  // Another group is just another view of the same trial, so nothing is compared anew.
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
  EXT.inputs['import-other-welds'] = ({ value }) => {
    if (!open) return
    // Three states: "true", "false", and an empty value for no answer yet.
    open.areOthers = value ? value === 'true' : undefined
    compare(open)
    redrawDialog()
  }
  EXT.inputs['import-sheet'] = ({ value }) => {
    if (!open) return
    // An index without a sheet leaves the present one.
    open.sheet = open.sheets[Number(value)] ?? open.sheet
    // Before compare(), which reads the columns of the new sheet.
    setColumns(open, open.sheet.columns)
    compare(open)
    redrawDialog()
  }
}
