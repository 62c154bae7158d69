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
import { weldIdentity } from '../../welding/common/weld-identity.ts'
import { showSize, sizeUnit } from '../../welding/window/size-unit.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import type { SortedDocument } from '../common/channels.ts'
import { type IsoHeader, isoCards, shareLineClasses, wallOf } from '../common/iso-welds.ts'
import { numberWelds } from '../common/welds-in-place.ts'
import {
  type IsoSource,
  type Item,
  type Row,
  type Standing,
  type StandingOf,
  sourceOf,
  standingOf,
  weldOf,
} from './iso-item.ts'
import { takeDocuments } from './kinds.ts'
import { eachInTurn } from './pauses.ts'
import { closeReview, type Problem, review } from './review.ts'
import { addRowButton, type RowColumn, reviewCard, reviewField, reviewRows } from './review-card.ts'

/** What other features make of the sheets that are saved, also of those without a new weld. Answers what changed. */
export const takeSheets = extendable((_sheets: readonly IsoSource[]): readonly object[] => [])

/** Which revision of the drawing is on record: that of its welds, or of a register. */
export const recordedRevision = extendable((drawing: string): string => {
  const latest = memoData('revisions that welds are on', () => {
    const found = new Map<string, string>()
    for (const { drawing, isoRev } of pWelds()) {
      const key = weldIdentity({ drawing })
      // Welds of one drawing may stand on different revisions. With A, then C, then B, the entry
      // ends at C, because an earlier revision never replaces a later one. Welds without a
      // revision are passed over.
      if (isoRev && !isEarlier(isoRev, found.get(key))) found.set(key, isoRev)
    }
    return found
  })
  // An empty answer means that no weld of the drawing carries a revision. isRevised relies on this
  // to tell a first drawing from a new revision.
  return latest.get(weldIdentity({ drawing })) ?? ''
})

/**
 * Reads the documents into items, then hands them to the review. The same item objects are edited
 * in the cards, counted for the button's label and finally saved, so they must not be copied on
 * the way.
 */
async function reviewIsometrics(documents: readonly SortedDocument[]): Promise<void> {
  const items = await itemsIn(documents)
  // Holds the items whose wall was typed by hand, for as long as this review lasts. It goes by
  // object identity.
  const withOwnWall = new Set<Item>()
  await review<Item, StandingOf>({
    title: () => `Review isometrics (${items.length})`,
    intro:
      'The welds come from the drawing, drawing number, sheet and revision from the title block, line class, wall and material from the text. The wall is the nominal thickness for the pipe schedule of the bill of materials. Of welds already in the log it only fills in what is blank.',
    items,
    // The standing of one row depends on all items, since another file may hold the same weld in a
    // newer revision. So it is worked out over the whole list and passed to each card.
    inCommon: () => standingOf(items),
    card,
    saveLabel: () => saveLabel(items),
    save,
    edited(item, key, row) {
      // A changed size in the header brings a new wall, unless the user has set the wall. Typing a
      // size in a row leaves the header's wall alone, which is why the row is tested.
      if (key === 'thk') withOwnWall.add(item)
      else if (key === 'size' && !row && !withOwnWall.has(item)) setWall(item)
    },
    // Where no next number can be told from the rows, the count serves: a fourth row gets 4. The
    // size stays empty, so that weldOf takes the one in the header.
    newRow: ({ rows }) => ({
      ...{ id: uid(), include: true, weldNo: nextWeldNo(rows.map(({ weldNo }) => weldNo)) || String(rows.length + 1) },
      ...{ jointType: 'BW', place: 'Shop', size: '', note: '' },
    }),
  })
}

