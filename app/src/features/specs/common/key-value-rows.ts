// A specification's key values as lines that a person can check against the document.
import type { KeyValues, SingleValue, ValueKey } from './records.ts'
import { differenceInWords, SINGLE_VALUES, singleValue } from './single-value-fields.ts'
import { timeOf } from './values/notices.ts'

interface KeyValueRow {
  item: string
  requirement: string
  clause: string
  /** What a person can correct. */
  value?: ValueKey
}

export function keyValueRows({ values }: { values: KeyValues }): KeyValueRow[] {
  const { codes, nde, certs, notices, holdPoints } = values
  const rows: KeyValueRow[] = []
  // Rows added without a value key, those of codes and hold points, offer nothing to correct.
  const add = (item: string, requirement: string, clause: string, value?: ValueKey) =>
    rows.push({ item, requirement, clause, value })
  const addSingle = (...all: SingleValue[]) => {
    // Two values of one clause cite it once: hydro and hold both from 8.1 give "8.1", not "8.1,
    // 8.1".
    const clauses = new Set(all.map(at => values.at[at]).filter(Boolean))
    const texts = all.map(at => inWords(values, at)).filter(Boolean)
    // Values without a text leave no row. A row of two values takes its item and its value key
    // from the first name, even where the second alone has a text.
    if (texts[0]) add(SINGLE_VALUES[all[0]!].item, texts.join(', '), [...clauses].join(', '), all[0])
  }

  if (codes[0]) add('Codes and standards', codes.map(({ text }) => text).join('\n'), codes[0].clause)
  for (const [at, { pct, random, method, joints, lineClass, service, clause }] of nde.entries()) {
    const scope = [joints && `${joints} welds`, lineClass && `line class ${lineClass}`, service]
    // An extent of 10% random RT of butt joints in line class A1 reads "10% random RT — butt welds
    // — line class A1"; empty parts drop out together with their dashes.
    const extent = [`${pct}%${random ? ' random' : ''} ${method}`, ...scope.filter(Boolean)].join(' — ')
    // The number is the place in values.nde, counted from 0, so the list must keep its order while
    // such a key is in use.
    add('NDE extent', extent, clause, `nde:${at}`)
  }
  for (const [at, { role, cert, clause }] of certs.entries())
    add('Certification', `${role}: ${cert}`, clause, `certs:${at}`)
  addSingle('continuity')
  addSingle('repair')
  for (const [at, notice] of notices.entries())
    add('Notice period', `${timeOf(notice)} — ${notice.for}`, notice.clause, `notices:${at}`)
  for (const { text, clause } of holdPoints) add('Hold point', text, clause)
  addSingle('hydro', 'hold')
  addSingle('calibration')
  addSingle('findings')
  addSingle('turnover')
  addSingle('retention')
  return rows
}

function inWords(values: KeyValues, at: SingleValue): string {
  const value = singleValue(values, at)
  // Only a repair rate can be limited to nothing.
  if (!value && !(value === 0 && at === 'repair')) return ''
  const said = differenceInWords(values, at)
  return SINGLE_VALUES[at].inWords(value) + (said && ` (the clauses differ: ${said})`)
}
