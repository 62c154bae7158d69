// Reads the short summary of a mill test report: maker, certificate and order numbers, date, material, size
// and heats. Chemistry and strength are for the full reader.
import type { Day } from '../../../base/kernel/common/records.ts'
import { specsIn } from '../../../trade/astm-specs.ts'
import { isDate } from '../cell-kinds.ts'
import type { ReaderResult } from '../document.ts'
import { withFound } from '../found.ts'
import { labelled, labelledDate, lines, NUMBERED } from '../labelled-values.ts'
import { scheduleIn, sizeIn } from '../pipe-callout.ts'
import type { ProductForm } from './certificate.ts'

interface MillTestSummary extends ReaderResult<'spec' | 'manufacturer' | 'certNo' | 'heats'> {
  manufacturer: string
  certNo: string
  poNo: string
  date: Day
  /** The first material that the text names: "A106 Gr B". */
  spec: string
  size: string
  schedule: string
  form: ProductForm
  heats: HeatLine[]
}

interface HeatLine {
  heat: string
  spec: string
  /** The line that the heat was read from. */
  line: string
}

export function parseMTR(text?: string | null): MillTestSummary {
  const all = lines(text)
  const whole = all.join('\n')
  const own = all.filter(line => !ACCREDITATION.test(line)).join('\n')
  const spec = specsIn(whole)[0] ?? ''
  const values = {
    manufacturer: labelled(whole, MAKER_LABEL, MAKER).trim(),
    certNo: labelled(own, CERTIFICATE_LABEL, NUMBERED),
    poNo: labelled(whole, ORDER_LABEL, NUMBERED),
    date: labelledDate(whole, DATE_LABEL),
    spec,
    size: sizeIn(whole),
    schedule: scheduleIn(whole),
    form: formOf(all),
    heats: heatsIn(all, spec),
  }
  return { ...withFound(values, ['spec', 'manufacturer', 'certNo', 'heats']), empty: all.length === 0 }
}

const MAKER_LABEL = /\b(?:manufacturer(?:['’]s)?(?:\s+name)?|producer|made\s+by|mill\s+name|steel\s+mill)\b/i

/** Up to the next column. "Manufacturer's test certificate" and "the manufacturer certifies" name nobody. */
const MAKER =
  /^(?!(?i:address|certif|country|date|heat|logo|mark|order|product|stamp|test))[\p{Lu}\d](?:[\p{L}\d&.,'’-]| (?! )){2,59}/u

const CERTIFICATE_LABEL = /\b(?:cert(?:ificate)?|mtr|test\s+report)\b\.?\s*(?:(?:no|number)\b|#)/i

/** The maker's own approvals have certificate numbers too. */
const ACCREDITATION = /ISO\s?9001|accredit|notified\s+body|quality\s+(?:management\s+)?system|\b(?:PED|AD\s?2000)\b/i

const ORDER_LABEL = /(?:\bP\.?\s?O\b|\b(?:purchase|customer)\s+order\b)\.?(?:\s*(?:(?:no|number)\b|#))?/i
const DATE_LABEL = /(?<!\b(?:order|p\.?o\.?|delivery|due)\s)\b(?:date|issued?)\b/i

const FITTING = /\b(?:ELBOW|ELL|TEE|REDUCER|CAP|FITTING)S?\b/i

/** The first that fits. */
const FORMS: [ProductForm, (text: string) => boolean][] = [
  ['Pipe', text => /\b(?:PIPE|TUBE|TUBING)S?\b/i.test(text) && !FITTING.test(text) && !/\bFLANGES?\b/i.test(text)],
  ['Flange', text => /\bFLANGES?\b/i.test(text)],
  [
    'Fitting',
    text => FITTING.test(text) || /\b(?:(?:OLET|COUPLING|SWAGE|NIPPLE)S?|WPB|S?A(?:234|403|420|860))\b/i.test(text),
  ],
  ['Plate', text => /\bPLATES?\b/i.test(text)],
  ['Fitting', text => /\bS?A105N?\b/i.test(text)],
  ['Pipe', text => /\b(?:S?A(?:106|53|312|333)|API\s*5L)\b/i.test(text)],
]

/** Judged by what the report says of its product, and by its head. */
function formOf(all: string[]): ProductForm {
  const product = all.map(line => /\b(?:product|description|item|material)\b.*/i.exec(line)?.[0]).find(Boolean)
  const text = `${product ?? ''}\n${all.join('\n').slice(0, 600)}`
  return FORMS.find(([, fits]) => fits(text))?.[0] ?? ''
}

/** Heats stand behind their label, or in the heat column of a table of results. */
function heatsIn(all: string[], spec: string): HeatLine[] {
  const heats = new Map<string, HeatLine>()
  let column = -1
  for (const line of all) {
    const cells = line.trim().split(/\s{2,}/)
    const isTable = cells.length >= 3
    const isHeader = isTable && /\bheat\b/i.test(line) && /\b(?:C|Mn|P|S|Si)\b|yield|tensile/i.test(line)
    const inColumn = isTable && !isHeader ? cells[column] : undefined
    if (isHeader) column = cells.findIndex(cell => /heat/i.test(cell))
    else if (!isTable) column = -1
    const behindLabel = Array.from(line.matchAll(HEAT_LABEL), ([, value = '']) => value)
    for (const written of [...behindLabel, inColumn ?? '']) {
      const heat = written.toUpperCase()
      if (isHeat(heat) && !heats.has(heat)) heats.set(heat, { heat, spec: specsIn(line)[0] ?? spec, line: line.trim() })
    }
  }
  return [...heats.values()]
}

const HEAT_LABEL = /\bheats?(?:\s*(?:(?:nos?|number|code)\b\.?|#))?[\s:#]*([a-z0-9][a-z0-9-]{2,})/gi

/** With a digit, so that "heat treatment" gives none; a date or a material in its place means an empty cell. */
const isHeat = (text: string) =>
  /^(?=[A-Z-]*\d)[A-Z0-9][A-Z0-9-]{2,}$/.test(text) && !isDate(text) && specsIn(text).length === 0
