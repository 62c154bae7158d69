// The steels that a text names, in one written form, by which every table of this folder knows them:
// "ASTM A106-19a GR B / API 5L PSL1 X42" is A106 Gr B and API 5L X42 PSL1.
import { specsIn as americanSpecs } from './astm-specs.ts'

/** A-specs first, then API 5L, then the names of other steels or, without any, their standards; no repeats. */
export function specsIn(value: unknown): string[] {
  const asWritten = String(value ?? '').replace(/\s+/g, ' ')
  const text = asWritten.toUpperCase()
  const specs = [...new Set([...americanSpecs(value), ...linePipeGrades(text), ...steelsIn(asWritten)])]
  if (specs.length === 0) return [...new Set(standardsIn(text))]
  // Named again with more: A106 and A106 Gr B, A105 and A105N.
  return specs.filter(spec => !specs.some(other => other.startsWith(`${spec} `) || other === `${spec}N`))
}

const LEVEL = String.raw`PSL[ -]?[12](?!\d)[A-Z]?`
const QUALIFIER = String.raw`[ /,-]*(?:${LEVEL}|GR(?:ADE)?\b\.?|\d{2}(?:ST|ND|RD|TH)\b|ED\b\.?)`
const PIPE_GRADE = String.raw`(?:X-?\d{2,3}[A-Z]{0,2}|B[RNQM]?|L\d{3}[A-Z]{0,2})(?![A-Z\d])`
const LINE_PIPE = new RegExp(
  String.raw`\b(?:API[ -]?(?:SPEC(?:IFICATION)?\.? ?)?)?5L(?:\b|(?=X-?\d|B\b))(?:${QUALIFIER})*[ /,-]*(${PIPE_GRADE}(?: ?/ ?${PIPE_GRADE})*)(?:[ /,(-]*${LEVEL})?`,
  'g',
)

/** Pipe certified to two grades, B/X42, has both. The two levels of API 5L (PSL) allow different steels. */
const linePipeGrades = (text: string): string[] =>
  Array.from(text.matchAll(LINE_PIPE)).flatMap(([named, grades = '']) => {
    const [, level] = /PSL[ -]?([12])/.exec(named) ?? []
    const names = grades.replace(/[ -]/g, '').split('/')
    return names.map(grade => `API 5L ${grade}${level ? ` PSL${level}` : ''}`)
  })

/** Steel names such as P265GH, L245NB, S355J2+N, 16Mo3 and STPG370, Indian E250BR, and material numbers such as 1.4404. */
const STEELS = [
  String.raw`P\d{3}(?:GH|NH|TR\d|NL\d?|N|QL?\d?|M)`,
  String.raw`L\d{3}[A-Z]{1,2}`,
  // Between other numbers 1.4404 is an amount of manganese.
  String.raw`(?<!\d[.,]\d+ )1\.(?:0\d{3}|4\d{3}|5415|73\d\d|4903)(?! \d*[.,]\d)`,
  String.raw`S(?:185|235|275|355|420|450|460)(?:J[R02]|K2|NL?|ML?|Q)(?:H|W)?(?:\+[A-Z]{1,2})?`,
  // 25CrMo4, X5CrNi18-10: carbon, alloys and their amounts.
  String.raw`(?:16MO3|(?:X\d{1,3}(?=CR|NI|MN)|\d{2}(?=\D{4}))(?:CR|NI|MN|MO|SI|CU|NB|TI|AL|V|W|N|B){1,6}\d{1,2}(?:-\d{1,2}){0,3})`,
  String.raw`(?:STPG|STPT|STKM|STK|STS|STB|SUS|SM|SS(?![ -]?3(?:04|16)))[ -]?\d{3}[A-Z]{0,3}`,
  String.raw`ST ?(?:35|37|44|45|52)(?:[.-]\d)?`,
  'E(?:250|300|350|410|450)(?: ?[ABC][R0]?(?![A-Z]))?',
].join('|')
const EUROPEAN = new RegExp(String.raw`(?<![\w.-])(?:${STEELS})(?![\w.])`, 'gi')

/** "P250GH (1.0460)" names one steel twice. */
const steelsIn = (text: string): string[] =>
  (text.replace(/\(1\.\d{4}\)/g, ' ').match(EUROPEAN) ?? text.match(EUROPEAN) ?? []).map(name =>
    name.replace(/^(E\d{3}) /i, '$1'),
  )

/** Product standards of other countries, for a certificate that names no steel: "EN 10255", "BS 1387", "IS 1239". */
const STANDARD =
  /(?<![\w-])(?:(?:BS |DIN )?EN ?(?:10025|10028|10083|10088|10208|10210|10216|10217|10219|10222|10224|10225|10253|10255|10272|10273|10297|10305)|BS ?(?:1387|1501|150[1-4]|3059|360[1-6]|4360|4449|1640|3799)|DIN ?(?:1629|1630|17175|17177|2440|2448|2458|17100)|IS ?:? ?(?:1161|1239|1786|2002|2062|3589|3601|4923)|JIS ?G ?(?:3101|3103|3106|3115|3118|34[4-6]\d|43\d\d)|GB ?\/? ?T? ?(?:699|700|1591|3087|5310|6479|8162|8163|9948|12459|14976))(?:-\d(?!\d))?(?!\d)/g

const standardsIn = (text: string): string[] => text.match(STANDARD)?.map(name => name.replace(/ ?: ?/, ' ')) ?? []
