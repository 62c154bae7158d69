// The material specs that a certificate names, in one written form:
// "ASTM A106-19a GR B / API 5L PSL1 X42" is A106 Gr B and API 5L X42.
import { fold } from '../cell-kinds.ts'

/** A-specs first, then API 5L, then European names; no repeats. */
export function specsIn(value: unknown): string[] {
  const text = fold(value)
    .toUpperCase()
    .replace(/\bSA[ -]?(?=\d)/g, 'A')
  const specs = new Set([...americanSpecs(text), ...linePipeGrades(text), ...(text.match(EUROPEAN) ?? [])])
  const graded = new Set(Array.from(specs, spec => /^A\d+(?= )/.exec(spec)?.[0]))
  return Array.from(specs).filter(spec => !graded.has(spec))
}

// Attached to the number: A106B, A335P11; a hyphen may stand before a single letter, A106-B.
const ATTACHED = String.raw`(?:(?!GR|TP|TYPE|CL)([A-Z]{1,3}\d{0,3}[A-Z]?)|-([A-Z]))(?![A-Z\d])`
// A106M is the metric edition of A106, A106-19a that of 2019.
const EDITION = String.raw`(?:M(?![A-Z\d]))?(?:[-/](?:20)?\d{2}[A-Z]?(?=[ /,]))?`
const A_SPEC = new RegExp(String.raw`\bA[ -]?(\d{2,4})${EDITION}(?:${ATTACHED}|(?!\d))`, 'g')

// Behind a label: GR B, GR.B, GRB, TP 304/304L; one letter, or letters and digits, up to a word's end.
const GRADE = String.raw`(?:TP ?)?(?!A\d{2})([A-Z]{0,3}\d{1,3}[A-Z]{0,2}(?:/\d{3}[A-Z]?)?|[A-Z]|(?<=[ .])[A-Z]{2,3})(?![A-Z\d])`
const LABELLED = new RegExp(String.raw`[ /,.-]*(GRADE|GR|TP|TYPE|CLASS|CL)\.? ?${GRADE}`, 'y')
const FITTING = /[ /-]+(WP[A-Z\d]+|F\d{1,3}[A-Z]?|LF\d|P\d{1,2}|N)(?![A-Z\d])/y

function americanSpecs(text: string): string[] {
  const isNormalized = /\bA ?105 ?N\b/.test(text)
  return Array.from(text.matchAll(A_SPEC), found => {
    const number = Number(found[1])
    if (number < 20 || number > 1100) return ''
    const { grade, end } = labelledGrade(text, found.index + found[0].length, number)
    FITTING.lastIndex = end
    const fitting = FITTING.exec(text)?.[1] ?? ''
    const attached = found[2] ?? found[3] ?? ''
    const full = grade ? `${grade} ${fitting}`.trim() : attached || fitting
    if (number === 105 && (full === 'N' || (!full && isNormalized))) return 'A105N'
    return written(number, full)
  }).filter(spec => spec !== '')
}

/**
 * The grade behind its label. A type or class says how a pipe was made or what a flange bears, so a GR that
 * follows it counts: A53 TYPE E GR B. A class is never a grade of A105.
 */
function labelledGrade(text: string, start: number, number: number): { grade: string; end: number } {
  const grades: { label: string; grade: string }[] = []
  let end = start
  LABELLED.lastIndex = start
  for (let found = LABELLED.exec(text); found && grades.length < 3; found = LABELLED.exec(text)) {
    end = LABELLED.lastIndex
    grades.push({ label: found[1]!, grade: found[2]! })
  }
  const sure = grades.find(({ label }) => /^(?:GR|TP)/.test(label))
  const type = grades.find(({ label }) => number !== 105 || !label.startsWith('CL'))
  return { grade: sure?.grade ?? (type ? laterGrade(text, end) || type.grade : ''), end }
}

/** "A53 TYPE E (ERW), GR B": the grade in the same mention, before the next spec. */
function laterGrade(text: string, start: number): string {
  const mention = text.slice(start, start + 30).split(/;|\bA[ -]?\d{2}|\bAPI\b/)[0]
  return new RegExp(String.raw`\bGR(?:ADE)?\.? ?${GRADE}`).exec(mention ?? '')?.[1] ?? ''
}

/** Stainless products, whose grades are types: TP316L. */
const STAINLESS = new Set([182, 213, 240, 249, 269, 312, 351, 358, 376, 403, 479])

function written(number: number, grade: string): string {
  if (!grade) return `A${number}`
  if (/^(?:WP|F|LF|P)/.test(grade)) return `A${number} ${grade}`
  const isType = STAINLESS.has(number) && /^\d{3}[A-Z]?(?:\/\d{3}[A-Z]?)?$/.test(grade)
  return `A${number} ${isType ? 'TP' : 'Gr '}${grade}`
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
