// Mill test reports: every certificate of every file is a card, its heats are checked against their specification
// while they are read through, and then stand in the material register.
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { command } from '../../../base/kernel/window/commands.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { datalist } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { ELEMENTS } from '../../../trade/material-limits.ts'
import type { SortedDocument } from '../../intake/common/channels.ts'
import { PAPERS_AND_SHEETS, takeDocuments } from '../../intake/window/kinds.ts'
import { eachInTurn } from '../../intake/window/pauses.ts'
import { closeReview, counted, type Problem, review } from '../../intake/window/review.ts'
import { addRowButton, type RowColumn, reviewCard, reviewField, reviewRows } from '../../intake/window/review-card.ts'
import { type Change, together } from '../../intake/window/what-stands.ts'
import type { MaterialRecord } from '../../welding/common/records.ts'
import { checkHeat } from '../common/check-heat.ts'
import { FORMS, sameHeat, updateHeat } from '../common/save-heat.ts'
import { type Certificate, EMPTY_ROW, heatFrom, type Item, itemsOf, type Row, readHeat } from './mtr-item.ts'
import { heatTag } from './mtr-values.ts'

/**
 * Reads the documents in turn into one flat list of certificates and hands it to the review
 * screen. Title, save label and the set of repeated heats are functions over that same array, so
 * each call counts the rows as they are at that moment, with those added or corrected meanwhile.
 */
async function reviewMtrs(documents: readonly SortedDocument[]): Promise<void> {
  const items = (await eachInTurn(documents, itemsOf)).flat()
  const heats = () => items.reduce((sum, { rows }) => sum + rows.length, 0)
  await review<Item, ReadonlySet<string>>({
    title: () => `Review mill test reports (${plural(items.length, 'certificate')}, ${plural(heats(), 'heat')})`,
    intro:
      'Heat numbers and values were read from the certificates. Check each against its certificate, then save: the welds that carry a heat trace to its MTR.',
    items,
    // One card alone cannot tell that its heat is also on another, so the set is worked out over
    // all items; `card` takes it as its third argument.
    inCommon: () => repeated(items),
    card,
    // The test leaves out rows without a heat number, as `save` skips them too.
    saveLabel: () =>
      `Save ${plural(
        counted(items, ({ heat }) => heat.trim() !== ''),
        'heat',
      )}`,
    save,
    // The order of the spreads counts: the certificate's data lies over the empty values, and the
    // fresh id comes last so that neither can replace it.
    newRow: ({ data }) => ({ ...EMPTY_ROW, ...data, id: uid() }),
    extra: () => datalist('materialForms', FORMS),
  })
}

/** Heats on more than one card: the last one saved wins. */
function repeated(items: readonly Item[]): ReadonlySet<string> {
  const seen = new Set<string>()
  const twice = new Set<string>()
  for (const { rows } of items) {
    // A set for each card, so a heat listed twice on one certificate is not marked. With A1, A1 on
    // the first card and A1, B2 on the second, A1 goes into `seen`, then into `twice`, and B2 only
    // into `seen`. Empty heat numbers are dropped, or all unnumbered rows would count as one
    // repeated heat.
    const heats = new Set(rows.map(({ heat }) => nameKey(heat)).filter(Boolean))
    for (const heat of heats) (seen.has(heat) ? twice : seen).add(heat)
  }
  return twice
}

function card(item: Item, at: number, repeated: ReadonlySet<string>): Html {
  const { data, rows, part, pages, ocr } = item
  // The certificate's fields hold for all its rows, so what the known heats have before and after
  // the save is brought together for them; the table takes the change of each row by itself.
  const changes = changesBy(item)
  const change = {
    before: together([...changes.values()].map(({ before }) => before)),
    after: together([...changes.values()].map(({ after }) => after)),
  }
  const field = (key: keyof Certificate, label: string, type?: 'date') =>
    reviewField(item, at, key, label, { type, change })
  // The check of a row can stand beyond the right edge.
  const failed = rows.flatMap(row => {
    // Unticked rows are checked but not reported, as they are not saved. `flatMap` keeps a string
    // as one entry and lets the empty array vanish.
    const { issues } = checkHeat(readHeat(row))
    return row.include && issues.length > 0 ? `${row.heat}: ${issues.join('; ')}` : []
  })
  // Part "A" with pages 2 and 3 gives "A · p2, 3"; without pages the `false` is filtered out. The
  // tag below appears only where there is a part, so pages alone are not shown.
  const place = [part, pages.length > 0 && `p${pages.join(', ')}`].filter(Boolean).join(' · ')
  return reviewCard(
    item,
    at,
    [data.manufacturer, data.certNo && `Cert ${data.certNo}`].filter(Boolean).join(' · '),
    html`${part && html`<span class="tag">${place}</span>`}
      ${ocr && html`<span class="tag warn" title="Read from a scanned image with OCR. Check each value against the certificate.">scan · check values</span>`}
      <span class="tag ${rows.length > 0 && 'good'}">${plural(rows.length, 'heat')}</span>
      ${failed.length > 0 && html`<span class="tag bad" title="${failed.join('\n')}">${plural(failed.length, 'heat')} out of spec</span>`}`,
    html`<div class="fields">
        ${field('manufacturer', 'Manufacturer')}${field('certNo', 'MTR / cert no.')}
        ${field('poNo', 'PO no.')}${field('date', 'Cert date', 'date')}
      </div>
      ${
        rows.length > 0
          ? reviewRows(at, 'Heats', rows, columns(rows, repeated, changes), row => changes.get(row))
          : html`<p class="muted">No heat numbers were found on this certificate. Add them by hand, or leave it unticked.</p>`
      }
      ${addRowButton(at, 'Add heat')}`,
  )
}

