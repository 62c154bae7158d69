// Which steels a certificate is for. Many print the grade in a field of its own, beside the standard or below it.

import { specsIn } from '../../../trade/steel-names.ts'
import { awsClasses } from '../../../trade/written-values.ts'
import { labelledValue } from './label-values.ts'
import type { TableLine } from './row-places.ts'

/** "Standard: ASTM A312   Grade: TP316L", "Steel: 1.4432 / TP316L   Specification: ASTM A312", "API 5L PSL1   X42" */
export function specsOn(rows: readonly TableLine[], text: string): string[] {
  const specs = specsIn(text)
  const [linePipe, level = ''] = (!specs.some(name => name.includes('5L')) && LINE_PIPE.exec(text)) || []
  const withoutGrade = [...specs.filter(name => /^A\d+$/.test(name)), ...(linePipe ? ['API 5L'] : [])]
  if (withoutGrade.length === 0) return specs.length ? specs : awsClasses(text).slice(0, 1)
  const isGrade = (value: string) => withoutGrade.some(spec => graded(spec, value))
  const grades = [
    labelledValue(rows, GRADE_LABEL, value => (isGrade(value) ? value : '')),
    ...(text.match(TYPES) ?? []),
  ]
  const pipe = linePipe && graded('API 5L', grades.join(' ; '))
  // "A106/A53/API 5L GR B"
  const isGradeB = specs.some(name => /^API 5L B\b/.test(name))
  return [
    ...specs.map(name =>
      isGradeB && /^A(?:53|106)$/.test(name)
        ? `${name} Gr B`
        : (withoutGrade.includes(name) && graded(name, grades.join(' ; '))) || name,
    ),
    ...(pipe ? [`${pipe} ${level.replace(' ', '')}`.trim()] : []),
  ]
}

const LINE_PIPE = /\bAPI\b.{0,8}\b5L\b(?:.{0,12}(PSL ?[12]))?/i
const GRADE_LABEL = /(?<!\p{L})(?:(?:steel |material )?grade|material|type|quality|材质|牌号)(?: no\.?)?(?= ?:|$)/iu
const TYPES = /\bTP ?3\d\d[A-Z]{0,2}\b|\bS3\d{4}\b/g

/** "F304/F304L", a steel certified to both */
const DUAL = /\b(?:TP|WP|F)?3\d\d[A-Z]{0,2} ?\/ ?(?:TP|WP|F)?3\d\d[A-Z]{0,2}\b/g

/** The one of some grades that the specification has; A53 Type S is no grade, but seamless. */
function graded(spec: string, grades: string): string | undefined {
  const all = grades
    .split(/ ?[/;] ?/)
    .filter(grade => /^(?:UNS )?\S{1,10}(?: CL\S* ?\d?)?$/i.test(grade) && !/^[EFS]$/.test(grade))
  const names = [...new Set([...(grades.match(DUAL) ?? []), ...all])]
  // With "GR" any letter would do.
  return [...names.map(grade => `${spec} ${grade}`), ...names.map(grade => `${spec} GR ${grade}`)]
    .flatMap(specsIn)
    .find(name => name.startsWith(`${spec} `))
}
