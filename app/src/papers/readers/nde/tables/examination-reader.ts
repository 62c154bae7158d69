// Reads the result of one examination from the rows of a table, with what its other columns say of it.
import type { MeasurementReader } from '../../measurements/measured.ts'
import { isRepair } from '../known-welds.ts'
import type { NdeMethod } from '../methods.ts'
import { wordsInEnglish } from '../other-languages.ts'
import { tellsOfMadeRepair } from '../repairs.ts'
import { drawingColumn } from '../result-columns.ts'
import type { Verdict } from '../verdicts.ts'
import type { Log } from '../weld-log.ts'
import type { Block } from './blocks.ts'
import { columnsBeside, repairColumn, repairsBeside } from './columns-beside.ts'
import { type Examination, factsReader } from './examinations.ts'
import type { Group } from './groups.ts'
import { withRemarks } from './remarks.ts'
import { schemeOf } from './schemes.ts'

/** What a reader of tables is told about the report. */
export interface Around {
  log: Log
  legend: ReadonlyMap<string, Verdict>
  /** What the notes below its tables conclude, by their marks */
  notes: ReadonlyMap<string, Verdict>
  isDayFirst: boolean
  /** Whether cells stand below their headings; else a row with a blank one tells nothing of its columns. */
  isAligned: boolean
  measurementsOf: (method: NdeMethod | '', headers: readonly string[]) => MeasurementReader | undefined
  /** Each row is of an examination of its own, and tells its day and report. */
  isLog: boolean
  /** "A" in place of a drawing, where the report lists what it means */
  drawings: ReadonlyMap<string, string>
}

export function examinationReader(
  examination: Examination,
  { weld, headers }: Block,
  groups: readonly Group[],
  { legend, isDayFirst, measurementsOf }: Around,
) {
  const rows = groups.map(group => group.rows.map(({ row }) => row.cells))
  const repairs = repairColumn(examination.columns, rows)
  // "Rep." over "0   0   1" rejects no weld.
  const columns = examination.columns.map((column, at) => (at === repairs ? { ...column, isOther: true } : column))
  const scheme = schemeOf(columns, rows, legend, weld)
  const examined = { examination, columns, scheme, rows, legend }
  const beside = columnsBeside(examined, [weld, drawingColumn(headers, weld)])
  const earlier = repairsBeside(examined, repairs)
  return {
    examination,
    scheme,
    factsOf: factsReader(examination, isDayFirst),
    inRow: measurementsOf(examination.method, headers)?.inRow(headers, weld),
    verdictOf: (cells: readonly string[], withoutRemarks = false): Verdict => {
      const stated = scheme?.of(cells) ?? ''
      if (withoutRemarks) return stated
      if (stated === 'Reject' && earlier.isMended(cells)) return 'Repaired - Accept'
      return (
        beside.against(stated, cells) ??
        withRemarks(stated, {
          remarks: beside.remarksOf(cells),
          hasResults: scheme !== undefined,
          isOfRepair:
            earlier.isOfRepair(cells) ||
            // "Linear indication at toe. Gouged, rewelded and tested again: satisfactory"
            (scheme?.columns.values().some(at => /\S \S+ \S/.test(cells[at] ?? '') && tellsOfMadeRepair(cells[at]!)) ??
              false) ||
            /\bafter (?:the )?repair|\((?:1st |2nd |first |second )?rep(?:air(?:ed)?)?\b/i.test(
              wordsInEnglish(cells[weld] ?? ''),
            ),
          isNumbered: isRepair(cells[weld] ?? ''),
        })
      )
    },
  }
}
