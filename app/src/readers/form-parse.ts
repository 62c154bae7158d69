// The readers of welding forms and the values typed into them, for the importers and the procedure builder.

import { normProcesses } from '../welding/common/processes.ts'
import { findDate, normDate } from './forms/dates.ts'
import { diameterOf } from './forms/pipe-diameter.ts'
import { parsePQR } from './forms/pqr.ts'
import { awsClasses, bareList, numList, parseLength } from './forms/values.ts'
import { parseWPQ } from './forms/wpq.ts'
import { parseWPS } from './forms/wps.ts'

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
