// Isometric drawings: their welds, found on the drawing itself, become new welds of the log.
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import { plural } from '../../../base/kernel/common/text.ts'
import { db, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { extendable } from '../../../base/page/extendable.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { nextWeldNo } from '../../../trade/next-weld-number.ts'
import type { WeldRecord } from '../../welding/common/records.ts'
import { showSize, sizeUnit } from '../../welding/window/size-unit.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import type { SortedDocument } from '../common/channels.ts'
import { type IsoCard, type IsoHeader, type IsoRow, isoCards, numberWelds, wallOf } from '../common/iso-welds.ts'
import { numberOnDrawing } from '../common/weld-rows.ts'
import { takeDocuments } from './kinds.ts'
import { eachInTurn } from './pauses.ts'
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

/** What a sheet tells of its drawing, named as on the welds that come from it. */
type IsoSource = Pick<WeldRecord, 'drawing' | 'system' | 'isoRev' | 'isoDoc' | 'isoDocName'>

/** What other features make of the sheets that are saved, also of those without a new weld. Answers what changed. */
export const takeSheets = extendable((_sheets: readonly IsoSource[]): readonly object[] => [])

type Row = ReviewRow & IsoRow
interface Item extends ReviewItem<IsoHeader, Row>, Pick<IsoCard, 'page' | 'warnings' | 'bom'> {
  rows: Row[]
}

async function reviewIsometrics(documents: readonly SortedDocument[]): Promise<void> {
  const drawings = documents.filter(({ file, stored }) => stored && /\.pdf$/i.test(file))
  const sheets = await askHost(
    'iso:read',
    drawings.map(({ stored }) => stored),
  )
  const pages = new Map(drawings.map((document, at) => [document, sheets[at]]))
  const lineClasses = (proj().settings.lineClasses ?? []).map(({ lineClass }) => lineClass)
  const read = (document: SortedDocument) => isoCards(document, pages.get(document) ?? [], lineClasses)
  const cards = (await eachInTurn(documents, read)).flat()
  numberWelds(cards)
  const isLogged = inLog()
  const items = cards.map(
    ({ header, rows, ...card }): Item => ({
      ...card,
      include: true,
      data: header,
      rows: rows.map(row => ({ ...row, id: uid(), include: !isLogged(header.drawing, row.weldNo) })),
    }),
  )
  const withOwnWall = new Set<Item>()
  await review<Item, Elsewhere>({
    title: () => `Review isometrics (${items.length})`,
    intro:
      'The welds come from the drawing, drawing number, sheet and revision from the title block, line class, wall and material from the text. The wall is the nominal thickness for the pipe schedule of the bill of materials. Welds already in the log are skipped.',
    items,
    inCommon: () => elsewhere(items),
    card,
    saveLabel: () => `Add ${plural(newWelds(items).length, 'weld')}`,
    save,
    edited(item, key, row) {
      if (key === 'thk') withOwnWall.add(item)
      else if (key === 'size' && !row && !withOwnWall.has(item))
        item.data.thk = wallOf(item.data.size, { ...item.data, thk: '' }, item.bom)
    },
    newRow: ({ rows }) => ({
      ...{ id: uid(), include: true, weldNo: nextWeldNo(rows.map(({ weldNo }) => weldNo)) || String(rows.length + 1) },
      ...{ jointType: 'BW', place: 'Shop', size: '', note: '' },
    }),
  })
}

/** Whether the weld log has that weld already. */
function inLog(): (drawing: string, weldNo: string) => boolean {
  const known = memoData('welds by drawing and number', () => new Set(pWelds().map(numberOnDrawing)))
  return (drawing, weldNo) => known.has(numberOnDrawing({ drawing, weldNo }))
}

/** Where that weld of a card comes from, if not from the card; empty for a new one. */
type Elsewhere = (item: Item, row: Row) => string

/** A drawing may come twice, or in two revisions: the newest gives its welds, of two alike the last. */
function elsewhere(items: readonly Item[]): Elsewhere {
  const isLogged = inLog()
  const keyOf = ({ data }: Item, { weldNo }: Row) => `${numberOnDrawing({ ...data, weldNo })} ${data.sheet}`
  const newest = new Map<string, Item>()
  for (const item of items.filter(({ include }) => include))
    for (const row of item.rows.filter(({ include }) => include)) {
      const key = keyOf(item, row)
      if (!isEarlier(item.data.revision, newest.get(key)?.data.revision)) newest.set(key, item)
    }
  return (item, row) => {
    if (isLogged(item.data.drawing, row.weldNo)) return 'already in the log'
    const other = newest.get(keyOf(item, row))
    return other && other !== item ? `also in ${other.document.file}` : ''
  }
}

function newWelds(items: readonly Item[]): { item: Item; row: Row }[] {
  const from = elsewhere(items)
  return items
    .filter(({ include }) => include)
    .flatMap(item => item.rows.map(row => ({ item, row })))
    .filter(({ item, row }) => row.include && row.weldNo.trim() && !from(item, row))
}

const HEADER: [key: keyof IsoHeader, label: string][] = [
  ['drawing', 'Drawing / iso'],
  ['sheet', 'Sheet'],
  ['revision', 'Revision'],
  ['system', 'System'],
  ['lineClass', 'Line class'],
  ['size', 'Size (NPS)'],
  ['thk', 'Wall (in)'],
  ['material', 'Material'],
  ['pNo', 'P-No'],
]

function card(item: Item, at: number, from: Elsewhere): Html {
  const { data, rows, page, warnings, bom } = item
  const added = rows.filter(row => !from(item, row)).length
  return reviewCard(
    item,
    at,
    `${data.drawing}${page === undefined ? '' : ` · page ${page}`}`,
    html`<span class="tag ${added > 0 && 'good'}">${plural(added, 'new weld')}</span>
      ${page !== undefined && html`<span class="tag">read from the drawing</span>`}`,
    html`${warnings.length > 0 && html`<p class="problem">${warnings.join(' · ')}</p>`}
      <div class="fields">${HEADER.map(([key, label]) => reviewField(item, at, key, label))}</div>
      ${
        rows.length > 0
          ? reviewRows(at, 'Welds', rows, columns(item, from))
          : html`<p class="muted">No tagged weld numbers (W1, FW-2, SW-3…) were found. If the welds are plain circled numbers, add them here.</p>`
      }
      ${addRowButton(at, 'Add weld')}
      ${
        bom.length > 0 &&
        html`<details><summary>Bill of materials read (${plural(bom.length, 'item')})</summary>
          <table><thead><tr><th>Item</th><th>Size</th><th>Sch</th><th>Spec</th></tr></thead>
          <tbody>${bom.map(
            ({ desc, size, schedule, spec }) =>
              html`<tr><td>${desc}</td><td>${size}</td><td>${schedule}</td><td>${spec}</td></tr>`,
          )}</tbody></table></details>`
      }`,
  )
}

function columns(item: Item, from: Elsewhere): RowColumn<Row>[] {
  return [
    { key: 'weldNo', label: 'Weld no.', doubt: ({ weldNo }) => !weldNo.trim() && 'Without a number it is not added' },
    { key: 'jointType', label: 'Joint', choices: ['BW', 'SW', 'BR', 'FW'] },
    {
      key: 'size',
      label: 'Size',
      doubt: ({ note }) => /\bSize: (.*)/.exec(note)?.[1],
    },
    ...(sizeUnit() === 'nps' ? [] : [{ label: 'OD', cell: ({ size }: Row) => showSize({ size }) }]),
    { key: 'place', label: 'Shop / field', choices: ['Shop', 'Field', 'Field fit'] },
    { key: 'note', label: 'Notes' },
    {
      label: 'In the log now',
      style: 'wide',
      cell: row => (from(item, row) ? html`<span class="tag">${from(item, row)}</span>` : 'new'),
    },
  ]
}

function save(items: Item[]): Problem<Item> | undefined {
  const nameless = items.find(({ data }) => !data.drawing.trim())
  if (nameless) {
    return { item: nameless, key: 'drawing', text: `${nameless.document.file}: give the drawing number first` }
  }
  const welds = newWelds(items).map(({ item, row }) => weldOf(item, row))
  const ticked = items.flatMap(({ rows }) => rows).filter(({ include }) => include).length
  takeUndo('isometrics')
  db.welds.push(...welds)
  const others = takeSheets(items.map(sourceOf))
  closeReview()
  commit(...welds, ...others)
  go('welds')
  const skipped = ticked - welds.length
  showUndo(
    `Isometrics: ${plural(welds.length, 'weld')} added to the weld log${
      skipped > 0 ? `, ${skipped} already there` : ''
    }. Add the WPS, welder and date as they are welded.`,
  )
  return undefined
}

const sourceOf = ({ data, document }: Item): IsoSource => ({
  drawing: data.drawing.trim(),
  system: data.system,
  ...{ isoDoc: document.stored, isoDocName: document.file, isoRev: data.revision },
})

function weldOf(item: Item, { weldNo, jointType, place, size, note }: Row): WeldRecord {
  const { data, bom } = item
  const { sheet, lineClass, material, pNo } = data
  return {
    id: uid(),
    projectId: proj().id,
    weldNo: weldNo.trim(),
    ...sourceOf(item),
    ...{ sheet, lineClass, material, pNo },
    size: size || data.size,
    thk: wallOf(size, data, bom),
    jointType: jointType || 'BW',
    visual: '',
    notes: note || (place === 'Shop' ? '' : place === 'Field' ? 'Field weld' : 'Field fit weld'),
  }
}

export function installIsoReview(): void {
  takeDocuments('iso', {
    name: 'isometric',
    title: 'Upload isometric drawings',
    hasWelds: true,
    extensions: ['pdf'],
    take: reviewIsometrics,
  })
}
