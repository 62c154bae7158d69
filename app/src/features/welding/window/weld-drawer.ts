// The drawer in which one weld is made, viewed and edited.
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import { bringBack } from '../../../base/kernel/window/changes.ts'
import { command } from '../../../base/kernel/window/commands.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { closeDrawer, isDrawerOpen, openDrawer } from '../../../base/kernel/window/drawer.ts'
import { flagsFor } from '../../../base/kernel/window/flags.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { commit, commitShown, render, view } from '../../../base/kernel/window/screen.ts'
import { isDialogOpen, leaving } from '../../../base/page/dialogs.ts'
import { $, formData, part } from '../../../base/page/dom.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { fieldError, hasHalfDay } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { settle } from '../../../base/page/patch.ts'
import { slot } from '../../../base/page/slot.ts'
import { showUndo, toast } from '../../../base/page/toast.ts'
import { drawingText } from '../common/named-weld.ts'
import type { WeldRecord } from '../common/records.ts'
import { reportOnFile } from '../common/report-on-file.ts'
import { afterTyping, examText } from '../common/results.ts'
import { limitDoubt, MOST_OF_WELDER, sizeFields, thicknessTyped, withoutUnit } from '../common/weld-entry.ts'
import { deleteWelds } from './delete-welds.ts'
import { dropExamDraft, takeExams } from './exam-grid.ts'
import { flagItem } from './flag-line.ts'
import { installHeatPicker } from './heat-picker.ts'
import { type NewWeld, newWeldDefaults } from './new-weld.ts'
import { lengthTyped, onSizeUnit, showWall, sizeToEdit } from './size-unit.ts'
import { drawSuggestions, installSuggestions } from './suggestions.ts'
import { onlyChanged, readForm, weldAsTyped } from './weld-as-typed.ts'
import { weldForm } from './weld-form.ts'
import { pWelds, weldLog } from './weld-list.ts'

/** The weld in the drawer, or "new". */
export let openedWeld: string | null = null

/**
 * The draft behind the drawer's "new" state. shownWeld makes it on first need and hands out the
 * same object until addWeld, storeNew or closing the drawer clears it, so a redraw keeps the
 * defaults it started with.
 */
let newWeld: NewWeld | null = null
/**
 * Goes into the drawer's key, so that two new welds in a row get different keys, "new 1" and "new
 * 2", although both are opened under the id "new".
 */
let newWelds = 0

/** Opens a stored weld, once nothing unsaved would be lost. A weld that is open already stays as it is. */
export function openWeld(id: string): void {
  if (openedWeld !== id) leaving(part('drawer'), () => show(id))
}

/**
 * Count and draft change only inside the callback, so a draft that is not left after all stays as
 * it was. The old draft has to go before show, or shownWeld would hand it out again for the next
 * weld.
 */
const addWeld = (): void =>
  leaving(part('drawer'), () => {
    newWelds++
    newWeld = null
    show('new')
    // The number is prefilled; with the text selected, typing replaces it.
    $<HTMLInputElement>('#weldForm [name="weldNo"]')?.select()
  })

/**
 * Does not ask about unsaved entries: callers go through leaving or have stored the form already.
 * openedWeld is set before the drawer opens because drawWeld finds its weld through it, and the
 * suggestions come last because weldTyped reads the form from the page.
 */
function show(id: string): void {
  dropExamDraft()
  openedWeld = id
  openDrawer({ key: id === 'new' ? `new ${newWelds}` : id, draw: drawWeld })
  drawSuggestions(weldTyped)
}

/**
 * Answers the stored record itself, not a copy, so what saveTyped assigns to it lands in db.welds.
 * Undefined when nothing is open or the weld is no longer in the list; every caller has to allow
 * for that.
 */
function shownWeld(): WeldRecord | undefined {
  if (openedWeld !== 'new') return db.welds.find(weld => weld.id === openedWeld)
  newWeld ??= newWeldDefaults()
  return newWeld
}

function drawWeld(): Html | null {
  const weld = shownWeld()
  if (!weld) return null
  const isNew = weld.id === 'new'
  const flags = flagsFor(weld.id)
  return html`<div class="drawer-head">
      <div><h2>${isNew ? 'New weld' : `Weld ${weld.weldNo}`}</h2>
        <p class="muted">${[drawingText(weld), weld.system].filter(Boolean).join(' · ')}</p></div>
    </div>
    <div class="drawer-body">
      ${!isNew && html`<div class="card tight findings">${flags.length > 0 ? flags.map(flagOfShown) : html`<p class="flag">No issues on this weld.</p>`}</div>`}
      ${prefillNote(weld)}
      ${papers(weld)}
      ${weldForm(weld, isNew)}
    </div>
    <div class="drawer-foot">
      ${!isNew && html`<button class="button danger apart" data-act="del-weld">Delete</button>`}
      <button class="button" data-act="close">Close</button>
      ${isNew && html`<button class="button" data-act="save-weld-next" data-once title="Save and start the next weld (Ctrl+Enter)">Add &amp; next</button>`}
      <button class="button main-action" data-act="save-weld" form="weldForm">${isNew ? 'Add weld' : 'Save'}</button>
    </div>`
}

