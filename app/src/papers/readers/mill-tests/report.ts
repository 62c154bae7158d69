// Turns a mill test report - from any mill, in English or German, printed or scanned - into proposed
// certificates: one for each certificate number, with its heats, their analyses and strengths.

import { specsIn } from '../../../trade/steel-names.ts'
import { fold } from '../cell-kinds.ts'
import type { LayoutLine, LayoutPage, ReadDocument } from '../document.ts'
import { foundOn, type MtrCertificate, type MtrHeat } from './certificate.ts'
import { certificateNumber } from './certificate-numbers.ts'
import type { ReadContext } from './chemistry.ts'
import { layerOf } from './clad-layer.ts'
import { type CertificateHeader, headerOn, namesSeveralSizes } from './header.ts'
import { heatBelowLabel, heatsLabelledOn } from './heat-labels.ts'
import { heatsAcross } from './heats-across.ts'
import { readList } from './lists.ts'
import { formOf, namedForm } from './product-form.ts'
import { type TableLine, tableLine } from './row-places.ts'
import { emptyHeat, type HeatEntry } from './row-results.ts'
import { type PrintedSize, sizeOf } from './sizes.ts'
import { type Heats, readTables } from './tables.ts'
import { strengthsOf } from './values.ts'
import { weakPieces } from './weak-pieces.ts'

/** The certificates in the order of the document; empty when none was read. */
export function readMTR(document: Partial<ReadDocument> | null | undefined): MtrCertificate[] {
  const pages = pagesOf(document)
  // One scanned page is enough to have the whole document read as a scan.
  const ocr = document?.ocr === true || pages.some(page => page.ocr)
  // Pages without lines go before the split, so their numbers appear in no certificate.
  return splitCerts(pages.filter(page => page.lines.length))
    .map(({ pages: numbers, lines }) => readCertificate(numbers, lines, ocr))
    .filter(certificate => certificate.heats.length > 0 || certificate.certNo !== '')
}

/**
 * A page whose lines are already cut into cells; lines without a cell are gone.
 */
interface Page {
  page: number
  ocr: boolean
  lines: TableLine[]
}

/**
 * Prefers the page layout and falls back to the plain text, where a form feed separates the pages.
 * A missing document counts as empty text.
 */
function pagesOf(document: Partial<ReadDocument> | null | undefined): Page[] {
  const pages = document?.layout?.length ? document.layout : pagesOfText(String(document?.text ?? ''))
  const asPrinted = pages.map(({ page, ocr, lines }) => ({ page, ocr: ocr === true, lines: lines ?? [] }))
  // Decided on the lines of all pages together, so that a page which does not mention electrodes
  // is read like the others.
  const read = namesLotsOnly(asPrinted.flatMap(({ lines }) => lines)) ? withLotsAsHeats : printedOn
  return asPrinted.map(page => ({ ...page, lines: read(page.lines) }))
}

const pagesOfText = (text: string): LayoutPage[] =>
  text.split('\f').map((page, index) => ({
    page: index + 1,
    lines: page.split('\n').map(line => ({ text: line.trimEnd() })),
  }))

