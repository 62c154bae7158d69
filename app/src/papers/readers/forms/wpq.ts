// Reads a welder's performance qualification record: who was tested, when, and
// what each process qualifies him or her for.

import { byMachine, isByMachine } from '../../../trade/processes.ts'
import { cleanId, firstLast } from '../../../trade/written-values.ts'
import type { ReaderResult } from '../document.ts'
import { marksOf, withFound } from '../found.ts'
import { findDate, withDaysInOrder } from './dates.ts'
import { failureIn } from './failed-test.ts'
import { type Form, readForm, valueFor, type Wording } from './fields.ts'
import { withLabelsFirst } from './labels-below.ts'
import { weldingLines } from './lines.ts'
import { diameterOf } from './pipe-diameter.ts'
import { typesIn } from './pqr-fillers.ts'
import { withRanges } from './range-columns.ts'
import { recordNumberOf } from './record-numbers.ts'
import { withoutSecondLanguage } from './second-language.ts'
import { withStatedValues } from './stated-values.ts'
import { testDate } from './test-date.ts'
import { personIn, stampOf } from './welder-identity.ts'
import { type QualifiedProcess, qualifiedProcesses } from './wpq-ranges.ts'

const IDENTITY = ['name', 'stamp', 'wpqNo', 'wpsFollowed', 'qualDate'] as const
const ROW_MARKS = ['process', 'maxThk', 'diaQual', 'positions', 'fNo'] as const
type Identity = Record<(typeof IDENTITY)[number], string>

export interface WpqProcessRow extends QualifiedProcess {
  found: Record<(typeof ROW_MARKS)[number], boolean>
}

/** `empty` tells of the identity alone; the qualifications may still be there. */
export interface WpqFormResult extends Identity, ReaderResult<keyof Identity | 'quals'> {
  quals: WpqProcessRow[]
  /** Where the form says that the test was not passed, or not yet: it qualifies for nothing then. */
  failure: string
}

/** `isDayFirst`: what 05/03/2026 is where neither another date nor the units of the form tell. */
export function parseWPQ(text: unknown, isDayFirst = false): WpqFormResult {
  // "Position: 6G   Qualified: All": the range stands behind what was tested, as in a table.
  const written = withoutSecondLanguage(weldingLines(withDaysInOrder(text, isDayFirst)))
  const lines = withRanges(withStatedValues(withLabelsFirst(written))).map(line =>
    line.replace(/(?<=\s{2})(?:range )?qualified(?: range)?: */gi, ''),
  )
  const form = readForm(lines)
  const identity = identityOf(form, lines)
  const diaQual = diameterOf(lines, { isOfTest: true })
  // Certificates to ISO 9606 have groups of fillers in place of F-Numbers.
  const fillerGroup = /\bFM ?[1-6]\b/.exec(lines.join('\n'))?.[0] ?? ''
  const isOfOperator = isByMachine(typesIn(form)) || /\borbital\b|\bISO 14732\b/i.test(lines.join('\n'))
  const quals = qualifiedProcesses(form, lines).map(read => {
    const process = isOfOperator && read.process ? byMachine(read.process) : read.process
    const row = { ...read, process, diaQual: read.diaQual || diaQual, fNo: read.fNo || fillerGroup }
    return { ...row, found: marksOf(row, ROW_MARKS) }
  })
  const { empty } = withFound(identity, IDENTITY)
  return { ...withFound({ ...identity, quals }, [...IDENTITY, 'quals']), empty, failure: failureIn(lines) }
}

/** The likeliest first. */
const NAME: readonly Wording[][] = [
  [
    ['welder name', 'operator weld id stamp'],
    ['operator name', 'weld'],
  ],
  [['name', 'employee id'], ['welder'], ['operator']],
]
const WPS: readonly Wording[] = [
  ['wps', 'pwps no id record followed tested reference weld procedure spec manufacturer'],
  ['procedure', 'weld spec no id followed reference'],
]
const WPQ: readonly Wording[][] = [
  [['wpq', 'no record id report reference']],
  [
    ['record no', 'qualification welder test performance'],
    ['certificate no', 'qualification welder test examiner'],
    ['registration no', 'welder'],
    ['test no', 'qualification welder'],
    ['catalog no'],
    ['reference no', 'examiner examining test body'],
    ['examiner reference', 'body'],
    ['record'],
  ],
]
function identityOf(form: Form, lines: string[]): Identity {
  const first = (labels: readonly Wording[][], read: (value: string) => string) =>
    labels.map(wordings => read(valueFor(form, wordings, value => read(value) !== ''))).find(Boolean) ?? ''
  return {
    name: firstLast(withRestBelow(first(NAME, personIn), form)),
    stamp: stampOf(form),
    wpqNo: WPQ.map(wordings => recordNumberOf(form, wordings)).find(Boolean) ?? reportNumber(form),
    wpsFollowed: cleanId(recordNumberOf(form, WPS)),
    qualDate: testDate(form) ?? firstDate(lines),
  }
}

const NO_NAME = /^(?:acc|rej|pass|fail|sat|qualif|approv|supervis|inspect|certif|manual|machine|pipe|plate)/i

/** A narrow cell breaks a name: "Curtis" over "Almquist". */
function withRestBelow(name: string, { lines }: Form): string {
  const line = name && !name.includes(' ') ? lines.findIndex(cells => cells.some(({ text }) => text === name)) : -1
  const [rest, ...others] = lines[line + 1] ?? []
  const isAlone = line >= 0 && rest && others.length === 0 && rest.labels.length === 0
  const isRest = isAlone && /^\p{Lu}\p{Ll}+$/u.test(rest.text) && !NO_NAME.test(rest.text)
  return isRest ? `${name} ${rest.text}` : name
}

/** Below the results of tests it is that of a laboratory. */
function reportNumber(form: Form): string {
  const isResult = (text: string) => /\b(?:[rv]t|radiograph\w*|x-?ray|visual|bends?|tensile|lab\w*)\b/i.test(text)
  const end = form.lines.findIndex(cells => cells.some(({ text }) => isResult(text)))
  const fields = form.fields.filter(({ line }) => end < 0 || line < end)
  return recordNumberOf({ ...form, fields }, [['report no', 'date test']])
}

/** Without a label it is the first date on the form that is not known to be another one. */
function firstDate(lines: string[]): string {
  const isOther = (line: string) =>
    /birth|urodz|naiss|na[cs]c?im|nascit|geburt|hire|expir|valid|revis|\brev\b|\bform\b|\bby\b/i.test(line)
  return findDate(lines.filter(line => !isOther(line)).join('\n'))
}