async function itemsIn(documents: readonly SortedDocument[]): Promise<Item[]> {
  // Stored PDF files alone go to the host. The other documents still get their cards, with an
  // empty list of pages.
  const drawings = documents.filter(({ file, stored }) => stored && /\.pdf$/i.test(file))
  const sheets = await askHost(
    'iso:read',
    drawings.map(({ stored }) => stored),
  )
  // The host's answers are matched to the drawings by position, so the list that is sent and this
  // one must keep the same order.
  const pages = new Map(drawings.map((document, at) => [document, sheets[at]]))
  const lineClasses = (proj().settings.lineClasses ?? []).map(({ lineClass }) => lineClass)
  const read = (document: SortedDocument) => isoCards(document, pages.get(document) ?? [], lineClasses)
  const cards = (await eachInTurn(documents, read)).flat()
  // Both steps look at all cards together and change them in place. They have to come before the
  // items are made, because the rows are copied there and later changes to a card's rows would not
  // arrive.
  shareLineClasses(cards)
  numberWelds(cards, pWelds())
  const items = cards.map(
    ({ header, rows, ...card }): Item => ({
      ...card,
      include: true,
      data: header,
      rows: rows.map(row => ({ ...row, id: uid(), include: true })),
    }),
  )
  // Every item is included by now, which standingOf needs, as it passes over items that are not. A
  // weld that the log has in full starts unticked; one that the log lacks, or has without its wall
  // while the drawing tells it, stays ticked.
  const standing = standingOf(items)
  for (const item of items)
    for (const row of item.rows) {
      const { weld, blanks } = standing(item, row)
      row.include = !weld || Object.keys(blanks).length > 0
    }
  return items
}

/** One for which the standards have no wall is given by hand. */
function setWall({ data, missing, bom }: Item): void {
  // The wall is blanked for this call, so that the one belonging to the former size can't be taken
  // as given.
  data.thk = wallOf(data.size, { ...data, thk: '' }, bom)
  if (data.thk) missing.delete('thk')
  else missing.add('thk')
}

/**
 * The rows that a save acts on: ticked, numbered and on an included item. The standing is worked
 * out afresh at each call, because edits to numbers, revisions or ticks can change which file
 * gives a weld.
 */
const ticked = (items: readonly Item[]): { item: Item; row: Row; standing: Standing }[] => {
  const standing = standingOf(items)
  return items
    .filter(({ include }) => include)
    .flatMap(item => item.rows.map(row => ({ item, row, standing: standing(item, row) })))
    .filter(({ row }) => row.include && row.weldNo.trim())
}

/**
 * A weld that comes from another file of the same drop is not new here, or it would be added
 * twice.
 */
const isNew = ({ standing: { weld, other } }: { standing: Standing }) => !weld && !other
/**
 * Blanks are filled in for a logged weld alone, so a completed row is sure to have its weld. The
 * save counts on that.
 */
const isCompleted = ({ standing: { blanks } }: { standing: Standing }) => Object.keys(blanks).length > 0

/**
 * New welds go before completed ones, and those before a revision: with 3 new and 2 completed it
 * speaks of adding 3, with none new of completing 2.
 */
function saveLabel(items: readonly Item[]): string {
  const rows = ticked(items)
  const [added, completed] = [rows.filter(isNew).length, rows.filter(isCompleted).length]
  if (added > 0) return `Add ${plural(added, 'weld')}`
  if (completed > 0) return `Complete ${plural(completed, 'weld')}`
  const revised = items.find(({ include, data }) => include && isRevised(data))
  return revised ? `Record revision ${revised.data.revision}` : 'Add 0 welds'
}

/**
 * Both revisions must be known and the recorded one strictly earlier: A on record and B on the
 * sheet counts, B on both does not.
 */
