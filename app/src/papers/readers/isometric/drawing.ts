// Reads the text of a piping isometric: title block, line number, bill of materials and the tagged welds.
import { wallThickness } from '../../../trade/pipe-walls.ts'
import type { ReaderResult } from '../document.ts'
import { withFound } from '../found.ts'
import { labelled } from '../labelled-values.ts'
import { type BomItem, billOfMaterials, pipeFor } from './bill-of-materials.ts'
import { lineClassIn, lineNumberIn } from './line-number.ts'
import { type TaggedWeld, weldTags } from './weld-tags.ts'

const MARKS = ['drawing', 'lineClass', 'size', 'material', 'thk', 'welds', 'sheet', 'revision'] as const

export interface IsometricDrawing extends ReaderResult<(typeof MARKS)[number]> {
  /** The line number when the title block gives no drawing number. */
  drawing: string
  /** "1 of 3" */
  sheet: string
  revision: string
  lineNo: string
  size: string
  service: string
  lineClass: string
  /** Of the pipe: "A106 Gr B". */
  material: string
  schedule: string
  /** Nominal wall in inches. */
  thk: string
  bom: BomItem[]
  welds: TaggedWeld[]
}

export function parseIso(
  text?: string | null,
  { lineClasses = [] }: { lineClasses?: readonly string[] } = {},
): IsometricDrawing {
  const whole = String(text ?? '')
  const own = whole.replace(REFERENCE, ' ')
  const line = lineNumberIn(own)
  const bom = billOfMaterials(whole)
  const pipe = pipeFor(line.size, bom)
  const values = {
    drawing: labelled(own, DRAWING_LABEL, DRAWING) || line.lineNo,
    sheet: SHEET.exec(own)?.slice(1).join(' of ') ?? '',
    revision: revisionIn(own),
    lineNo: line.lineNo,
    size: line.size,
    service: line.service,
    lineClass: lineClassIn(own, line, lineClasses),
    material: pipe.spec,
    schedule: pipe.schedule,
    thk: wallThickness(line.size || pipe.size, pipe.schedule)?.toFixed(3) ?? '',
    bom,
    welds: weldTags(whole),
  }
  return { ...withFound(values, MARKS), empty: whole.trim() === '' }
}

/** Other papers, with their numbers, sheets and revisions: "CONT. ON ISO-1002 SHT 2 OF 3", "PER SPEC PS-7 REV 4". */
const REFERENCE =
  /\b(?:CONT(?:INUED|['’]?D)?\b\.?\s+(?:ON|FROM|AT|TO)|CONN\b\.?\s+TO|SEE|PER|REF(?:ERENCE)?|P\s?&\s?ID)\b[\s.:]*(?:(?!\s\s).)*/gi

const DRAWING_LABEL = /\b(?:dwg|drawing|iso(?:metric)?)\b\.?\s*(?:(?:no|number)\b|#)/i

/** Right behind its label and with a digit: in a row of headings the next one stands there. */
const DRAWING = /^(?=[^\s\d]*\d)[a-z0-9][\w./-]{2,}\w/i

const SHEET = /\b(?:SHEET|SHT|SH)\b\.?(?:\s*NO\b\.?)?[\s:]*(\d{1,4})\s*(?:OF|\/)\s*(\d{1,4})(?![\d/])/i

const REVISION = /\bREV(?:ISION)?\b\.?(?:[^\S\n]*(?:(?:NO|NUMBER)\b\.?|#))?[^\S\n]*(?:[:-][^\S\n]*)?([^\s,;|]+)/gi

/** A, 0, 2B, P01. "REV DATE" and "REV BY" are headings. */
function revisionIn(text: string): string {
  const words = Array.from(text.matchAll(REVISION), ([, word = '']) => word)
  return words.find(word => /^(?:[A-Z]|(?=.{0,2}\d)[A-Z0-9]{1,3})$/i.test(word)) ?? ''
}
