// The joints of a weld map on their way into the weld log of a project. What the team has entered there stays: of a
// weld that the log has already, only the blanks are filled in.
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { inShort, plural } from '../../../base/kernel/common/text.ts'
import { applyWeldRows, type ImportedRow, weldFinder } from '../../intake/common/weld-rows.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { lineClassFromRef } from '../../welding/common/weld-entry.ts'
import { weldIdentity } from '../../welding/common/weld-identity.ts'
import type { WeldMapSettings } from './records.ts'
import { type NumberedRow, printedNo } from './weld-numbers.ts'

export type NumberKind = NonNullable<WeldMapSettings['qmsNumberBy']>

type Taken = 'clientId' | 'drawing' | 'sheet' | 'system' | 'spool' | 'size' | 'material' | 'jointType' | 'line'

export interface HandOffRow extends Pick<NumberedRow, Taken | 'id' | 'shopField' | 'notes' | 'hold'> {
  /** As the log is to have it. */
  weldNo: string
  /** The builder's own. */
  tolvexNo: string
}

export interface HandOff {
  /** Id of the project whose weld log the user was shown. */
  to: string
  /** Name of the weld map. */
  from: string
  numberBy: NumberKind
  rows: HandOffRow[]
}

/** Empty when the joint has none of that kind. */
export const numberOf = (row: NumberedRow, kind: NumberKind): string =>
  (kind === 'epcId' ? printedNo(row) : row[kind]).trim()

/** A joint without a number of the chosen kind goes by the builder's own. */
export const handOffRows = (rows: readonly NumberedRow[], numberBy: NumberKind): HandOffRow[] =>
  rows.map(row => {
    const { id, weldNo, clientId, drawing, sheet, system, spool, size, material, jointType, line } = row
    const { shopField, notes, hold } = row
    return {
      ...{ id, clientId, drawing, sheet, system, spool, size, material, jointType, line, shopField, notes, hold },
      weldNo: numberOf(row, numberBy) || weldNo,
      tolvexNo: weldNo,
    }
  })

/** Joints that would be one weld with another, since they share its drawing and number. */
export const countShared = (rows: readonly HandOffRow[]): number =>
  [...Map.groupBy(rows, weldIdentity).values()].filter(({ length }) => length > 1).flat().length

/** Joints that the log knows by the numbers that they had when they were last sent, as "W-012, now W-013". */
export const renumberedSince = (rows: readonly HandOffRow[], sent: Readonly<Record<string, string>> = {}): string[] =>
  rows.flatMap(({ id, weldNo }) => (sent[id] && sent[id] !== weldNo ? `${sent[id]}, now ${weldNo}` : []))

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
  const sent = rows.filter(({ weldNo }) => weldNo.trim()).map(row => valuesOf(row, project))
  if (sent.length === 0) throw new Error('None of the joints has a weld number.')
  // A drawing calls 4 what the log may call W-04. The builder's running numbers are none of a drawing's.
  const logged = ofProject(welds, project.id)
  const find = atOnce(weldFinder(logged, sent, numberBy !== 'epcId'))
  const found = new Set<WeldRecord>()
  const filled = new Set<WeldRecord>()
  const news = sent.flatMap<ImportedRow>(row => {
    const weld = find(row)
    if (!weld) return row
    found.add(weld)
    const blanks = blanksOf(weld, row)
    if (!blanks) return []
    filled.add(weld)
    return { ...blanks, weldNo: weld.weldNo!, drawing: weld.drawing ?? '' }
  })
  const kept = sent.length - news.length
  if (news.length === 0) {
    const said = `All ${plural(kept, 'joint')} are already in the weld log — nothing changed (existing entries are never overwritten).`
    return { changed: [], said }
  }
  log.beforeChange?.()
  const before = welds.length
  const { summary } = atOnce(applyWeldRows(news, { ...log, isExact: true }))
  const added = welds.slice(before)
  for (const weld of added) {
    weld.wmProject = from.slice(0, 80) || 'Weld Map'
    weld.source ??= 'Weld Map builder'
  }
  const left = kept > 0 && ` · ${plural(kept, 'weld')} already in the log with nothing blank to fill, left as entered`
  const said = [summary(() => true), left, twice(added, logged, found)].filter(Boolean).join('')
  return { changed: [...filled, ...added], said }
}

/** Where the log has welds of a drawing, and none that was sent, they are probably the same by other numbers. */
function twice(added: readonly WeldRecord[], logged: readonly WeldRecord[], found: ReadonlySet<WeldRecord>): string {
  const drawingOf = ({ drawing }: WeldRecord) => weldIdentity({ drawing })
  const known = new Set([...found].map(drawingOf))
  const others = new Set(logged.map(drawingOf).filter(drawing => !known.has(drawing)))
  const names = new Set(added.filter(weld => others.has(drawingOf(weld))).map(({ drawing = '' }) => drawing))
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
function blanksOf(weld: WeldRecord, { weldNo, drawing, hold, ...values }: ImportedRow): ImportedRow | undefined {
  const isBlank = (key: string) => !String(weld[key as keyof WeldRecord] ?? '').trim() && !(key === 'size' && weld.od)
  const blanks = Object.fromEntries(Object.entries(values).filter(([key]) => isBlank(key)))
  if (Object.keys(blanks).length === 0) return undefined
  return { ...blanks, ...(hold && blanks.notes && { hold }) }
}
