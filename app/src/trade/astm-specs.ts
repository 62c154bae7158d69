// Finds the ASTM and ASME material specifications that a text names, in one written form:
// "SA-106 GR.B" is A106 Gr B, "ASTM A312 TP 316L" is A312 TP316L, "A335-P11" is A335 P11.

/** In the order of the text, without repeats. */
export function specsIn(text: unknown): string[] {
  const named = String(text ?? '')
    // Single blanks stay as they are: in a long text there are millions.
    .replace(/\s\s+|[^\S ]/g, ' ')
    .replace(MEASURE, ' ')
    .toUpperCase()
  const specs = Array.from(named.matchAll(SPEC), found => {
    const number = Number(found[1])
    const end = found.index + found[0].length
    const grade = gradeBehind(named, end, number)
    // A24B7 is a heat: only a grade that belongs to the specification is joined to its number.
    const isOther =
      number < 20 || number > 1199 || NO_MATERIALS.has(number) || (!grade && /[A-Z\d]/.test(named[end] ?? ''))
    return isOther ? '' : written(number, grade) + classBehind(named, end, number)
  })
  return [...new Set(specs)].filter(spec => spec !== '')
}

// The number may be written twice: A106/A106M, ASTM A106 / ASME SA106.
const SPEC =
  /(?<![\w-])(?:AS(?:TM|ME)[ -]*)?S?A[ -]?(\d{2,4})(?!\d)M?(?![A-Z]{4})(?: ?\/ ?(?:ASME )?S?A[ -]?\1M?(?![A-Z\d]))?/g

