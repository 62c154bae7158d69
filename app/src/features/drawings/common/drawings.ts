// Drawings and their revisions: which welds stand on a drawing, and which were recorded on an older revision of it.
import { isRealDay } from '../../../base/kernel/common/days.ts'
import type { Day, QcFlag } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { isAsBuilt, isEarlier, revOlder } from '../../../base/kernel/common/revisions.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { isCutOut } from '../../welding/common/cut-out.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { AS_BUILT, type DrawingRecord } from './records.ts'

/** "ISO 1001.A" and "iso1001_a" are one drawing. */
export const normDwg = (number: string | undefined): string => nameKey(number).replace(/\s/g, '').replace(/[._]/g, '-')

/** The drawing that a weld stands on, by the number on the weld. Of two with one number the first holds. */
export function drawingFinder(drawings: readonly DrawingRecord[]): (number?: string) => DrawingRecord | undefined {
  const byNumber = new Map(drawings.toReversed().map(drawing => [normDwg(drawing.number), drawing]))
  return remember(number => (number ? byNumber.get(normDwg(number)) : undefined))
}

/** An as-built asks nothing of the welds that it shows: they are held against the revision before it. */
export function isOnOldRev(weld: WeldRecord, drawing: DrawingRecord): boolean {
  const { isoRev } = weld
  const { rev, builtTo = isAsBuilt(rev) ? '' : rev } = drawing
  const isOfAsBuilt = isAsBuilt(isoRev) || nameKey(isoRev) === nameKey(rev)
  return Boolean(isoRev && builtTo) && !(builtTo !== rev && isOfAsBuilt) && revOlder(isoRev, builtTo) && !isCutOut(weld)
}

/** What a weld or an isometric tells of its drawing. */
type Source = Pick<WeldRecord, 'drawing' | 'system' | 'isoRev' | 'isoDoc' | 'isoDocName'>

/** The revisions that a weld names. Its isometric is not that of a later one, which only an imported log tells. */
export const revisionsOf = (weld: WeldRecord): Source[] =>
  weld.isoRevInLog ? [weld, { drawing: weld.drawing, system: weld.system, isoRev: weld.isoRevInLog }] : [weld]

/** The drawings that only the weld log names, or only new isometrics, each as a record to begin with. */
export function drawingsOfLog(
  welds: readonly Source[],
  drawings: readonly DrawingRecord[],
): Omit<DrawingRecord, 'id' | 'projectId'>[] {
  const known = new Set(drawings.map(({ number }) => normDwg(number)))
  const normal = remember(normDwg)
  const found = new Map<string, Omit<DrawingRecord, 'id' | 'projectId'>>()
  for (const source of welds) {
    const { drawing = '', isoRev = '', system = '' } = source
    const key = normal(drawing)
    if (!key || known.has(key)) continue
    const one = found.get(key)
    if (!one) found.set(key, { ...blankDrawing(drawing), rev: isoRev, title: system, ...fileOf(source) })
    else if (isoRev && (!one.rev || isEarlier(one.rev, isoRev))) Object.assign(one, { rev: isoRev, ...fileOf(source) })
  }
  return [...found.values()]
}

/** The file of a revision; that of the one before it would pass for it. */
const fileOf = ({ isoDoc = '', isoDocName = '' }: Source) => ({ doc: isoDoc, docName: isoDocName })

export const blankDrawing = (number: string): Omit<DrawingRecord, 'id' | 'projectId'> => ({
  number: number.trim(),
  type: 'Isometric',
  rev: '',
  revDate: '',
  status: 'IFC',
  title: '',
  notes: '',
  history: [],
  doc: '',
})

/**
 * An isometric that came with a later revision raises its drawing. A revision that somebody took back, because it
 * was misread, does so no more. Answers the drawings that changed.
 */
