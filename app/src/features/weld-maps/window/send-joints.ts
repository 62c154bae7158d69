// Sends the joints into the weld log of the project that is open in the main window.
import { plural } from '../../../base/kernel/common/text.ts'
import { askConfirm } from '../../../base/page/dialogs.ts'
import { ACTIONS, INPUTS } from '../../../base/page/events.ts'
import { type Choice, field, options } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showFailure, toast } from '../../../base/page/toast.ts'
import type { LogTarget } from '../common/channels.ts'
import { countShared, handOffRows, type NumberKind, numberOf } from '../common/hand-off.ts'
import { type NumberedRow, printedNo } from '../common/weld-numbers.ts'
import { isTabShown, redraw } from './frame.ts'
import { askHost } from './host.ts'
import { allRows } from './numbers.ts'
import { adopt, editProject, project, projectOpened } from './open-project.ts'
import { countToRead } from './read-sheets.ts'
import { namesTwice } from './revised-sheets.ts'
import { settleNumbers } from './settle-numbers.ts'

/** Nothing until the host has answered; null while the main window is closed. */
let target: LogTarget | null | undefined
/**
 * True from the last question answered until the host has answered or failed; it keeps the button
 * disabled meanwhile.
 */
let isSending = false
/** What was said of the last joints that were sent. */
let said = ''

/**
 * Replaces the target for the whole module and redraws, so both the text and the button follow
 * what the host says.
 */
export async function askForTarget(): Promise<void> {
  target = await askHost('wm:qms:target')
  void redraw()
}

/** The numbers on the drawings, where every joint has one. */
const numberBy = (rows: readonly NumberedRow[]): NumberKind =>
  project!.settings.qmsNumberBy ?? (rows.length > 0 && rows.every(printedNo) ? 'epcId' : 'weldNo')

/**
 * Draws the box from the rows it is given; the first of them supplies the examples in the list of
 * number kinds.
 */
export function sendBox(rows: readonly NumberedRow[]): Html {
  const [first] = rows
  const kinds: Choice[] = [
    ['weldNo', `Tolvex number (${first?.weldNo ?? 'W-001'})`],
    ['clientId', `Client weld ID (${first?.clientId || '—'})`],
    ['epcId', 'Weld no. printed on the drawing'],
  ]
  // A target not yet known and a closed main window both disable the button, as do an empty
  // package and sheets still to be read.
  const isReady = target && rows.length > 0 && countToRead() === 0 && !isSending
  return html`<section class="card"><h2>Send to the Tolvex ZOD weld log</h2>
    <p>${where()}</p>
    <div class="fields between">${field(
      'Weld number in the ZOD log',
      html`<select data-input="number-by">${options(kinds, numberBy(rows))}</select>`,
    )}</div>
    <p class="muted">Drawing, sheet, system, size, material and joint type come across, field welds are marked in the notes, and HOLD joints arrive on hold. A weld already in the log (same drawing and weld number) keeps everything your team has entered — only blank fields are filled. Line class is read from the drawing number where it can be.</p>
    <div class="buttons between"><button class="button main-action" data-act="send-joints" data-once ${
      !isReady && html`disabled`
    }>Send ${plural(rows.length, 'joint')} to the weld log</button></div>
    ${said && html`<p><b>${said}</b></p>`}</section>`
}

/**
 * Undefined has to be tested before the general check, which would take it for a closed window.
 */
function where(): Html | string {
  if (target === undefined) return 'Finding the open Tolvex ZOD project…'
  if (!target) return 'The Tolvex ZOD window is not open.'
  const { name, welds } = target
  return html`Goes into the project open in Tolvex ZOD: <b>${name}</b> (${plural(welds, 'weld')} in its log now). To send somewhere else, switch project in Tolvex ZOD first.`
}

/**
 * Asks for the target afresh, settles changed numbers, puts the remaining questions, and sends
 * after that. Stopping at a question sends nothing, though numbers settled before it stay settled.
 */
