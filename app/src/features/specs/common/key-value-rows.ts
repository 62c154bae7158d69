// A specification's key values as lines that a person can check against the document.
import type { KeyValues, SingleValue } from './records.ts'
import { openInWords, SINGLE_VALUES, singleValue } from './single-value-fields.ts'

interface KeyValueRow {
  item: string
  requirement: string
  clause: string
  /** What to correct: one of a list, or a value that is set once. */
  value?: ValueKey
}

export type ValueKey = SingleValue | `${ListOfValues}:${number}`
export type ListOfValues = 'nde' | 'certs' | 'notices'

export function keyValueRows({ values }: { values: KeyValues }): KeyValueRow[] {
  const { codes, nde, certs, notices, holdPoints } = values
  const single = (...all: SingleValue[]) => all.flatMap(at => singleRow(values, at))
  return [
    ...(codes[0]
      ? [
          {
            item: 'Codes and standards',
            requirement: codes.map(({ text }) => text).join('\n'),
            clause: codes[0].clause,
          },
        ]
      : []),
    ...nde.map(({ pct, random, method, joints, lineClass, service, clause }, at): KeyValueRow => {
      const scope = [joints && `${joints} welds`, lineClass && `line class ${lineClass}`, service]
      const requirement = [`${pct}%${random ? ' random' : ''} ${method}`, ...scope.filter(Boolean)].join(' — ')
      return { item: 'NDE extent', requirement, clause, value: `nde:${at}` }
    }),
    ...certs.map(({ role, cert, clause }, at): KeyValueRow => {
      return { item: 'Certification', requirement: `${role}: ${cert}`, clause, value: `certs:${at}` }
    }),
    ...single('continuity', 'repair'),
    ...notices.map(({ value, unit, for: purpose, clause }, at): KeyValueRow => {
      return { item: 'Notice period', requirement: `${value} ${unit} — ${purpose}`, clause, value: `notices:${at}` }
    }),
    ...holdPoints.map(({ text, clause }) => ({ item: 'Hold point', requirement: text, clause })),
    ...single('hydro', 'hold', 'calibration', 'findings', 'turnover', 'retention'),
  ]
}

function singleRow(values: KeyValues, at: SingleValue): KeyValueRow[] {
  const { item, inWords } = SINGLE_VALUES[at]
  const value = singleValue(values, at)
  // Only a repair rate can be limited to nothing.
  if (value || (value === 0 && at === 'repair'))
    return [{ item, requirement: inWords(value), clause: values.at[at] ?? '', value: at }]
  const said = openInWords(values, at)
  return said ? [{ item, requirement: `The clauses differ: ${said}`, clause: '', value: at }] : []
}
