// Takes the joints of a weld map into the weld log of a project. What the team has entered there stays: of a weld that
// the log has already, only the blanks are filled in.
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { inShort, plural } from '../../../base/kernel/common/text.ts'
import { applyWeldRows, type ImportedRow } from '../../intake/common/weld-rows.ts'
import { renumber } from '../../welding/common/former-numbers.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { lineClassFromRef } from '../../welding/common/weld-entry.ts'
import { mayBeOnSheet, weldIdentity } from '../../welding/common/weld-identity.ts'
import { type HandOff, type HandOffRow, keyOf } from './hand-off.ts'
import { jointsInLog } from './joints-in-log.ts'

interface WeldLog {
  project: Project
  /** Of all projects; new ones are added. */
  welds: WeldRecord[]
  newId: () => string
  /** Called right before the first change. */
  beforeChange?: () => void
}

/** Answers what changed, and what is said of it. */
export function takeJoints({ from, numberBy, rows }: HandOff, log: WeldLog): { changed: WeldRecord[]; said: string } {
  if (rows.length === 0) throw new Error('No joints to send.')
  const { project, welds } = log
  const sent = rows.filter(({ weldNo }) => weldNo.trim())
  if (sent.length === 0) throw new Error('None of the joints has a weld number.')
  const logged = ofProject(welds, project.id)
  const renumbered = followNumbers(sent, logged, log.beforeChange)
  const numbersSaid = renumbered.length > 0 && `${plural(renumbered.length, 'weld')} renumbered in the weld log`
  const { known, barred } = jointsInLog(sent, logged, numberBy)
  const left = barred.length > 0 && ` · not sent, since the log has another weld of that number: ${namesOf(barred)}`

  const filled = [...known].flatMap<ImportedRow>(([row, weld]) => blanksOf(weld, row, project) ?? [])
  const news = sent.filter(row => !known.has(row) && !barred.includes(row))
  const kept = known.size - filled.length
  if (news.length + filled.length === 0) {
    const said = `All ${plural(kept, 'joint')} are already in the weld log — nothing changed (existing entries are never overwritten).`
    return { changed: renumbered, said: (numbersSaid || said) + (left || '') }
  }

  if (renumbered.length === 0) log.beforeChange?.()
  const before = welds.length
  const values = [...filled, ...news.map(row => valuesOf(row, project))]
  const { summary } = atOnce(applyWeldRows(values, { ...log, isExact: true }))
  const added = welds.slice(before)
  // Who reads the drawing finds no such number on it.
  const places = new Map(news.map(row => [keyOf(row), row.weldNo !== row.printedNo && row.isoPlace]))
  for (const weld of added) {
    const isoPlace = places.get(keyOf(weld))
    Object.assign(weld, { wmProject: from.slice(0, 80) || 'Weld Map', ...(isoPlace && { isoPlace }) })
    weld.source ??= 'Weld Map builder'
  }
  const same = kept > 0 && ` · ${plural(kept, 'weld')} already in the log with nothing blank to fill, left as entered`
  const said = [
    summary(() => true),
    numbersSaid && ` · ${numbersSaid}`,
    same,
    left,
    twice(added, logged, new Set(known.values())),
  ]
  return { changed: [...known.values(), ...added], said: said.filter(Boolean).join('') }
}

/** Gives welds the new numbers of their joints, unless another weld has one. All at once: 2 becomes 3, and 3 becomes 4. */
function followNumbers(rows: readonly HandOffRow[], logged: readonly WeldRecord[], begin?: () => void): WeldRecord[] {
  const byNumber = new Map(logged.map(weld => [keyOf(weld), weld]))
  const wanted = rows.flatMap(row => {
    const weld = row.sentAs && byNumber.get(keyOf({ ...row, weldNo: row.sentAs }))
    return weld ? [{ weld, weldNo: row.weldNo.trim() }] : []
  })
  // Of joints that share a number the first one's weld gets it.
  const byWanted = Map.groupBy(wanted, ({ weld, weldNo }) => keyOf({ ...weld, weldNo }))
  let moves = [...byWanted.values()].map(([first]) => first!)
  for (let count = -1; count !== moves.length; ) {
    count = moves.length
    const moving = new Set(moves.map(({ weld }) => weld))
    moves = moves.filter(({ weld, weldNo }) => {
      const other = byNumber.get(keyOf({ ...weld, weldNo }))
      return !other || moving.has(other)
    })
  }
  if (moves.length > 0) begin?.()
  for (const { weld, weldNo } of moves) renumber(weld, weldNo)
  return moves.map(({ weld }) => weld)
}

