// Material specifications in a form's text, with their grade: "SA-106 Gr B", "A312 TP304L", "API 5L X52".

/** A capital A: "a 106 mm pipe" names no material. */
const SPECIFICATION = String.raw`(?:SA|(?-i:A)|API)[- ]?(?:\d{2,4}[A-Z]?|5L)(?!\w)`

/** P11 of SA-335 P11 is a grade, and its P-number is 4. Behind other specifications P and a number is a P-number. */
const CHROME_PIPE = String.raw`S?A[- ]?335[\s-]*(?:Gr(?:ade)?\.?)?\s*P[- ]?\d{1,3}[A-C]?(?!\w)(?:\s*[,/&]\s*P\d{1,3}(?!\w))*`

const NO_GRADE = String.raw`(?!(?:to|and|or|welded)\b|P[- ]?(?:No|Number|\d))`
const NAMED_GRADE = String.raw`(?:Gr(?:ade)?|Type|TP|Cl(?:ass)?)\.?\s*${NO_GRADE}[A-Z0-9]{1,8}(?:-[A-Z0-9]{1,4})?(?!\w)`

/** Such as B, WPB, F316L or 70; a measure that follows the specification is none. */
const BARE_GRADE = String.raw`${NO_GRADE}(?!\d+(?:[.,/]\d|\s*(?:mm|in|["”″x×])))(?:[A-F]|[WLC][A-Z]{2}|[A-Z]{1,3}\d{1,5}[A-Z]{0,2}|\d{2,3}[A-Z]{0,2})(?!\w)`

const MATERIAL = String.raw`(?<!\w)(?:${CHROME_PIPE}|${SPECIFICATION}(?:(?:[\s-]*${NAMED_GRADE}){1,2}|[\s-]*${BARE_GRADE})?)`

/** S355J2+N, P265GH, X5CrNi18-10, 13CrMo4-5 and 1.4404 */
const EUROPEAN = String.raw`(?<![\w.])(?-i:[SPL][2-5]\d{2}[A-Z][A-Z0-9]*(?:\+[A-Z]+)?|X\d{1,2}Cr[A-Za-z0-9-]+|\d{2}CrMo\d[\d-]*|1\.[04]\d{3})(?!\w)`

const ALL = new RegExp(`${MATERIAL}|${EUROPEAN}`, 'gi')

/** The specifications as written. */
export const materialsIn = (text: string): string[] => text.match(ALL) ?? []

/** The text in which a P-number can be looked for. */
export const withoutMaterials = (text: string): string => text.replace(ALL, ' ')
