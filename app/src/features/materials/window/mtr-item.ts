// A certificate under review: what was read from it, and its heats as they go into the material register.
import { today } from '../../../base/kernel/common/days.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { askHost } from '../../../base/kernel/window/host.ts'
import { uid } from '../../../base/kernel/window/ids.ts'
import { type MtrCertificate, type MtrHeat, MtrRead } from '../../../papers/readers/mill-test-report.ts'
import { knownNames } from '../../../papers/readers/scan-errors.ts'
import { ELEMENTS, type Element } from '../../../trade/material-limits.ts'
import type { SortedDocument } from '../../intake/common/channels.ts'
import type { ReviewItem, ReviewRow } from '../../intake/window/review-card.ts'
import type { MaterialRecord } from '../../welding/common/records.ts'
import { sizeFields } from '../../welding/common/weld-entry.ts'
import { pWelds } from '../../welding/window/weld-list.ts'
import type { CheckedHeat } from '../common/check-heat.ts'

/**
 * What the head of a certificate says for all its heats. heatFrom falls back on its form, spec,
 * size, schedule and wall where a row leaves them blank.
 */
export type Certificate = Record<
  'manufacturer' | 'certNo' | 'poNo' | 'date' | 'form' | 'spec' | 'size' | 'schedule' | 'wall',
  string
>

/** Its analysis stands beside the other values, an element a column. */
export interface Row extends ReviewRow, Partial<Record<Element, string>> {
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
  /**
   * Strengths as printed in MPa. checkHeat uses the metric minimum while the ksi text still equals
   * the converted figure; once another value is typed, the unit of that text decides.
   */
  mpa?: MaterialRecord['mpa']
  /**
   * Kept apart from the element columns, so the product analysis is stored but not compared with
   * the limits: readHeat passes on the columns alone.
   */
  chemProduct: Record<string, string>
  notes: string[]
}

export interface Item extends ReviewItem<Certificate, Row> {
  rows: Row[]
  /** "2 of 12", where a file holds several certificates. */
  part: string
  pages: number[]
  ocr: boolean
}

/**
 * Turns a document into at least one item. Sheets are read right here, while other documents go to
 * the host, which reads them on a background thread.
 */
export async function itemsOf(document: SortedDocument): Promise<Item[]> {
  const certificates = document.sheets
    ? document.sheets.flatMap(({ aoa }) => MtrRead.readMtrSheet(aoa))
    : await askHost('materials:certificates', document)
  // A document without a certificate still gets an item, so that it can be seen in the review. It
  // is included only if it has text and was read without an error.
  if (certificates.length === 0) {
    const include = !document.error && Boolean(document.text?.trim())
    const missing = new Set(['manufacturer', 'certNo'])
    return [{ document, include, data: NOTHING, missing, rows: [], part: '', pages: [], ocr: false }]
  }
  // The weld log names the heats of the pipe that came.
  const asKnown = knownNames(pWelds().flatMap(({ heat1, heat2 }) => [heat1, heat2]))
  // Heat numbers read by OCR are matched with those of the weld log before they become rows;
  // numbers from real text stay as read.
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

/**
 * Picks the header fields by name, so that heats, pages and ocr do not get into the values under
 * review.
 */
function headerOf(certificate: MtrCertificate): Certificate {
  const { manufacturer, certNo, poNo, date, form, spec, size, schedule, wall } = certificate
  return { manufacturer, certNo, poNo, date, form, spec, size, schedule, wall }
}

/**
 * Spreads the analysis into one property for each element and turns numbers into text, as the
 * fields under review hold text. What is left in texts passes through unchanged.
 */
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

/**
 * A copy made by spreading still shares chemProduct and notes with this object, so give the copy
 * new ones rather than changing them in place.
 */
export const EMPTY_ROW: Row = {
  ...{ id: '', include: true, heat: '', spec: '', form: '', size: '', schedule: '', wall: '' },
  ...{ description: '', ys: '', ts: '', elong: '', ce: '', hardness: '' },
  chemProduct: {},
  notes: [],
}

const asTexts = (values: object): Record<string, string> =>
  Object.fromEntries(Object.entries(values).map(([key, value]) => [key, String(value)]))

/**
 * Blank elements are left out and not passed as empty text, because updateHeat merges chem without
 * dropping blanks: an empty C would wipe the carbon that the register has.
 */
export const readHeat = ({ spec, ys, ts, mpa = {}, ...row }: Row): CheckedHeat => ({
  ...{ spec, ys, ts, mpa },
  chem: Object.fromEntries(ELEMENTS.flatMap(element => (row[element]?.trim() ? [[element, row[element].trim()]] : []))),
})

/**
 * The order matters: readHeat brings the spec of the row alone, and the later spec, which falls
 * back on the certificate, has to override it. A row with no size under a certificate for size 4
 * is saved as 4, read as NPS whatever unit the screen shows. The heat is stored in its nameKey
 * form, in which heats are compared.
 */
export const heatFrom = ({ document, data, ocr }: Item, row: Row): Partial<MaterialRecord> => ({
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
