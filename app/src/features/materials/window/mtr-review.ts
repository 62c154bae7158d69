// Mill test reports: every certificate of every file is a card, its heats are checked against their specification
// while they are read through, and then stand in the material register.

import { today } from '../../../base/kernel/common/days.ts'
import { nameKey, plural } from '../../../base/kernel/common/text.ts'
import { command } from '../../../base/kernel/window/commands.ts'
import { db, mine, proj } from '../../../base/kernel/window/database.ts'
import { memoData } from '../../../base/kernel/window/flags.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { commit, go } from '../../../base/kernel/window/screen.ts'
import { takeUndo } from '../../../base/kernel/window/undo.ts'
import { datalist } from '../../../base/page/fields.ts'
import { type Html, html } from '../../../base/page/html.ts'
import { showUndo } from '../../../base/page/toast.ts'
import { type MtrCertificate, type MtrHeat, MtrRead } from '../../../papers/readers/mill-test-report.ts'
import { knownNames } from '../../../papers/readers/scan-errors.ts'
import { ELEMENTS, type Element } from '../../../trade/material-limits.ts'
import type { SortedDocument } from '../../intake/common/channels.ts'
import { PAPERS_AND_SHEETS, takeDocuments } from '../../intake/window/kinds.ts'
import { eachInTurn } from '../../intake/window/pauses.ts'
import { closeReview, counted, type Problem, review } from '../../intake/window/review.ts'
import {
  addRowButton,
  type ReviewItem,
  type ReviewRow,
  type RowColumn,
  reviewCard,
  reviewField,
  reviewRows,
} from '../../intake/window/review-card.ts'
import { type Change, together } from '../../intake/window/what-stands.ts'
import type { MaterialRecord } from '../../welding/common/records.ts'
import { sizeFields } from '../../welding/common/weld-entry.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import { type CheckedHeat, checkHeat } from '../common/check-heat.ts'
import { FORMS, sameHeat, updateHeat } from '../common/save-heat.ts'
import { heatTag } from './mtr-values.ts'

type Certificate = Record<
  'manufacturer' | 'certNo' | 'poNo' | 'date' | 'form' | 'spec' | 'size' | 'schedule' | 'wall',
  string
>

/** Its analysis stands beside the other values, an element a column. */
interface Row extends ReviewRow, Partial<Record<Element, string>> {
  heat: string
  spec: string
  form: string
  size: string
  schedule: string
  wall: string
  description: string
  ys: string
  ts: string
  elong: string
  ce: string
  hardness: string
  mpa?: MaterialRecord['mpa']
  chemProduct: Record<string, string>
  notes: string[]
}

interface Item extends ReviewItem<Certificate, Row> {
  rows: Row[]
  /** "2 of 12", where a file holds several certificates. */
  part: string
  pages: number[]
  ocr: boolean
}

async function reviewMtrs(documents: readonly SortedDocument[]): Promise<void> {
  const items = (await eachInTurn(documents, itemsOf)).flat()
  const heats = () => items.reduce((sum, { rows }) => sum + rows.length, 0)
  await review<Item, ReadonlySet<string>>({
    title: () => `Review mill test reports (${plural(items.length, 'certificate')}, ${plural(heats(), 'heat')})`,
    intro:
      'Heat numbers and values were read from the certificates. Check each against its certificate, then save: the welds that carry a heat trace to its MTR.',
    items,
    inCommon: () => repeated(items),
    card,
    saveLabel: () =>
      `Save ${plural(
        counted(items, ({ heat }) => heat.trim() !== ''),
        'heat',
      )}`,
    save,
    newRow: ({ data }) => ({ ...EMPTY, ...data, id: uid() }),
    extra: () => datalist('materialForms', FORMS),
  })
}

async function itemsOf(document: SortedDocument): Promise<Item[]> {
  const certificates = document.sheets
    ? document.sheets.flatMap(({ aoa }) => MtrRead.readMtrSheet(aoa))
    : await askHost('materials:certificates', document)
  if (certificates.length === 0) {
    const include = !document.error && Boolean(document.text?.trim())
    const missing = new Set(['manufacturer', 'certNo'])
    return [{ document, include, data: NOTHING, missing, rows: [], part: '', pages: [], ocr: false }]
  }
  // The weld log names the heats of the pipe that came.
  const asKnown = knownNames(pWelds().flatMap(({ heat1, heat2 }) => [heat1, heat2]))
  return certificates.map((certificate, at) => ({
    document,
    include: true,
    data: headerOf(certificate),
    missing: new Set((['manufacturer', 'certNo'] as const).filter(key => !certificate[key])),
    rows: certificate.heats.map(heat => (certificate.ocr ? { ...heat, heat: asKnown(heat.heat) } : heat)).map(rowOf),
    part: certificates.length > 1 ? `${at + 1} of ${certificates.length}` : '',
    pages: certificate.pages,
    page: certificate.pages[0],
    ocr: certificate.ocr,
  }))
}

