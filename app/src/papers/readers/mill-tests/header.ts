// Reads what stands above the tables of a certificate: its number, order, date, maker and material.

import { specsIn } from '../../../trade/steel-names.ts'
import { lines as linesOf } from '../labelled-values.ts'
import type { MtrCertificate } from './certificate.ts'
import { certificateNumber, orderNumber } from './certificate-numbers.ts'
import { dateOfIssue } from './date-of-issue.ts'
import { labelledValue } from './label-values.ts'
import { makerOf } from './maker.ts'
import { formOf } from './product-form.ts'
import { type TableLine, tableLine } from './row-places.ts'
import { sizeOf } from './sizes.ts'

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
  const specLines = having(SPEC_WORDS).join(' ')
  const named = specsIn(specLines)
  const specs = withGrade(named.length ? named : specsIn(texts.join(' ')), rows, specLines)
  const sizeLines = having(SIZE_WORDS).filter(text => !headsChemistry(text) && !OTHER_SIZES.test(text))
  return {
    certNo: certificateNumber(rows),
    poNo: orderNumber(rows),
    date: dateOfIssue(rows, texts.join('\n')),
    manufacturer: makerOf(rows),
    specs,
    spec: specs.join(' / '),
    ...sizeOf(sizeLines.join(' ; ')),
    form: formOf(`${having(PRODUCT_WORDS).join(' ')} ${specLines}`) || formOf(texts.slice(0, 12).join(' ')),
  }
}

/** "Standard: ASTM A312   Grade: TP316L", "Steel: 1.4432 / TP316L   Specification: ASTM A312" */
function withGrade(specs: string[], rows: TableLine[], specLines: string): string[] {
  const [spec, other] = specs.filter(name => /^A\d+$/.test(name))
  if (!spec || other) return specs
  const labelled = labelledValue(rows, GRADE_LABEL, text => /^(?=\S*[A-Z\d])\S{1,10}/.exec(text)?.[0] ?? '')
  const grades = [labelled, `GR ${labelled}`, /\bTP ?3\d\d[A-Z]{0,2}\b/.exec(specLines)?.[0] ?? '']
  const graded = grades.flatMap(grade => specsIn(`${spec} ${grade}`)).find(name => name.startsWith(`${spec} `))
  return specs.map(name => (name === spec ? (graded ?? spec) : name))
}
const GRADE_LABEL = /(?<!\p{L})(?:(?:steel |material )?grade|type|quality|材质|牌号)(?: no\.?)?(?= ?:|$)/iu

const SPEC_WORDS = /\b(?:spec|specification|standard|material|(?:steel )?grade|werkstoff|product|description|norm)\b/i
const SIZE_WORDS = /\b(?:description|product|size|dimensions?|abmessung(?:en)?|nps|od)\b|"|sch/i
const PRODUCT_WORDS = /\b(?:product|description|commodity|item|bezeichnung|goods)\b/i

/** Those of test pieces: "Elongation in 2", "Impact sample size: 10x7.5x55 mm". */
const OTHER_SIZES =
  /[kp]si\b|\bmpa\b|elong|dehnung|impact|charpy|sample|specimen|test ?piece|gau?ge length|\barea\b|(?<![\d.,])0[.,]2 ?%/i

function headsChemistry(line: string): boolean {
  const heat = /\b(?:heat|schmelze)\b/i.exec(line)
  return heat !== null && /\b(?:c|mn)\b/i.test(line.slice(heat.index + heat[0].length))
}
