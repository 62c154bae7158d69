// Tells what a dropped document is, and reads reports, certificates, drawings and continuity logs, for the intake.
//
// Each kind of paper has a folder of its own: nde/, certificate/, isometric/, continuity/, mill-tests/,
// forms/ (WPS, WPQ, PQR), sheets/ (spreadsheets) and correspondence/. What a dropped file is, kinds/ tells.
// Beside this file stand what a reader is given and answers (document.ts) and what all of them share:
// tables in a page's layout, dates, values behind their labels, processes, materials, weld numbers.
import { nps, wallThickness } from '../welding/common/pipe-walls.ts'
import { nextWeldNo } from '../welding/common/weld-numbers.ts'
import { specsIn } from './astm-specs.ts'
import { parseCert } from './certificate/person-certificate.ts'
import { parseContinuityText } from './continuity/lines.ts'
import { continuityTables } from './continuity/tables.ts'
import { toISO } from './dates.ts'
import { parseIso } from './isometric/drawing.ts'
import { classify } from './kinds/document-kind.ts'
import { sheetHeads } from './kinds/sheet-kind.ts'
import { parseMTR } from './mill-tests/summary.ts'
import { weldFinder } from './nde/known-welds.ts'
import { detectMethod } from './nde/methods.ts'
import { parseNDEReport } from './nde/report.ts'
import { ndeFromTables } from './nde/result-tables.ts'
import { resultOf } from './nde/results.ts'
import { parseNDESheet } from './nde/sheet.ts'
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
