// Finds the ASTM and ASME material specifications that a text names, in one written form:
// "SA-106 GR.B" is A106 Gr B, "ASTM A312 TP 316L" is A312 TP316L.

/** In the order of the text, without repeats. */
export function specsIn(text: unknown): string[] {
  const named = String(text ?? '')
    .replace(MEASURE, ' ')
    .matchAll(SPEC)
  const specs = Array.from(named, ([, number, label = '', grade = '']) => specOf(Number(number), label, grade))
  return [...new Set(specs)].filter(spec => spec !== '')
}

/** A53 pipe is Type E, F or S by the way it was made; its grade follows. */
const PIPE_TYPE = String.raw`(?:[\s/,-]*TYPE\s*[EFS]\b)?`

// The number may be written twice (A106/A106M, ASTM A106 / ASME SA106) and carry its edition (A106-19a).
const NUMBER = String.raw`S?A[\s-]?(\d{2,4})[A-Z]?\b(?:\s?/\s?(?:ASME\s)?S?A[\s-]?\1M?\b)?(?:-\d\d[A-Z]?\b)?${PIPE_TYPE}`
const LABEL = String.raw`GRADE\b\.?|TYPE\b|CLASS\b\.?|(?:GR|TP|CL)(?=[\s.\d]|[A-Z]\b|TP\d)\.?`
const SPEC = new RegExp(
  String.raw`(?<![\w-])(?:(?:ASTM|ASME)[\s-]*)?${NUMBER}(?:[\s/,-]*(${LABEL})\s*([A-Z0-9]{1,6})\b)?`,
  'gi',
)

/** "a 150 lb flange" and "A 45 DEG BEVEL" name no material: a lower-case article, or a unit after the number. */
const MEASURE = /\ba\s(?=\d)|\bA\s\d+\s?(?:[#%"'”°]|(?:MM|IN|INCH|FT|LBS?|DEG|PSI)\b)/g

/** General requirements, tests, cleaning and galvanising: their numbers stand beside those of materials. */
const NO_MATERIALS = new Set([
  20, 123, 153, 262, 370, 380, 388, 435, 450, 480, 484, 530, 577, 578, 609, 700, 703, 751, 780, 788, 833, 941, 956, 961,
  967, 999, 1016, 1038,
])

/** Stainless products, whose grades are types: TP316L. */
const STAINLESS = new Set([182, 213, 240, 312, 358, 403])

function specOf(number: number, label: string, written: string): string {
  if (number < 20 || number > 1199 || NO_MATERIALS.has(number)) return ''
  const grade = written.toUpperCase()
  if (!isGrade(label, grade)) return `A${number}`
  if (grade.startsWith('TP')) return `A${number} ${grade}`
  return /^\d/.test(grade) && STAINLESS.has(number) ? `A${number} TP${grade}` : `A${number} Gr ${grade}`
}

/** A class of three digits or more is a flange's pressure rating; a word such as "of" or "pipe" is no grade. */
function isGrade(label: string, grade: string): boolean {
  if (/^CL/i.test(label) && /^\d{3}/.test(grade)) return false
  return /\d|^[A-Z]$|^(?:WP|WC|LC)[ABC]$/.test(grade)
}