/** Its weld is open already: it leads on to the register or the lot where it is put right. */
const flagOfShown = ({ weldId: _, ...flag }: QcFlag): Html => flagItem({ ...flag, ...flag.groupTo })

const prefillNote = (weld: WeldRecord): Html | false =>
  'prefilledFrom' in weld &&
  html`<p class="note">Prefilled from weld <b>${String(weld.prefilledFrom)}</b> with the next weld number and today's date — change anything that differs. <span class="muted">Ctrl+Enter adds it and starts the next one.</span></p>`

/** Buttons that lead to further papers of a weld, such as the certificate of its filler metal. */
export const weldPapers = slot<[weld: WeldRecord]>()

/** The documents that the weld was read from, and earlier results that a later report replaced. */
function papers(weld: WeldRecord): Html | false {
  const earlier = weld.ndeHistory ?? []
  const more = weldPapers(weld)
  if (!weld.isoDoc && !weld.ndeDoc && earlier.length === 0 && more.length === 0) return false
  // Without a stored document this answers the empty value itself and no button. The list of
  // earlier exams relies on that: its || falls through to plain text for an exam that has no
  // document.
  const button = (stored: string | undefined, label: string) =>
    stored && html`<button class="button small" data-act="open-doc" data-doc="${stored}">${label}</button>`
  return html`<div class="buttons">
    ${button(weld.isoDoc, weld.isoRev ? `Isometric rev ${weld.isoRev}` : 'Isometric')}
    ${button(weld.ndeDoc, weld.ndeReport ? `NDE report ${weld.ndeReport}` : 'NDE report')}
    ${more}
    ${earlier.length > 0 && html`<span class="muted">Earlier NDE:</span>`}
    ${earlier.map(exam => button(exam.doc, examText(exam)) || html`<span class="muted">${examText(exam)}</span>`)}
  </div>`
}

/**
 * The weld as the form stands now, without saving it. The heat picker and the suggestions get this
 * function rather than a record, so they can ask again after each change.
 */
function weldTyped(): WeldRecord | undefined {
  const form = $<HTMLFormElement>('#weldForm')
  const weld = shownWeld()
  return form && weld ? weldAsTyped(form, weld) : undefined
}

/**
 * Each check that can send the user back to a field returns before anything is written. Only then
 * is the form settled and the weld stored, so a refused save leaves the record untouched.
 */
function saveWeld(addAnother = false): void {
  const weld = shownWeld()
  const form = part<HTMLFormElement>('weldForm')
  if (!weld) return closeDrawer()
  if (hasHalfDay(form)) return
  const whole = readForm(form, weld)
  if (!whole.weldNo) return fieldError(form, 'weldNo', 'Weld number is required')

  // From here `whole` is everything on the form and `data` is what will be written. For a new weld
  // they are the same object; for a stored one `data` holds just the changes.
  const data = weld.id === 'new' ? whole : onlyChanged(form, weld, whole)
  // A doubtful size or wall stops the save only if that field is among the data to be written. A
  // doubtful wall stored earlier therefore doesn't keep anyone from correcting, say, the visual
  // date.
  const wrong = withoutUnit(whole, lengthTyped(String(formData(form).thk)))
  if (wrong && wrong[0] in data) return fieldError(form, ...wrong)
  const exams = takeExams(weld)
  if (exams) data.exams = exams
  // With a result the lot counts the weld: a reject calls for further examinations.
  if (whole.ndeResult && !weld.ndeResult && !whole.ndeExcluded) data.ndeSelected = true
  // The form shows a method even where none is stored: the one from the rule, or RT. When the weld
  // becomes selected, the method on show is stored with it.
  if (data.ndeSelected) data.ndeMethod = whole.ndeMethod
  // An excluded weld without a result gives up its selection and its tier goes back to 0. Once
  // there is a result, the selection stays in spite of the exclusion.
  const clearsSelection = whole.ndeExcluded && whole.ndeSelected && !whole.ndeResult
  if (clearsSelection) Object.assign(data, { ndeSelected: false, ndeTier: 0 })

  settle(form)
  if (weld.id === 'new') storeNew(data, addAnother)
  else {
    // The first record is the one that now holds what was typed, normally `weld` itself. An
    // extension of saveTyped may answer another one, and then the drawer moves to that record
    // below.
    const [saved = weld, ...others] = saveTyped(weld, data)
    if (saved !== weld) {
      show(saved.id)
      bringBack(() => commit(saved, ...others))
      return showUndo(`Saved as a weld of its own: the one before it is now ${weld.weldNo}`)
    }
    // saveTyped has already written to `weld`, so its result is the one that was stored, while
    // `whole` still has the one that was typed. If they differ, the user is told which result
    // stands.
    if (whole.ndeResult && weld.ndeResult !== whole.ndeResult) {
      commit(weld, ...others)
      return toast(`Saved as “${weld.ndeResult}”: another report had rejected this weld`)
    }
    commitShown(weld, ...others)
  }
  // The id of a new weld is still "new" here, because storeNew puts the real id on a fresh object
  // and leaves the draft's alone.
  toast(clearsSelection ? 'Excluded from NDE — selection cleared' : weld.id === 'new' ? 'Weld added' : 'Saved')
}

