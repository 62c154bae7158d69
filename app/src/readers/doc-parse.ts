// Tells what a dropped document is, and reads reports, certificates, drawings and continuity logs, for the intake.
import { nps, wallThickness } from '../welding/common/pipe-walls.ts'
import { nextWeldNo } from '../welding/common/weld-numbers.ts'
import { specsIn } from './astm-specs.ts'
import { parseContinuityText } from './continuity-lines.ts'
import { continuityTables } from './continuity-tables.ts'
import { toISO } from './dates.ts'
import { classify } from './document-kind.ts'
import { parseIso } from './isometric/drawing.ts'
import { parseMTR } from './mill-test-summary.ts'
import { weldFinder } from './nde/known-welds.ts'
import { detectMethod } from './nde/methods.ts'
import { parseNDEReport } from './nde/report.ts'
import { ndeFromTables } from './nde/result-tables.ts'
import { resultOf } from './nde/results.ts'
import { parseNDESheet } from './nde/sheet.ts'
import { parseCert } from './person-certificate.ts'
import { sheetHeads } from './sheet-kind.ts'
import { weldKey } from './weld-key.ts'

export const DocParse = {
  classify,
  sheetHeads,
  parseNDEReport,
  parseNDESheet,
  ndeFromTables,
  weldFinder,
  resultOf,
  detectMethod,
  parseCert,
  parseMTR,
  specsIn,
  parseIso,
  nps,
  wallThickness,
  nextWeldNo,
  parseContinuityText,
  continuityTables,
  toISO,
  weldKey,
}
