// Merges the workbook that the client marked up into the rows of the plan.
import type { SheetRow } from '../../../base/kernel/common/records.ts'
import type { ItpRow, Point } from './records.ts'
import { numbered } from './sections.ts'

interface MergedMarkup {
  rows: ItpRow[]
  changed: number
  added: number
  /** Rows whose ID the plan does not know. */
  ignored: number
  /** Activities that the client's file does not hold any more. */
  missing: string[]
}

/** `isAsSent`: nobody has changed the plan since, so that what differs is the client's. */
export function mergeClient(
  rows: readonly ItpRow[],
  sheetRows: readonly SheetRow[],
  newId: () => string,
  isAsSent = false,
): MergedMarkup {
  const merged = rows.map(row => ({ ...row }))
  const counts = { changed: 0, added: 0, ignored: 0 }
  const returned = new Set<string>()
  for (const sheetRow of sheetRows) {
    const cell = cellsOf(sheetRow)
    const id = cell('id')
    returned.add(id)
    const known = id && merged.find(row => row.id === id)
    if (known) {
      if (marksUp(known, cell, isAsSent ? writtenOver(known, sheetRow) : [])) counts.changed++
    } else if (id) counts.ignored++
    else if (cell('activity') && !isAddedBefore(merged, cell)) {
      merged.push(clientRow(cell, newId()))
      counts.added++
    }
  }
  const missing = rows.filter(({ id }) => !returned.has(id)).map(({ activity }) => activity)
  return { rows: numbered(merged), ...counts, missing }
}

type Cell = (...headings: string[]) => string

/** The first of the headings whose cell is not empty. */
function cellsOf(sheetRow: SheetRow): Cell {
  const cells = new Map<string, string>()
  for (const [heading, value] of Object.entries(sheetRow)) {
    const text = String(value ?? '').trim()
    const name = heading.trim().toLowerCase()
    if (text && !cells.has(name)) cells.set(name, text)
  }
  return (...headings) => headings.map(heading => cells.get(heading)).find(Boolean) ?? ''
}

/** "Client hold" is H, "Not required" and "N/A" are none. */
export function pointOf(text: string): Point {
  if (/^\W*(?:no|not|none|n\/?a)\b/i.test(text)) return ''
  return (/\b[HWRSI]/i.exec(text)?.[0].toUpperCase() ?? '') as Point
}

/** The section of activities that the client adds without one. */
const NEW_PHASE = 'Client added'

/** The same file may be read twice. */
const isAddedBefore = (rows: readonly ItpRow[], cell: Cell): boolean =>
  rows.some(({ source, activity, phase }) => {
    const isSame = activity === cell('activity') && phase === (cell('phase') || NEW_PHASE)
    return source === 'client' && isSame
  })

const OUR_COLUMNS = {
  ...{ activity: 'Activity', specRef: 'Spec ref', codeRef: 'Code ref', criteria: 'Acceptance criteria' },
  ...{ record: 'Verifying record', extent: 'Extent', qc: 'Contractor QC', notice: 'Notice' },
} as const

/** What the client has changed in our own columns: "Extent: 20 %". Some return no more than the ID and their point. */
function writtenOver(row: ItpRow, sheetRow: SheetRow): string[] {
  const plain = (value: unknown) =>
    String(value ?? '')
      .replace(/\s+/g, ' ')
      .trim()
  return (Object.keys(OUR_COLUMNS) as (keyof typeof OUR_COLUMNS)[]).flatMap(key => {
    const heading = OUR_COLUMNS[key]
    const text = plain(sheetRow[heading])
    const isGiven = text !== '' || (heading in sheetRow && plain(sheetRow[OUR_COLUMNS.activity]) !== '')
    return isGiven && text !== plain(row[key]) ? `${heading}: ${text || 'struck out'}` : []
  })
}

function marksUp(row: ItpRow, cell: Cell, writtenOver: readonly string[]): boolean {
  const before = [row.client, row.tpi, row.clientComments ?? '']
  const [client, tpi, comments] = [cell('client'), cell('third party', 'tpi'), cell('client comments', 'comments')]
  if (client) row.client = pointOf(client)
  if (tpi) row.tpi = pointOf(tpi)
  if (comments) row.clientComments = comments
  const others = writtenOver.filter(text => !row.clientComments?.includes(text))
  if (others.length > 0) row.clientComments = [row.clientComments, ...others].filter(Boolean).join('; ')
  const isChanged = [row.client, row.tpi, row.clientComments ?? ''].some((value, at) => value !== before[at])
  if (isChanged) row.clientChanged = true
  return isChanged
}

const clientRow = (cell: Cell, id: string): ItpRow => ({
  id,
  step: 0,
  phase: cell('phase') || NEW_PHASE,
  activity: cell('activity'),
  specRef: cell('spec ref', 'spec reference'),
  codeRef: cell('code ref', 'code reference'),
  criteria: cell('acceptance criteria', 'criteria'),
  record: cell('verifying record', 'record'),
  extent: cell('extent'),
  qc: pointOf(cell('contractor qc', 'qc')) || 'I',
  client: pointOf(cell('client')) || 'H',
  tpi: pointOf(cell('third party', 'tpi')),
  notice: cell('notice'),
  source: 'client',
  clientChanged: true,
  clientComments: cell('client comments', 'comments'),
  comments: '',
})