const isRevised = ({ drawing, revision }: IsoHeader): boolean => {
  const before = recordedRevision(drawing)
  return before !== '' && revision !== '' && isEarlier(before, revision)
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

function card(item: Item, at: number, standing: StandingOf): Html {
  const { data, rows, page, warnings, bom } = item
  // Counts rows whether ticked or not, so the tag can show more than the label of the save button.
  const added = rows.filter(row => isNew({ standing: standing(item, row) })).length
  return reviewCard(
    item,
    at,
    `${data.drawing}${page === undefined ? '' : ` · page ${page}`}`,
    html`<span class="tag ${added > 0 && 'good'}">${plural(added, 'new weld')}</span>
      ${isRevised(data) && html`<span class="tag good">Revision ${recordedRevision(data.drawing)} → ${data.revision}</span>`}
      ${page !== undefined && html`<span class="tag">read from the drawing</span>`}`,
    html`${warnings.length > 0 && html`<p class="problem">${warnings.join(' · ')}</p>`}
      <div class="fields">${HEADER.map(([key, label]) => reviewField(item, at, key, label))}</div>
      ${
        rows.length > 0
          ? reviewRows(at, 'Welds', rows, columns(item, standing))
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

function columns(item: Item, standing: StandingOf): RowColumn<Row>[] {
  return [
    { key: 'weldNo', label: 'Weld no.', doubt: ({ weldNo }) => !weldNo.trim() && 'Without a number it is not added' },
    { key: 'jointType', label: 'Joint', choices: ['BW', 'SW', 'BR', 'FW'] },
    {
      key: 'size',
      label: 'Size',
      // What follows "Size: " in a row's note is shown as the doubt about its size. A note of
      // "Size: 2 or 3" gives "2 or 3"; a note without it gives no doubt.
      doubt: ({ note }) => /\bSize: (.*)/.exec(note)?.[1],
    },
    ...(sizeUnit() === 'nps' ? [] : [{ label: 'OD', cell: ({ size }: Row) => showSize({ size }) }]),
    { key: 'place', label: 'Shop / field', choices: ['Shop', 'Field', 'Field fit'] },
    { key: 'note', label: 'Notes' },
    {
      label: 'In the log now',
      style: 'wide',
      cell: row => inTheLog(standing(item, row)),
    },
  ]
}

/**
 * The words for what a logged weld gains. A key that is missing here would still be filled on
 * saving, but not named in the card.
 */
const FILLED: Partial<Record<keyof WeldRecord, string>> = {
  ...{ sheet: 'sheet', system: 'system', lineClass: 'line class', size: 'size', thk: 'wall', material: 'material' },
  ...{ pNo: 'P-No', jointType: 'joint type', notes: 'notes', isoRev: 'revision', isoDoc: 'the drawing' },
}

function inTheLog({ weld, blanks, other }: Standing): Html | string {
  if (!weld) return other ? html`<span class="tag">also in ${other}</span>` : 'new'
  const filled = Object.entries(FILLED).flatMap(([key, label]) => (key in blanks ? label : []))
  return html`<span class="tag">already in the log</span>${filled.length > 0 && html` <span class="muted">gains ${filled.join(', ')}</span>`}`
}

function save(items: Item[]): Problem<Item> | undefined {
  const nameless = items.find(({ data }) => !data.drawing.trim())
  // Comes before any change to the log, so a refused save leaves everything as it was. The problem
  // returned names the item and the field to be mended.
  if (nameless) {
    return { item: nameless, key: 'drawing', text: `${nameless.document.file}: give the drawing number first` }
  }
  const rows = ticked(items)
  const welds = rows.filter(isNew).map(({ item, row }) => weldOf(item, row))
  const completed = rows.filter(isCompleted).map(({ standing: { weld, blanks } }) => ({ weld: weld!, blanks }))
  // New, completed and revised are all settled before the log changes. Once the welds are in it,
  // they would no longer count as new, and their revision would already be the one on record.
  const revised = items.filter(({ data }) => isRevised(data))
  // Has to precede the first change, so that undoing leads back to the log without these welds.
  takeUndo('isometrics')
  db.welds.push(...welds)
  // These are the log's own records, filled in place, so they are passed to commit along with the
  // added ones.
  for (const { weld, blanks } of completed) Object.assign(weld, blanks)
  const others = takeSheets(items.map(sourceOf))
  closeReview()
  commit(
    welds,
    completed.map(({ weld }) => weld),
    others,
  )
  go('welds')
  // Ticked rows that were neither added nor completed: of 10 ticked, 6 new and 3 completed leave
  // 1, which the log has in full or another file gives.
  const skipped = rows.length - welds.length - completed.length
  const said = [
    `${plural(welds.length, 'weld')} added to the weld log`,
    completed.length > 0 && `${completed.length} completed`,
    skipped > 0 && `${skipped} already there`,
    revised.length > 0 && `${plural(revised.length, 'new revision')} recorded`,
  ]
  showUndo(
    `Isometrics: ${said.filter(Boolean).join(', ')}.${welds.length > 0 ? ' Add the WPS, welder and date as they are welded.' : ''}`,
  )
  return undefined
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
