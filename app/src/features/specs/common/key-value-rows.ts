// A specification's key values as lines that a person can check against the document.
import type { KeyValues } from './records.ts'

interface KeyValueRow {
  item: string
  requirement: string
  clause: string
}

export function keyValueRows({ values }: { values: KeyValues }): KeyValueRow[] {
  const { codes, nde, certs, notices, holdPoints, hydro, at, repairLimit } = values
  const rows: KeyValueRow[] = []
  const add = (item: string, requirement: string, clause = '') => rows.push({ item, requirement, clause })
  /** A value of 0 was not read. */
  const addValue = (item: string, value: number | undefined, text: (value: number) => string, clause?: string) => {
    if (value) add(item, text(value), clause)
  }

  if (codes[0]) add('Codes and standards', codes.map(({ text }) => text).join('\n'), codes[0].clause)
  for (const { pct, random, method, joints, lineClass, service, clause } of nde) {
    const scope = [joints && `${joints} welds`, lineClass && `line class ${lineClass}`, service]
    add('NDE extent', [`${pct}%${random ? ' random' : ''} ${method}`, ...scope.filter(Boolean)].join(' — '), clause)
  }
  for (const { role, cert, clause } of certs) add('Certification', `${role}: ${cert}`, clause)
  addValue(
    'Welder continuity',
    values.continuityMonths,
    months => `Requalify after ${months} months without the process`,
    at.continuity,
  )
  if (repairLimit !== undefined) add('Repair-rate limit', `${repairLimit}% per welder`, at.repair)
  for (const { value, unit, for: purpose, clause } of notices)
    add('Notice period', `${value} ${unit} — ${purpose}`, clause)
  for (const { text, clause } of holdPoints) add('Hold point', text, clause)

  const test = [
    hydro.factor && `${hydro.factor} × design pressure`,
    hydro.holdMinutes && `hold ${hydro.holdMinutes} minutes minimum`,
  ].filter(Boolean)
  const clauses = new Set([at.hydro, at.hold].filter(Boolean))
  if (test.length) add('Pressure test', test.join(', '), Array.from(clauses).join(', '))
  addValue(
    'Gauge calibration',
    values.calibrationMonths,
    months => `Within ${months} months before use`,
    at.calibration,
  )
  addValue('Audit findings', values.findingCloseDays, days => `Close within ${days} days`, at.findings)
  addValue('Turnover', values.turnoverDays, days => `Within ${days} days of mechanical completion`, at.turnover)
  addValue('Records retention', values.retentionYears, years => `${years} years minimum`, at.retention)
  return rows
}