/** "a 150 lb flange" and "A 45 DEG BEVEL" name no material: a lower-case article, or a unit after the number. */
const MEASURE = /\ba\s(?=\d)|\bA\s\d+\s?(?:[#%"'”°]|(?:MM|IN|INCH|FT|LBS?|DEG|PSI)\b)/g

/** General requirements, tests, cleaning and galvanising: their numbers stand beside those of materials. */
const NO_MATERIALS = new Set([
  20, 123, 153, 262, 370, 380, 388, 435, 450, 480, 484, 530, 577, 578, 609, 700, 703, 751, 780, 788, 833, 941, 956, 961,
  967, 999, 1016, 1038,
])

/** Stainless products, whose grades are types: TP316L. */
const STAINLESS = new Set([182, 213, 240, 249, 269, 312, 351, 358, 376, 403, 479])

function written(number: number, grade: string): string {
  if (!grade) return `A${number}`
  if (number === 105) return grade === 'N' ? 'A105N' : 'A105'
  if (number === 537) return `A537 Cl ${grade}`
  if (LETTERED.test(grade)) return `A${number} ${grade}`
  return STAINLESS.has(number) && /^\d{3}/.test(grade) ? `A${number} TP${grade}` : `A${number} Gr ${grade}`
}
const LETTERED = /^(?:WP|F\d|LF|P\d|TP?\d|S3)/

/** Forgings, fittings and plates of chrome-moly steel are stronger by class: A182 F11 CL 2. */
function classBehind(text: string, end: number, number: number): string {
  if (!CLASSED.has(number)) return ''
  const [, found] = /^.{1,12}?\bCL(?:ASS)?[. ]{0,2}([1-4])(?!\d)/.exec(text.slice(end, end + 24)) ?? []
  return found ? ` Cl ${found}` : ''
}
const CLASSED = new Set([182, 234, 336, 387])

/** The grade behind a specification: behind its label, GR B or TYPE 316L, or by itself, A335 P11 and A516-70. */
function gradeBehind(text: string, start: number, number: number): string {
  const behind = [EDITION, PIPE_TYPE, RATING].reduce((at, part) => endOf(part, text, at), start)
  return (
    labelledGrade(text, behind) ||
    bareGrade(text, start, number) ||
    bareGrade(text, behind, number) ||
    sharedGrade(text, behind, number)
  )
}

/** "A106/A53 GR B" has the grade for both. */
function sharedGrade(text: string, start: number, number: number): string {
  NEXT.lastIndex = start
  const [next = '', other] = NEXT.exec(text) ?? []
  const grade = next && gradeBehind(text, start + next.length, Number(other))
  return grade && bareGrade(grade, 0, number) === grade ? grade : ''
}
const NEXT = / ?[/&,] ?(?:AS(?:TM|ME)[ -]*)?S?A[ -]?(\d{2,4})(?!\d)M?/y

/** A106-19a */
const EDITION = /[-/](?:19|20)?\d\d[A-Z]?(?=[ /,;.]|$)/y
/** How a pipe was made, A53 TYPE E (ERW), GR B, and what a flange bears, A105 CL 150 N, are no grades. */
const PIPE_TYPE = /[ /,-]*TYPE ?[EFS](?![A-Z\d])(?: ?\([A-Z]+\))?/y
const RATING = /[ /,-]*CL(?:ASS)?\.? ?\d{3,4}(?!\d)/y

/** Where the part ends when it stands right there, else where it would begin. */
function endOf(part: RegExp, text: string, start: number): number {
  part.lastIndex = start
  return part.test(text) ? part.lastIndex : start
}

const LABEL = String.raw`[ /,.(-]*(GRADE|GR|TP|TYPE|CLASS|CL|UNS)\.?[ -]?(?:TP ?)?`
/** WPB and WPL-6, F316/F316L, A-1, 70N, WCB, S31803 or one letter; a word such as "of" or "pipe" is none. */
const GRADE = String.raw`(?!S?A\d\d)(WP[A-Z]*-?\d*[A-Z]{0,2}(?:/(?:WP)?3\d\d[A-Z]{0,2})?|HPS \d{2,3}W|[A-Z]-\d|S3\d{4}|[A-Z]{0,3}\d{1,3}[A-Z]{0,2}(?:/[A-Z]{0,2}\d{3}[A-Z]{0,2})?|[WLC][A-Z][ABC]|[A-Z])(?![A-Z\d])`
const LABELLED = new RegExp(LABEL + GRADE, 'y')

/** A class stands behind the grade, too: A350 CL 1 GR LF2. */
function labelledGrade(text: string, start: number): string {
  LABELLED.lastIndex = start
  const [, label = '', grade = ''] = LABELLED.exec(text) ?? []
  const other = label.startsWith('CL') && labelledGrade(text, LABELLED.lastIndex)
  return other || grade
}

/** The grades that are known without a label, by the number of their specification. */
const BARE_GRADES: [numbers: number[], grades: string][] = [
  [[53, 106], '[ABC]'],
  [[105], 'N'],
  [[182, 336, 694, 707], String.raw`F ?\d{1,3}[A-Z]{0,2}(?:/F?\d{3}[A-Z]{0,2})?`],
  [[193, 320], String.raw`[BL]\d{1,2}[A-Z]?`],
  [[194], String.raw`\d{1,2}[A-Z]{0,2}`],
  [[210], 'A-?1|C'],
  [[213], String.raw`T\d{1,3}`],
  [[213, 240, 249, 269, 312, 358, 376, 479], String.raw`(?:TP ?)?3\d\d[A-Z]{0,2}(?:/(?:TP)?3\d\d[A-Z]{0,2})?`],
  [[216, 217, 352], String.raw`[WL]C[ABC\d]|CA-?\d{1,2}[A-Z]{0,2}`],
  [[234, 403, 420, 815, 860], String.raw`WP(?:HY ?\d\d|[A-Z]*-?\d*[A-Z]{0,2}(?:/(?:WP)?3\d\d[A-Z]{0,2})?)`],
  [[240, 276, 479, 789, 790, 815, 928], String.raw`S3\d{4}`],
  [[302, 533], '[A-D]'],
  [[333, 334], '[1346789]|1[01]'],
  [[335], String.raw`P ?\d{1,3}[ABC]?`],
  [[350], String.raw`LF ?\d`],
  [[351], String.raw`CF\d[A-Z]{0,2}`],
  [[387], '2|5|9|11|12|21|22|91'],
  [[500, 588, 633], '[A-EK]'],
  [[515, 516], '(?:55|60|65|70)N?'],
  [[572], '42|50|55|60|65'],
  [[709, 913, 1066], '36|50[SW]?|60|65|70|80'],
  [[671, 672], String.raw`C[A-K]?\d\d`],
]

const BARE = new Map(
  BARE_GRADES.flatMap(([numbers]) => numbers).map(number => {
    const grades = BARE_GRADES.filter(([numbers]) => numbers.includes(number)).map(([, grades]) => grades)
    // "A333 6 IN" and "A106 C 0.18" give a size and a carbon content.
    const end = String.raw`(?![A-Z\d"”″'#×]| ?(?:[X×]|IN|INCH|MM|SCH|NPS)\b| ?["”″:=%]| ?\d*[.,]\d)`
    return [number, new RegExp(`[ ,/-]{0,2}(${grades.join('|')})${end}`, 'y')]
  }),
)

function bareGrade(text: string, start: number, number: number): string {
  const grade = BARE.get(number)
  if (!grade) return ''
  grade.lastIndex = start
  return (grade.exec(text)?.[1] ?? '').replaceAll(' ', '')
}