/** For each row whose heat is in the register: what stands there, and what the save makes of it. */
function changesBy(item: Item): Map<Row, Change> {
  const keyOf = (material: MaterialRecord) => [nameKey(material.heat), material] as const
  // A Map keeps the last entry for a key. Reversed, the register therefore yields the first of
  // several records with the same heat number.
  const register = memoData('materials by heat', () => new Map(mine('materials').toReversed().map(keyOf)))
  const changes = new Map<Row, Change>()
  for (const row of item.rows) {
    const known = row.heat.trim() && register.get(nameKey(row.heat))
    if (!known) continue
    // The preview runs the same `updateHeat` as `save`, but on a shallow copy, so that fields set
    // on it do not reach the register's record while the review is open. For an unticked row
    // nothing is applied, and before and after are alike.
    const after = { ...known }
    if (row.include) updateHeat(after, heatFrom(item, row))
    changes.set(row, { before: asRead(known), after: asRead(after) })
  }
  return changes
}

/** As the review names its values. */
const asRead = ({ chem, certDate, ...heat }: MaterialRecord): object => ({ ...heat, ...chem, date: certDate })

/**
 * The columns follow the rows: an element gets one only if at least one row has a value for it,
 * and so does the description. This keeps the table from filling up with empty columns.
 */
function columns(
  rows: readonly Row[],
  repeated: ReadonlySet<string>,
  changes: ReadonlyMap<Row, Change>,
): RowColumn<Row>[] {
  const value = (key: keyof Row & string, label: string): RowColumn<Row> => ({ key, label })
  return [
    { ...value('heat', 'Heat no.'), doubt: ({ heat }) => !heat.trim() && 'Without a heat number it is not saved' },
    value('spec', 'Spec / grade'),
    { ...value('form', 'Form'), list: 'materialForms' },
    value('size', 'Size'),
    value('schedule', 'Sch'),
    ...ELEMENTS.filter(element => rows.some(row => row[element])).map(element => value(element, `${element} %`)),
    value('ys', 'Yield ksi'),
    value('ts', 'Tensile ksi'),
    value('elong', 'Elong %'),
    { label: 'Spec check', cell: row => heatTag(readHeat(row)) },
    {
      label: 'In the register',
      // An unticked row says "updates" as well when its heat is known, since `changesBy` lists it
      // regardless of the tick. The lookup is by the row object itself, so it needs the very rows
      // that the map was built from.
      cell: row => html`<span class="tag">${changes.has(row) ? 'updates' : 'new'}</span>
        ${row.notes.length > 0 && html`<span class="tag warn" title="${row.notes.join('\n')}">check</span>`}
        ${
          repeated.has(nameKey(row.heat)) &&
          html`<span class="tag warn" title="This heat is on more than one certificate in this upload — the last one saved wins.">twice</span>`
        }`,
    },
    ...(rows.some(({ description }) => description)
      ? [{ label: 'Description', cell: ({ description }: Row) => description, style: 'wide' as const }]
      : []),
  ]
}

function save(items: Item[]): Problem<Item> | undefined {
  // Has to come before the loop, because `updateHeat` changes the known records in place.
  takeUndo('Mill test reports')
  const materials = mine('materials')
  const saved: MaterialRecord[] = []
  for (const item of items)
    for (const row of item.rows) {
      if (!row.include || !row.heat.trim()) continue
      const read = heatFrom(item, row)
      const known = sameHeat(materials, row.heat)
      // A new heat joins `materials` at once, so a later row with the same number finds it and
      // updates it instead of adding a second record. Two rows of a new heat A1 make one record,
      // which stands twice in `saved`.
      if (known) updateHeat(known, read)
      else materials.push({ id: uid(), projectId: proj().id, ...read })
      saved.push(known ?? materials.at(-1)!)
    }
  // The set joins by object identity: records that are already in the database stay once, those of
  // other projects are kept, and the new ones are added at the end.
  db.materials = [...new Set([...(db.materials ?? []), ...materials])]
  const heats = new Set(saved)
  // Checks the records after all updates, not the rows: a heat from two certificates is judged
  // once, by its final values.
  const failed = [...heats].filter(heat => checkHeat(heat).issues.length > 0).length
  closeReview()
  commit(heats)
  go('materials')
  showUndo(`Material register: ${plural(heats.size, 'heat')} saved${failed > 0 ? ` · ${failed} out of spec` : ''}`)
  return undefined
}

/**
 * `reviewMtrs` is not exported, so documents of the kind "mtr" reach it only through this
 * registration.
 */
export function installMtrReview(): void {
  takeDocuments('mtr', {
    name: 'mill test report',
    title: 'Upload mill test reports (MTRs)',
    extensions: PAPERS_AND_SHEETS,
    take: reviewMtrs,
  })
  command({
    name: 'mtr-upload',
    label: 'Upload mill test reports (MTRs)',
    icon: 'materials',
    place: 90,
    screen: 'materials',
  })
}