const namesOf = (rows: readonly HandOffRow[]): string =>
  inShort(rows.map(({ weldNo, drawing }) => `${weldNo} on ${drawing}`))

/** Where the log has further welds of a sheet that got new ones, they are probably the same by other numbers. */
function twice(added: readonly WeldRecord[], logged: readonly WeldRecord[], found: ReadonlySet<WeldRecord>): string {
  const drawingOf = ({ drawing }: WeldRecord) => weldIdentity({ drawing })
  const known = new Set([...found].map(drawingOf))
  // What a weld map sent before and has no more is another joint, as long as it still knows the rest.
  const isLeft = (weld: WeldRecord) => !found.has(weld) && !(weld.wmProject && known.has(drawingOf(weld)))
  const others = Map.groupBy(logged.filter(isLeft), drawingOf)
  const mayBeTwice = (weld: WeldRecord) => others.get(drawingOf(weld))?.some(other => mayBeOnSheet(other, weld))
  const names = new Set(added.filter(mayBeTwice).map(({ drawing = '' }) => drawing))
  return names.size > 0
    ? ` · the log had welds by other numbers on ${inShort([...names])}: see that none is there twice`
    : ''
}

/** As a row of a log. Blank cells would say that there is nothing. */
function valuesOf(row: HandOffRow, project: Project): ImportedRow {
  const { weldNo, drawing, sheet, system, spool, size, material, jointType, line, hold } = row
  const lineClass = lineClassFromRef(project, drawing) ? '' : lineClassFromRef(project, line)
  const others = { sheet, system, spool, size: String(size), material, jointType, lineClass, notes: notesOf(row) }
  return {
    weldNo: weldNo.trim(),
    drawing,
    ...Object.fromEntries(Object.entries(others).filter(([, text]) => text.trim())),
    ...(hold && { hold: 'HOLD' }),
  }
}

function notesOf({ notes, shopField, line, tolvexNo, clientId, weldNo, hold }: HandOffRow): string {
  const all = [
    ...notes.split(/;\s*/),
    shopField === 'Field' ? 'Field weld' : '',
    line && `Line ${line}`,
    tolvexNo !== weldNo ? `Tolvex no. ${tolvexNo}` : '',
    clientId && clientId !== weldNo ? `Client ID ${clientId}` : '',
    hold && !/hold/i.test(notes) ? 'HOLD' : '',
  ]
  const isFirst = (text: string, at: number) => all.findIndex(one => one.toLowerCase() === text.toLowerCase()) === at
  return all.filter((text, at) => text && isFirst(text, at)).join('; ')
}

/** Nothing when the weld has a value for each. A hold comes with its note: whoever released it has written there. */
function blanksOf(weld: WeldRecord, row: HandOffRow, project: Project): ImportedRow | undefined {
  const { weldNo = '', drawing = '', sheet } = weld
  const { weldNo: _, drawing: __, hold, ...values } = valuesOf({ ...row, weldNo }, project)
  const isBlank = (key: string) => !String(weld[key as keyof WeldRecord] ?? '').trim() && !(key === 'size' && weld.od)
  const blanks = Object.fromEntries(Object.entries(values).filter(([key]) => isBlank(key)))
  if (Object.keys(blanks).length === 0) return undefined
  return { ...blanks, weldNo, drawing, ...(sheet && { sheet }), ...(hold && blanks.notes && { hold }) }
}