/** Answers all that changed: first the weld that has what was typed. */
export const saveTyped = extendable((weld: WeldRecord, typed: Partial<WeldRecord>): WeldRecord[] => {
  // Both answers are worked out from the weld as it was, so they have to come before the
  // assignment below overwrites it.
  const filed = reportOnFile(weld, typed, pWelds())
  const after = afterTyping(weld, { ...weld, ...typed })
  // Whose number is corrected keeps its own copy.
  const hasCopy = weld.ndeDoc && after.ndeDoc !== ''
  // Later sources win: what follows from the typing overrides the typing, and the filed report
  // overrides both. The filed report is left out when the weld has a document and `after` does not
  // clear it with an empty string.
  Object.assign(weld, typed, after, !hasCopy && filed)
  return [weld]
})

function storeNew(data: Partial<WeldRecord>, addAnother: boolean): void {
  // The id and project stand after the spread so that they win over any such values in the data.
  const stored: WeldRecord = { ...data, id: uid(), projectId: proj().id }
  db.welds.push(stored)
  newWeld = null
  weldLog.at = stored.id
  if (!addAnother) show(stored.id)
  commit(stored)
  weldAdded()
  // Comes last, so the defaults of the next weld are worked out when this one is in db.welds and
  // weldLog.at points to it.
  if (addAnother) addWeld()
}

/** Called once a new weld stands in the log. */
export const weldAdded = extendable((): void => {})

export function installWeldDrawer(): void {
  Object.assign(EXT.actions, {
    'open-weld': (element: HTMLElement) => {
      const id = element.dataset.id ?? ''
      // The arrow keys go on from the weld that was clicked.
      weldLog.at = id
      openWeld(id)
      // The weld log marks the row.
      if (view === 'welds') render()
    },
    'save-weld': () => saveWeld(),
    'save-weld-next': () => saveWeld(true),
    'del-weld': () => deleteWelds([openedWeld ?? ''], 'Weld deleted'),
  })
  command({ name: 'add-weld', label: 'Add weld', icon: 'plus', place: 10, key: 'n', screen: 'welds', run: addWeld })
  installHeatPicker(weldTyped)
  installSuggestions(weldTyped)
  // The state is cleared before next() runs, so whatever closing sets off finds no weld open.
  closeDrawer.extend(next => () => {
    openedWeld = null
    newWeld = null
    dropExamDraft()
    next()
  })
  document.addEventListener('keydown', event => {
    // Cmd+Enter counts as well as Ctrl+Enter. While a dialog lies over the drawer the keys are
    // left to it.
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || !openedWeld || !isDrawerOpen() || isDialogOpen())
      return
    event.preventDefault()
    // Held down, the keys would add weld after weld.
    if (!event.repeat) saveWeld(openedWeld === 'new')
  })
  onSizeUnit((from, to) => {
    for (const field of document.querySelectorAll<HTMLInputElement>('form [name="size"]')) {
      // Read in the old unit and written in the new one: NPS 2 is the pipe of 60.3 mm outside
      // diameter. A size that cannot be converted stays as typed.
      if (field.value) field.value = sizeToEdit(sizeFields(field.value, from), to) || field.value
    }
    for (const field of document.querySelectorAll<HTMLInputElement>('form [name="thk"]')) {
      // Nobody means 3.2 inches: that is why he changes the unit.
      const isMeant = from === 'odmm' || !limitDoubt(field.value, MOST_OF_WELDER)
      // A wall that is not meant keeps its digits: 3.2 typed under inches is still 3.2 after the
      // change to odmm, and now counts as millimetres.
      if (isMeant) field.value = showWall(thicknessTyped(lengthTyped(field.value, from), ''), to) ?? ''
    }
  })
}