async function sendJoints(): Promise<void> {
  const open = project!.id
  // What the user saw when clicking. If the host now names another project, or none was known
  // before, the user is asked whether that one is meant.
  const before = target
  await askForTarget()
  if (!target) return showFailure('The Tolvex ZOD window is closed.')
  // Held apart from the module's target, which a focus event can replace while a dialog is open.
  const to = target
  const by = numberBy(allRows())
  const { lastQmsSend: last, drawings } = project!
  // The numbers of the last send count if it went to a project of this name; otherwise there is
  // nothing to compare with.
  const numbers = (last?.to === to.name && last.numbers) || {}
  const question = {
    than: 'than when they were last sent',
    known: 'The weld log knows them by the old ones, with all that was recorded there.',
    label: 'Renumber the log',
    canKeep: by === 'weldNo',
  }
  if (!(await settleNumbers(numbers, question, handOffRows(allRows(), by, drawings)))) return
  // Read again, because keeping the old numbers has edited the project.
  const rows = allRows()
  // A joint sent as W-002 that is W-003 now carries W-002 along as sentAs. Joints that are new or
  // unchanged go without it.
  const sent = handOffRows(rows, by, project!.drawings).map(row => {
    const sentAs = numbers[row.id]
    return sentAs && sentAs !== row.weldNo ? { ...row, sentAs } : row
  })
  // One dialog after another; the first refusal ends the sending.
  for (const question of questions(rows, by, countShared(sent), before?.id === to.id ? '' : to.name))
    if (!(await askConfirm(question, { ok: 'Send' }))) return
  isSending = true
  void redraw()
  try {
    const answer = await askHost('wm:qms:send', { to: to.id, from: project!.name, numberBy: by, rows: sent })
    toast('Sent to the Tolvex ZOD weld log')
    // Another project may have been opened during the wait. The answer and the numbers belong to
    // the one that was sent, so they are not recorded in its place.
    if (project?.id !== open) return
    said = answer
    // By joint id, as the next send compares them.
    const sentNumbers = Object.fromEntries(sent.map(({ id, weldNo }) => [id, weldNo]))
    const lastQmsSend = { at: new Date().toISOString(), to: to.name, rows: sent.length, numbers: sentNumbers }
    adopt(state => ({ ...state, lastQmsSend }))
  } catch (failure) {
    showFailure((failure as Error).message)
  } finally {
    // Runs after success, failure and the early return alike. Asking again also brings the weld
    // count up to date and redraws the button.
    isSending = false
    void askForTarget()
  }
}

/** What the user should know first. `other` is the name of a project that is open in place of the one shown. */
function questions(rows: readonly NumberedRow[], by: NumberKind, shared: number, other: string): string[] {
  // Counts by the chosen kind: with epcId, a joint without a printed number is blank even if it
  // has a running one.
  const blank = rows.filter(row => !numberOf(row, by)).length
  const kind = by === 'epcId' ? 'weld number on the drawing' : 'number of that kind'
  // Conditions that don't hold leave false in the list, and the filter drops it. The order here is
  // the order in which the user is asked.
  return [
    other !== '' && `Another project is open in Tolvex ZOD now: ${other}. Send the joints there?`,
    namesTwice() !== '' && `In the package twice: ${namesTwice()}. Their welds would be in the log twice. Send anyway?`,
    blank > 0 &&
      `${plural(blank, 'joint has', 'joints have')} no ${kind}. They will use the Tolvex number instead. Send anyway?`,
    shared > 0 &&
      `${plural(shared, 'joint')} share their drawing and weld number with another, and would be one weld in the log. Choose another number, or send anyway?`,
  ].filter(text => typeof text === 'string')
}

export function installSendJoints(): void {
  // Once chosen, the kind is stored with the project and goes before the automatic choice in
  // numberBy.
  INPUTS['number-by'] = ({ value }) =>
    editProject(({ settings }) => {
      settings.qmsNumberBy = value as NumberKind
    })
  ACTIONS['send-joints'] = sendJoints
  // What was said of one project must not stand under the next, so it is cleared before the rest
  // of the opening runs.
  projectOpened.extend(next => () => {
    said = ''
    next()
  })
  // Meanwhile another project may have been opened in the main window.
  window.addEventListener('focus', () => isTabShown('export') && void askForTarget())
}
