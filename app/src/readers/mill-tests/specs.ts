// The material specs that a certificate names, in one written form:
// "ASTM A106-19a GR B / API 5L PSL1 X42" is A106 Gr B and API 5L X42.
import { specsIn as americanSpecs } from '../astm-specs.ts'
import { fold } from '../cell-kinds.ts'

/** A-specs first, then API 5L, then European names; no repeats. */
export function specsIn(value: unknown): string[] {
  const text = fold(value).toUpperCase()
  const specs = new Set([...americanSpecs(value), ...linePipeGrades(text), ...(text.match(EUROPEAN) ?? [])])
  const graded = new Set(Array.from(specs, spec => /^A\d+(?= )/.exec(spec)?.[0]))
  return Array.from(specs).filter(spec => !graded.has(spec))
}

const QUALIFIER = String.raw`[ /,-]*(?:PSL ?[12][A-Z]?|GR(?:ADE)?\b\.?|\d{2}(?:ST|ND|RD|TH)\b|ED\b\.?)`
const PIPE_GRADE = String.raw`(?:X-?\d{2,3}[A-Z]{0,2}|B|L\d{3}[A-Z]{0,2})(?![A-Z\d])`
const LINE_PIPE = new RegExp(
  String.raw`\bAPI ?(?:SPEC(?:IFICATION)?\.? ?)?5L\b(?:${QUALIFIER})*[ /,-]*(${PIPE_GRADE}(?: ?/ ?${PIPE_GRADE})*)`,
  'g',
)

/** Pipe certified to two grades, B/X42, has both. */
const linePipeGrades = (text: string): string[] =>
  Array.from(text.matchAll(LINE_PIPE), found => found[1]!.replace(/[ -]/g, '').split('/'))
    .flat()
    .map(grade => `API 5L ${grade}`)

/** Steel names such as P265GH, L245NB and S355J2H, and material numbers such as 1.4404. */
const EUROPEAN =
  /\b(?:P(?:235|265|280|295|355)(?:GH|NH|TR\d|NL\d?|N)|L\d{3}[A-Z]{1,2}|1\.4\d{3}|S(?:235|275|355)J[R02]H?)\b/g