export function raiseRevisions(
  welds: readonly Source[],
  drawings: readonly DrawingRecord[],
  today: Day,
): DrawingRecord[] {
  const drawingOf = drawingFinder(drawings)
  const raised = new Set<DrawingRecord>()
  for (const source of welds) {
    const { isoRev } = source
    const drawing = isoRev && drawingOf(source.drawing)
    if (!drawing || drawing.misread?.includes(isoRev)) continue
    const isFileMissing = !drawing.doc && Boolean(source.isoDoc) && nameKey(drawing.rev) === nameKey(isoRev)
    if (!drawing.rev || isFileMissing) Object.assign(drawing, { rev: isoRev, ...(!drawing.doc && fileOf(source)) })
    else if (isEarlier(drawing.rev, isoRev) || isNewAsBuilt(drawing, isoRev)) {
      const status = isAsBuilt(isoRev) ? AS_BUILT : drawing.status
      supersede(drawing, { rev: isoRev, revDate: today, status }, today, 'Newer revision uploaded with the isometrics')
      Object.assign(drawing, fileOf(source))
    } else continue
    raised.add(drawing)
  }
  return [...raised]
}

/** It follows any other, and none that followed it. */
const isNewAsBuilt = ({ rev, history }: DrawingRecord, next: string): boolean =>
  isAsBuilt(next) && !isAsBuilt(rev) && !history.some(earlier => nameKey(earlier.rev) === nameKey(next))

/** Puts the current revision into the history, and the next one in its place. */
export function supersede(
  drawing: DrawingRecord,
  next: Pick<DrawingRecord, 'rev' | 'revDate' | 'status'>,
  today: Day,
  note: string,
): void {
  const { rev, revDate, doc, status, history, builtTo = rev } = drawing
  if (rev) drawing.history = [...history, { rev, date: revDate, doc, status, superseded: today, note }]
  const isDrawnAfter = next.status === AS_BUILT || isAsBuilt(next.rev)
  Object.assign(drawing, next, { builtTo: isDrawnAfter ? builtTo : undefined })
}

const category = 'Drawings'

export function* drawingFlags(welds: readonly WeldRecord[], drawings: readonly DrawingRecord[]): Steps<QcFlag[]> {
  const flags: QcFlag[] = []
  if (drawings.length === 0) return flags
  const drawingOf = drawingFinder(drawings)
  for (const part of inParts(welds)) {
    yield
    for (const weld of part) {
      const { id: weldId, weldNo } = weld
      const drawing = drawingOf(weld.drawing)
      if (drawing) for (const flag of weldFlags(weld, drawing)) flags.push({ category, weldId, weldNo, ...flag })
      else if (weld.drawing) {
        flags.push({
          severity: 'info',
          category,
          message: `Weld ${weldNo}: drawing ${weld.drawing} is not in the drawing register`,
          weldId,
          weldNo,
          view: 'drawings',
          group: 'dwg-missing',
          groupMsg: '{n} weld(s) are on drawings not in the drawing register',
        })
      }
    }
  }
  return flags
}

function weldFlags(weld: WeldRecord, drawing: DrawingRecord): Omit<QcFlag, 'category'>[] {
  const { weldNo } = weld
  const { id, number, rev, status } = drawing
  const flags: Omit<QcFlag, 'category'>[] = []
  if (isOnOldRev(weld, drawing)) {
    flags.push({
      severity: 'medium',
      message: `Weld ${weldNo} was recorded on ${number} rev ${weld.isoRev}; the current revision is ${rev} — check the weld against it`,
      group: `dwg-old|${id}`,
      groupMsg: `{n} weld(s) on ${number} are on an older revision than rev ${rev}`,
    })
  }
  if (status === 'Hold' && !isRealDay(weld.weldDate)) {
    flags.push({
      severity: 'info',
      message: `Weld ${weldNo}: drawing ${number} is on HOLD`,
      group: `dwg-hold|${id}`,
      groupMsg: `{n} unwelded weld(s) are on ${number}, which is on HOLD`,
    })
  }
  if (status === 'Void') flags.push({ severity: 'medium', message: `Weld ${weldNo}: drawing ${number} is VOID` })
  return flags
}