const NOTHING: Certificate = {
  ...{ manufacturer: '', certNo: '', poNo: '', date: '' },
  ...{ form: '', spec: '', size: '', schedule: '', wall: '' },
}

function headerOf(certificate: MtrCertificate): Certificate {
  const { manufacturer, certNo, poNo, date, form, spec, size, schedule, wall } = certificate
  return { manufacturer, certNo, poNo, date, form, spec, size, schedule, wall }
}

function rowOf(heat: MtrHeat): Row {
  const { chem, chemProduct, ys, ts, elong, ce, ...texts } = heat
  return {
    ...texts,
    ...asTexts(chem),
    chemProduct: asTexts(chemProduct ?? {}),
    ...{ ys: String(ys), ts: String(ts), elong: String(elong), ce: String(ce) },
    id: uid(),
    include: true,
  }
}

const EMPTY: Row = {
  ...{ id: '', include: true, heat: '', spec: '', form: '', size: '', schedule: '', wall: '' },
  ...{ description: '', ys: '', ts: '', elong: '', ce: '', hardness: '' },
  chemProduct: {},
  notes: [],
}

const asTexts = (values: object): Record<string, string> =>
  Object.fromEntries(Object.entries(values).map(([key, value]) => [key, String(value)]))

/** Heats on more than one card: the last one saved wins. */
function repeated(items: readonly Item[]): ReadonlySet<string> {
  const seen = new Set<string>()
  const twice = new Set<string>()
  for (const { rows } of items) {
    const heats = new Set(rows.map(({ heat }) => nameKey(heat)).filter(Boolean))
    for (const heat of heats) (seen.has(heat) ? twice : seen).add(heat)
  }
  return twice
}

function card(item: Item, at: number, repeated: ReadonlySet<string>): Html {
  const { data, rows, part, pages, ocr } = item
  const changes = changesBy(item)
  const change = {
    before: together([...changes.values()].map(({ before }) => before)),
    after: together([...changes.values()].map(({ after }) => after)),
  }
  const field = (key: keyof Certificate, label: string, type?: 'date') =>
    reviewField(item, at, key, label, { type, change })
  // The check of a row can stand beyond the right edge.
  const failed = rows.flatMap(row => {
    const { issues } = checkHeat(readHeat(row))
    return row.include && issues.length > 0 ? `${row.heat}: ${issues.join('; ')}` : []
  })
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
  const register = memoData('materials by heat', () => new Map(mine('materials').toReversed().map(keyOf)))
  const changes = new Map<Row, Change>()
  for (const row of item.rows) {
    const known = row.heat.trim() && register.get(nameKey(row.heat))
    if (!known) continue
    const after = { ...known }
    if (row.include) updateHeat(after, heatFrom(item, row))
    changes.set(row, { before: asRead(known), after: asRead(after) })
  }
  return changes
}

/** As the review names its values. */
const asRead = ({ chem, certDate, ...heat }: MaterialRecord): object => ({ ...heat, ...chem, date: certDate })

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

const readHeat = ({ spec, ys, ts, mpa = {}, ...row }: Row): CheckedHeat => ({
  ...{ spec, ys, ts, mpa },
  chem: Object.fromEntries(ELEMENTS.flatMap(element => (row[element]?.trim() ? [[element, row[element].trim()]] : []))),
})

const heatFrom = ({ document, data, ocr }: Item, row: Row): Partial<MaterialRecord> => ({
  ...readHeat(row),
  heat: nameKey(row.heat),
  form: (row.form || data.form) as MaterialRecord['form'],
  spec: row.spec || data.spec,
  ...sizeFields(row.size || data.size, 'nps'),
  schedule: row.schedule || data.schedule,
  wall: row.wall || data.wall,
  ...{ description: row.description, elong: row.elong, ce: row.ce, hardness: row.hardness },
  chemProduct: row.chemProduct,
  ...{ manufacturer: data.manufacturer, certNo: data.certNo, poNo: data.poNo, certDate: data.date },
  readByOcr: ocr,
  ...{ doc: document.stored, docName: document.file, added: today() },
})

function save(items: Item[]): Problem<Item> | undefined {
  takeUndo('Mill test reports')
  const materials = mine('materials')
  const saved: MaterialRecord[] = []
  for (const item of items)
    for (const row of item.rows) {
      if (!row.include || !row.heat.trim()) continue
      const read = heatFrom(item, row)
      const known = sameHeat(materials, row.heat)
      if (known) updateHeat(known, read)
      else materials.push({ id: uid(), projectId: proj().id, ...read })
      saved.push(known ?? materials.at(-1)!)
    }
  db.materials = [...new Set([...(db.materials ?? []), ...materials])]
  const heats = new Set(saved)
  const failed = [...heats].filter(heat => checkHeat(heat).issues.length > 0).length
  closeReview()
  commit(heats)
  go('materials')
  showUndo(`Material register: ${plural(heats.size, 'heat')} saved${failed > 0 ? ` · ${failed} out of spec` : ''}`)
  return undefined
}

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
