// A matrix of welders has the same columns for each process, side by side: "GTAW F-No.   GTAW Max t   SMAW F-No. …".
// Each welder becomes a row for each process that he has.
import { processesInField } from '../../../trade/processes.ts'

const OF_PROCESS = /^([A-Z]{3,4}|TIG|MIG|STICK|1\d\d)[ :-]+(\S.*)$/i

interface ProcessTable {
  headers: string[]
  rows: Record<string, string>[]
}

/** Nothing where the columns are those of a plain table. */
export function byProcess({ headers, rows }: ProcessTable): ProcessTable | undefined {
  const groups = headers.flatMap(header => {
    const [, name = '', label = ''] = OF_PROCESS.exec(header) ?? []
    const [process, other] = processesInField(name)
    // "GTAW Last Used" is a day of use, not a part of a test.
    return process && !other && !/\b(?:last|used?)\b/i.test(label) ? [{ header, process, label }] : []
  })
  const processes = [...new Set(groups.map(({ process }) => process))]
  const labels = [...new Set(groups.map(({ label }) => label))]
  if (headers.some(header => /\bprocess/i.test(header)) || processes.length < 2 || labels.length < 2) return undefined
  const own = headers.filter(header => !groups.some(group => group.header === header))
  return {
    headers: [...own, 'Process', ...labels],
    rows: rows.flatMap(row =>
      processes.flatMap(process => {
        const values = groups.filter(group => group.process === process && row[group.header]?.trim())
        if (values.length === 0) return []
        const shared = own.map(header => [header, row[header] ?? ''])
        return Object.fromEntries([
          ...shared,
          ...labels.map(label => [label, '']),
          ...values.map(({ header, label }) => [label, row[header]!]),
          ['Process', process],
        ])
      }),
    ),
  }
}
