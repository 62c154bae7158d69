// Reads what stands above the tables of a certificate: its number, order, date, maker and material.

import { specsIn } from '../../../trade/steel-names.ts'
import { lines as linesOf } from '../labelled-values.ts'
import type { MtrCertificate } from './certificate.ts'
import { certificateNumber, orderNumber } from './certificate-numbers.ts'
import { dateOfIssue } from './date-of-issue.ts'
import { specsOn } from './header-specs.ts'
import { makerOf } from './maker.ts'
import { formOf } from './product-form.ts'
import { type TableLine, tableLine } from './row-places.ts'
import { type PrintedSize, sizeOf } from './sizes.ts'

export type CertificateHeader = Pick<
  MtrCertificate,
  'certNo' | 'poNo' | 'date' | 'manufacturer' | 'specs' | 'spec' | 'size' | 'schedule' | 'wall' | 'form'
>

export const headerOf = (text: unknown): CertificateHeader =>
  headerOn(linesOf(text).map(line => tableLine({ text: line })))

/** The lines know the places of their cells, so that a value can stand below its label. */
export function headerOn(rows: TableLine[]): CertificateHeader {
  const texts = rows.map(row => row.cells.map(cell => cell.s).join('   '))
  const having = (words: RegExp) => texts.filter(text => words.test(text))
  // Apart, so that no letter of the next line becomes a grade.
  const specLines = having(SPEC_WORDS).join(' ; ')
  const specs = specsOn(rows, specsIn(specLines).length ? specLines : texts.join(' '))
  return {
    certNo: certificateNumber(rows),
    poNo: orderNumber(rows),
    date: dateOfIssue(rows, texts.join('\n')),
    manufacturer: makerOf(rows),
    specs,
    spec: specs.join(' / '),
    ...sizeOn(texts),
    form:
      formOf(`${having(PRODUCT_WORDS).join(' ')} ${specLines}`) ||
      // The town of Tees is none.
      formOf(texts.filter(text => specsIn(text).length > 0).join(' ')) ||
      formOf(texts.slice(0, 12).join(' ')),
  }
}

const SPEC_WORDS = /\b(?:spec|specification|standard|material|(?:steel )?grade|werkstoff|product|description|norm)\b/i
const SIZE_LABEL = /\b(?:size|dimensions?|abmessung(?:en)?|nps|od)\b/i
const SIZE_WORDS = /\b(?:description|product)\b|"|sch/i
/** "273,0 x 9,27 mm", "6.625 x .280" */
const OF_PIPE = /\d ?(?:mm)? ?[x×*] ?\d+[.,]\d+ ?mm\b|\d\.\d{3} ?[x×] ?0?\.\d{3}\b/i
const PRODUCT_WORDS =
  /(?<!\p{L})(?:products?|valves?|description|commodity|item|article|artikel|bezeichnung|erzeugnis|goods|prodotto|producto|produit|wyrób|výrobek|ürün)(?!\p{L})/iu

/** Those of test pieces: "Elongation in 2", "Impact sample size: 10x7.5x55 mm". */
const OTHER_SIZES =
  /[kp]si\b|\bmpa\b|elong|dehnung|impact|charpy|sample|specimen|test ?piece|gau?ge length|\barea\b|(?<![\d.,])0[.,]2 ?%|\br[pt] ?[01][.,]\d/i

/** The line that names a size tells it, before others with an inch mark or a schedule. */
function sizeOn(texts: string[]): PrintedSize {
  const lines = withSizes(texts)
  const read = (words: RegExp) => sizeOf(lines.filter(text => words.test(text)).join(' ; '))
  const [labelled, all] = [read(SIZE_LABEL), read(new RegExp(`${SIZE_LABEL.source}|${SIZE_WORDS.source}`, 'i'))]
  if (!all.size && !all.wall) return { ...read(OF_PIPE), schedule: all.schedule }
  return labelled.size ? { ...labelled, schedule: labelled.schedule || all.schedule } : all
}

const withSizes = (texts: string[]): string[] => texts.filter(text => !headsChemistry(text) && !OTHER_SIZES.test(text))

/** Then none of them is that of every heat. */
export const namesSeveralSizes = (texts: string[]): boolean =>
  new Set(withSizes(texts).map(text => sizeOf(text).size)).difference(new Set([''])).size > 1

function headsChemistry(line: string): boolean {
  const heat = /\b(?:heat|schmelze)\b/i.exec(line)
  return heat !== null && /\b(?:c|mn)\b/i.test(line.slice(heat.index + heat[0].length))
}
