// The readers of welding forms and the values typed into them, for the importers and the procedure builder.
import { findDate, normDate } from './form-dates.ts'
import { awsClasses, bareList, numList, parseLength } from './form-values.ts'
import { diameterOf } from './pipe-diameter.ts'
import { parsePQR } from './pqr-form.ts'
import { normProcesses } from './processes.ts'
import { parseWPQ } from './wpq-form.ts'
import { parseWPS } from './wps-form.ts'

export const FormParse = {
  parseWPS,
  parseWPQ,
  parsePQR,
  normProcesses,
  parseLength,
  normDate,
  findDate,
  numList,
  bareList,
  diameterOf,
  awsClasses,
}