/** Of electrodes and wire many makers certify lots, and name no heat. */
function namesLotsOnly(lines: readonly LayoutLine[]): boolean {
  const text = lines.map(line => fold(line.text)).join('\n')
  // "Heat treatment" does not count as naming a heat: "no", "number", a sign or the end of the
  // line has to follow.
  return FILLER_METAL.test(text) && !/\b(?:heat|cast|melt)s? ?(?:no\b|number|nr\b|#|\/|:|$)/im.test(text)
}

const FILLER_METAL =
  /\bAWS ?A ?5\.\d|\bSFA[- ]?5\.|\bfiller metal|\b(?:welding|covered|flux[- ]cored|solid) (?:electrodes?|wires?|rods?|consumables?)\b|\bER ?\d{2,3}[A-Z]/i

/**
 * Renames in the text and in the cells alike, since tableLine takes both from the line.
 */
const withLotsAsHeats = (lines: LayoutLine[]): TableLine[] =>
  printedOn(
    lines.map(line => ({
      ...line,
      text: lotAsHeat(line.text),
      ...(line.cells && { cells: line.cells.map(cell => ({ ...cell, s: lotAsHeat(cell.s) })) }),
    })),
  )

/**
 * "Lot No. 4471" becomes "Heat No. 4471", while "lot size" stays as it is.
 */
const lotAsHeat = (text: string): string =>
  text.replace(/\b(?:lot|batch)(?= ?(?:no\b|number|nr\b|#|:|$| {2}))/gi, 'Heat')

const printedOn = (lines: LayoutLine[]) => lines.map(tableLine).filter(line => line.cells.length > 0)

const textOf = (lines: TableLine[]) => lines.map(line => line.text).join('\n')

/**
 * The pages of one certificate during the split. Its number serves only to compare pages; the one
 * in the result comes from headerOn.
 */
interface Part {
  pages: number[]
  lines: TableLine[]
  /** As read on its first page. */
  certNo: string
}

const TITLE =
  /\b(?:mill ?test|test ?report|test ?certificate|inspection ?certificate|material ?certification|certificate ?of ?(?:compliance|conformance|analysis)|abnahmepr|(?:mtr|mtc)\b)/i

/** A new certificate begins with another number, or with a title when the page does not repeat the number. */
function splitCerts(pages: Page[]): Part[] {
  const parts: Part[] = []
  for (const { page, lines } of pages) {
    const certNo = certificateNumber(lines)
    // Only the top of the page counts, as running text further down can mention a test report too.
    const isTitled = TITLE.test(fold(textOf(lines.slice(0, 8))))
    const current = parts.at(-1)
    const isOther = certNo !== (current?.certNo ?? '')
    // After a page numbered A1, a titled page with A1 or an untitled one without a number
    // continues it; a titled page with B2 or without a number begins another. An untitled page
    // with a number also joins a part that has none.
    const isNew = isTitled ? !certNo || isOther : certNo !== '' && current?.certNo !== '' && isOther
    // The lines are copied because those of later pages are appended to them.
    if (!current || isNew) parts.push({ pages: [page], lines: [...lines], certNo })
    else {
      current.pages.push(page)
      for (const line of lines) current.lines.push(line)
    }
  }
  return parts
}

/**
 * Reads from the surest source to the weakest: tables, heats set side by side, labels, and for a
 * single heat tables without heats and lists. Later steps mostly fill gaps, so their order decides
 * which value wins.
 */
function readCertificate(pages: number[], lines: TableLine[], ocr: boolean): MtrCertificate {
  const text = textOf(lines)
  const printed = headerOn(lines)
  // True for a text with "0.18" or "0,18" but no ".18" anywhere; one number without its zero turns
  // it off.
  const context = { ocr, leadingZeros: /(?<!\S)0[.,]\d/.test(text) && !/(?<!\S)[.,]\d/.test(text) }
  const heats = readTables(lines, context)
  for (const [number, list] of heatsAcross(lines)) {
    const heat = heats.get(number) ?? emptyHeat(number)
    heats.set(number, heat)
    fillFromList(heat, list, context)
  }
  // Has to come before heats are counted below: 55187 and 55187-021 are then one heat, not two.
  joinPlates(heats)
  addLabelledHeats(heats, lines)
  const hasOtherSizes = heats.size > 1 && namesSeveralSizes(lines.map(line => line.text))
  // A size on top cannot be assigned to one of several heats, and a plate has no pipe size.
  const header = hasOtherSizes || printed.form === 'Plate' ? { ...printed, ...NO_SIZE } : printed
  const [only] = heats.values()
  if (only && heats.size === 1) {
    if (lacksResults(only)) {
      // Copied because the second reading writes into the same heat; an analysis found earlier is
      // put back, while new strengths stay.
      const chem = { ...only.chem }
      readTables(lines, context, only)
      // What stands in a table without heats can be a limit.
      if (Object.keys(chem).length > 0) only.chem = chem
    }
    // Asked again, since the tables may have supplied what was missing.
    if (lacksResults(only)) fillFromList(only, lines, context)
  }
  const layer = layerOf(lines)
  const certificate = {
    pages,
    ocr,
    ...header,
    heats: Array.from(heats.values(), heat =>
      proposed(heat, { ...header, spec: layer(heat.heat) ?? header.spec }, ocr),
    ),
  }
  return { ...certificate, found: foundOn(certificate) }
}

/** "Heat-Plate No. 55187-021" beside the analysis of heat 55187 */
function joinPlates(heats: Heats): void {
  // Takes 55187-021 apart into 55187 and a plate number of up to three digits. It is joined only
  // if heat 55187 exists and the plate has no analysis of its own. Deleting the current entry
  // while looping over a Map is allowed.
  for (const [number, plate] of heats) {
    const [, name = ''] = /^(.{4,})[-/]\d{1,3}$/.exec(number) ?? []
    const heat = heats.get(name)
    if (!heat || Object.keys(plate.chem).length > 0) continue
    heats.delete(number)
    heat.items.push(...plate.items)
    heat.tests.push(...plate.tests)
    // The strengths of the heat itself win, but the tests of its plates are all kept for
    // weakPieces.
    addMissing(heat, plate)
    heat.hardness ??= plate.hardness
  }
}

function addLabelledHeats(heats: Heats, lines: TableLine[]): void {
  const labelled = heatsLabelledOn(lines.map(line => line.text))
  // The last resort, tried only when neither tables nor labels gave a heat.
  const below = heats.size || labelled.length ? '' : heatBelowLabel(lines)
  for (const heat of below ? [below] : labelled) {
    if (!heats.has(heat)) heats.set(heat, emptyHeat(heat))
  }
  // '1" SCH 80 nipple   Heat: 44H1182'
  if (heats.size < 2) return
  for (const { text } of lines) {
    const [number = '', other] = heatsLabelledOn([text])
    const heat = heats.get(number)
    // Takes the first line that names this heat alone and gives a size; once the heat has an item,
    // further lines add nothing.
    if (heat?.items.length === 0 && !other && sizeOf(text).size) heat.items.push(text)
  }
}

/**
 * A missing tensile strength alone does not count.
 */
const lacksResults = (heat: HeatEntry) => Object.keys(heat.chem).length === 0 || heat.ys === undefined

/** A certificate of one heat may print its results as a list. */
function fillFromList(heat: HeatEntry, lines: TableLine[], context: ReadContext): void {
  const listed = readList(lines, context)
  // The analysis is taken whole or not at all, so that figures from two places do not mix, and its
  // notes come only with it.
  if (Object.keys(heat.chem).length === 0) {
    heat.chem = listed.chem
    heat.notes.push(...listed.notes)
  }
  addMissing(heat, listed)
}

function addMissing(heat: HeatEntry, { ys, ts, elong }: Pick<HeatEntry, 'ys' | 'ts' | 'elong'>): void {
  heat.ys ??= ys
  heat.ts ??= ts
  heat.elong ??= elong
}

/**
 * Turns the collected entry into the proposed heat. What its own rows say goes before what the
 * header says.
 */
function proposed(entry: HeatEntry, header: CertificateHeader, ocr: boolean): MtrHeat {
  const { items } = entry
  const item = items.join(' ; ')
  // CE gets a field of its own and Pcm is left out, so chem holds neither.
  const { CE: ce, Pcm: _, ...chem } = entry.chem
  const form = namedForm(item) || header.form || formOf(item)
  const { size, schedule, wall } = form === 'Plate' ? NO_SIZE : sizesOf(items)
  // The size on top of the certificate can be that of another heat.
  const isAsOnTop = !size || size === header.size
  const spec = specsIn(item).join(' / ') || header.spec
  // The description loses a leading row number: "10 PIPE" becomes "PIPE", but "90 DEG ELBOW" keeps
  // its angle.
  const heat: MtrHeat = {
    heat: entry.heat,
    spec,
    form,
    size: size || header.size,
    schedule: schedule || (isAsOnTop ? header.schedule : ''),
    wall: wall || (isAsOnTop ? header.wall : ''),
    description: items.map(row => row.replace(/^\d{1,3} (?!DEG)/, '')).join(' ; '),
    chem,
    ...strengthsOf(entry.ys, entry.ts),
    elong: entry.elong ?? '',
    hardness: entry.hardness ?? '',
    ce: ce ?? '',
    notes: [...entry.notes, ...(ocr ? disagreements(entry) : []), ...weakPieces(entry.tests, spec)],
  }
  return Object.keys(entry.chemProduct).length ? { ...heat, chemProduct: entry.chemProduct } : heat
}

/** Of pipe; the thickness of a plate is none. */
const NO_SIZE: PrintedSize = { size: '', schedule: '', wall: '' }

/** Of one heat in several sizes, all of them: "4, 6" in schedule "40, 80". */
function sizesOf(items: string[]): PrintedSize {
  const rows = items.map(sizeOf)
  // The joined rows help only where no single row gives a value.
  const together = sizeOf(items.join(' ; '))
  const all = (key: keyof PrintedSize) =>
    [...new Set(rows.map(row => row[key]))].filter(text => text !== '').join(', ') || together[key]
  return { size: all('size'), schedule: all('schedule'), wall: all('wall') }
}

/** On a scan, a product analysis far from that of the heat points to a misread figure. */
function disagreements({ chem, chemProduct }: HeatEntry): string[] {
  return Object.entries(chem).flatMap(([element, heat]) => {
    const product = chemProduct[element as keyof typeof chemProduct]
    // A heat value of zero is skipped like a missing one.
    if (!heat || product === undefined) return []
    // For 0.18 and 0.24 the limit is 0.35 × 0.24 = 0.084, so a difference of 0.06 passes; 0.18 and
    // 0.81 differ by 0.63 and are reported. The floor of 0.02 spares small contents such as 0.010
    // and 0.025.
    const isFar = Math.abs(heat - product) > Math.max(0.02, 0.35 * Math.max(heat, product))
    return isFar ? `${element} ${heat} (heat) and ${product} (product) differ a lot — check the scan` : []
  })
}
