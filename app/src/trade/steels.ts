// The steels that everything here knows, with their P-Numbers, strengths and places in AWS D1.1. Ask `steelOf` or
// `pNoOf` with whatever a log, a certificate or a drawing says: "SA-106 Gr. B", "A106B" and "ASTM A106 Grade B" are one.
// What a mill test report may say of them stands in `material-limits.ts`, by the same names.
import { remember } from '../base/kernel/common/remember.ts'
import { specsIn } from './steel-names.ts'

export interface Steel {
  /** As `specsIn` writes it; empty where only the P-Number is known. */
  spec: string
  form: string
  /** P-No and group (ASME IX, QW/QB-422); empty where it assigns none. */
  p: string
  g: string
  /** Least tensile and yield strength specified, ksi. */
  uts?: number
  smys?: number
  /** Group of prequalified steels (AWS D1.1 Table 5.3); empty where it is not listed here. */
  d11: string
}

type Row = [spec: string, form: string, p: string, g: string, uts: number, smys: number, d11?: string]

/** Of the classes of one grade the first holds where none is named: F11 Cl 2 and F22 Cl 3 are those of flanges. */
const ROWS: Row[] = [
  // specification, product form, P-No, group, tensile, yield, D1.1 group
  ['A106 Gr A', 'Seamless CS pipe', '1', '1', 48, 30],
  ['A106 Gr B', 'Seamless CS pipe', '1', '1', 60, 35, 'I'],
  ['A106 Gr C', 'Seamless CS pipe', '1', '2', 70, 40],
  ['A53 Gr B', 'CS pipe', '1', '1', 60, 35, 'I'],
  ['A333 Gr 6', 'Low-temp CS pipe', '1', '1', 60, 35],
  ['A105', 'CS forgings', '1', '2', 70, 36],
  ['A234 WPB', 'CS fittings', '1', '1', 60, 35],
  ['A234 WPC', 'CS fittings', '1', '2', 70, 40],
  ['A350 LF2', 'Low-temp CS forgings', '1', '2', 70, 36],
  ['A420 WPL6', 'Low-temp CS fittings', '1', '1', 60, 35],
  ['A516 Gr 60', 'CS plate', '1', '1', 60, 32, 'I'],
  ['A516 Gr 70', 'CS plate', '1', '2', 70, 38, 'II'],
  ['A36', 'Structural plate/shapes', '1', '1', 58, 36, 'I'],
  ['A572 Gr 50', 'HSLA plate/shapes', '1', '1', 65, 50, 'II'],
  ['A992', 'Structural W-shapes', '1', '1', 65, 50, 'II'],
  ['A500 Gr B', 'Structural tubing', '1', '1', 58, 42, 'I'],
  ['A500 Gr C', 'Structural tubing', '1', '1', 62, 46, 'I'],
  ['A572 Gr 65', 'HSLA plate', '1', '2', 80, 65, 'III'],
  ['A588 Gr A', 'Weathering steel', '', '', 70, 50, 'II'],
  ['A588 Gr B', 'Weathering steel', '', '', 70, 50, 'II'],
  ['A588 Gr C', 'Weathering steel', '', '', 70, 50, 'II'],
  ['A588 Gr K', 'Weathering steel', '', '', 70, 50, 'II'],
  ['A709 Gr 36', 'Bridge steel', '', '', 58, 36, 'I'],
  ['A709 Gr 50', 'Bridge steel', '', '', 65, 50, 'II'],
  ['A709 Gr 50W', 'Bridge weathering steel', '', '', 70, 50, 'II'],
  ['A709 Gr HPS 50W', 'Bridge weathering steel', '', '', 70, 50, 'II'],
  ['A633 Gr C', 'Normalized HSLA plate', '', '', 70, 50, 'II'],
  ['A633 Gr D', 'Normalized HSLA plate', '', '', 70, 50, 'II'],
  ['A633 Gr E', 'Normalized HSLA plate', '', '', 80, 60, 'III'],
  ['A537 Cl 1', 'Heat-treated C-Mn-Si plate', '1', '2', 70, 50, 'II'],
  ['A537 Cl 2', 'Heat-treated C-Mn-Si plate', '1', '3', 80, 60, 'III'],
  ['A913 Gr 50', 'QST shapes', '', '', 65, 50, 'II'],
  ['A913 Gr 65', 'QST shapes', '', '', 80, 65, 'III'],
  ['A913 Gr 70', 'QST shapes', '', '', 90, 70, 'IV'],
  ['A913 Gr 80', 'QST shapes', '', '', 95, 80],
  ['A1066 Gr 50', 'TMCP plate', '', '', 65, 50, 'II'],
  ['A1066 Gr 60', 'TMCP plate', '', '', 75, 60, 'III'],
  ['A1066 Gr 65', 'TMCP plate', '', '', 80, 65, 'III'],
  ['A1066 Gr 70', 'TMCP plate', '', '', 90, 70, 'IV'],
  ['API 5L B', 'Line pipe', '1', '1', 60, 35, 'I'],
  ['API 5L X42', 'Line pipe', '1', '1', 60, 42, 'I'],
  ['API 5L X52', 'Line pipe', '1', '1', 66, 52, 'II'],
  ['API 5L X60', 'Line pipe', '1', '2', 75, 60],
  ['API 5L X65', 'Line pipe', '1', '2', 77, 65],
  ['API 5L X70', 'Line pipe', '1', '3', 82, 70],
  ['A335 P1', 'C-1/2Mo pipe', '3', '1', 55, 30],
  ['A335 P11', '1-1/4Cr-1/2Mo pipe', '4', '1', 60, 30],
  ['A182 F11 Cl 2', '1-1/4Cr-1/2Mo forgings', '4', '1', 70, 40],
  ['A182 F11 Cl 1', '1-1/4Cr-1/2Mo forgings', '4', '1', 60, 30],
  ['A182 F11 Cl 3', '1-1/4Cr-1/2Mo forgings', '4', '1', 75, 45],
  ['A234 WP11 Cl 2', '1-1/4Cr-1/2Mo fittings', '4', '1', 70, 40],
  ['A234 WP11 Cl 1', '1-1/4Cr-1/2Mo fittings', '4', '1', 60, 30],
  ['A234 WP11 Cl 3', '1-1/4Cr-1/2Mo fittings', '4', '1', 75, 45],
  ['A335 P22', '2-1/4Cr-1Mo pipe', '5A', '1', 60, 30],
  ['A182 F22 Cl 3', '2-1/4Cr-1Mo forgings', '5A', '1', 75, 45],
  ['A182 F22 Cl 1', '2-1/4Cr-1Mo forgings', '5A', '1', 60, 30],
  ['A234 WP22 Cl 1', '2-1/4Cr-1Mo fittings', '5A', '1', 60, 30],
  ['A234 WP22 Cl 3', '2-1/4Cr-1Mo fittings', '5A', '1', 75, 45],
  ['A335 P5', '5Cr-1/2Mo pipe', '5B', '1', 60, 30],
  ['A335 P9', '9Cr-1Mo pipe', '5B', '1', 60, 30],
  ['A335 P91', '9Cr-1Mo-V pipe', '15E', '1', 85, 60],
  ['A234 WP91', '9Cr-1Mo-V fittings', '15E', '1', 85, 60],
  ['A790 S31803', 'Duplex pipe', '10H', '1', 90, 65],
  ['A790 S32205', 'Duplex pipe', '10H', '1', 95, 65],
  ['A790 S32750', 'Super duplex pipe', '10H', '1', 116, 80],
  ['A790 S32760', 'Super duplex pipe', '10H', '1', 108, 80],
  // Forgings over 2 in. may be weaker.
  ['A182 F53', 'Super duplex forgings', '10H', '1', 106, 75],
  ...[
    ['A312 TP', 'Stainless pipe'],
    ['A182 F', 'Stainless forgings'],
    ['A403 WP', 'Stainless fittings'],
    ['A240 TP', 'Stainless plate'],
  ].flatMap(([prefix, form]): Row[] => [
    [`${prefix}304`, form!, '8', '1', 75, 30],
    [`${prefix}304L`, form!, '8', '1', 70, 25],
    [`${prefix}316`, form!, '8', '1', 75, 30],
    [`${prefix}316L`, form!, '8', '1', 70, 25],
  ]),
]

export const STEELS: readonly Steel[] = ROWS.map(([spec, form, p, g, uts, smys, d11 = '']) => ({
  spec,
  form,
  p,
  g,
  uts,
  smys,
  d11,
}))

/** The first that the text names and the table has; else what its specification or alloy tells of the P-Number. */
export const steelOf = remember((text: string | undefined): Steel | undefined => {
  const names = steelNames(text)
  for (const name of names) {
    const steel = STEELS.find(({ spec }) => isNamed(spec, name))
    if (steel) return steel
  }
  const p = P_NO_OF.find(([named]) => names.some(name => named.test(name)))?.[1]
  return p ? { spec: '', form: '', p, g: '', d11: '' } : undefined
})

/** Whether this row of a table is what a text names: A182 F11 is of any class, API 5L X52 of any level and delivery. */
export const isNamed = (spec: string, name: string): boolean =>
  spec === name || spec.startsWith(`${name} Cl `) || (spec.startsWith('API 5L ') && name.startsWith(spec))

/** Empty where it is not known, or ASME IX assigns none. */
export const pNoOf = (text: string | undefined): string => steelOf(text)?.p ?? ''

/** What a text names, as the tables have it. A text that names no specification stands for itself. */
export function steelNames(text = ''): string[] {
  const specs = specsIn(text)
  if (specs.length > 0) return specs.flatMap(eachGrade).map(plain)
  const grades = GRADES_ALONE.flatMap(([named, spec]) => Array.from(text.matchAll(named), ([grade]) => spec + grade))
  return grades.length > 0 ? grades.map(name => plain(name.toUpperCase())) : [text.trim()]
}

/** Steel certified to two grades, A312 TP304/304L. */
function eachGrade(name: string): string[] {
  const [, spec = '', grade, other] = /^(A\d+ [A-Z]+)(\d+[A-Z]*)\/[A-Z]*(\d.*)/.exec(name) ?? []
  return other ? [spec + grade, spec + other] : [name]
}

/** Normalized, for high temperatures, or a seamless or welded fitting: none of it changes strength or chemistry. */
const plain = (name: string): string =>
  name.replace(/(?<=^A105|^A51[56] .*)N$|(?<= [A-Z]+3\d\d)H$|(?<=^A(?:234|403|420) WP\w+)-(?:S|WX?)$/, '')

/** "TP316L", "WPB" or "P11" without a specification. "P1" alone would be a P-Number. */
const GRADES_ALONE: [grade: RegExp, spec: string][] = [
  [/(?<![\d.])3(?:04|16)[LH]?(?!\w)/gi, 'A312 TP'],
  [/\bS3(?:1803|2205|27[56]0)\b/gi, 'A790 '],
  [/\bWP(?:[BC]|5|9|[12][12]|91)\b/gi, 'A234 '],
  [/\bF(?:5|9|[12][12]|91)\b/gi, 'A182 '],
  [/\bP(?:5|9|[12][12]|91)\b/gi, 'A335 '],
  [/\bX\d\d\b(?: PSL ?[12])?/gi, 'API 5L '],
]

const alloy = (grades: string): RegExp => new RegExp(`^A(?:\\d+ (?:P|F|WP|T)|387 Gr )(?:${grades})(?!\\d)`)

/** What a steel that the table lacks has in common with its kin. The grade goes first: A182 is F11 and F51 and F316. */
const P_NO_OF: [named: RegExp, pNo: string][] = [
  [alloy('1|2'), '3'],
  [/^A(?:204|209|302|533)\b/, '3'],
  [alloy('11|12'), '4'],
  [alloy('21|22'), '5A'],
  [alloy('5|9'), '5B'],
  [alloy('6'), '6'],
  [alloy('91|92'), '15E'],
  // Nickel steels for the cold.
  [/^A(?:333|350|420) \D*[79]/, '9A'],
  [/^A(?:333|350|420) \D*3/, '9B'],
  [/^A(?:333|420) \D*8/, '11A'],
  [/^A(?:790|815)\b|S3(?:1803|2205|27[56]0)|^A182 F(?:5[0-5]|6[01])|\b(?:duplex|SAF) ?2[25]0[57]\b/i, '10H'],
  [/904|\b1\.4539\b/, '45'],
  [/^A(?:53|105|106|234|333|350|420|516|694)\b|^API ?5 ?L|^CS$|\bcarbon steel\b/i, '1'],
  // Plates, shapes and boiler tubes.
  [/^A(?:36|178|179|192|210|216|283|285|299|500|501|515|537|572|573|992)\b/, '1'],
  [/^A(?:182|312|403)\b|^A\d+ \D*3[0-4]\d|^SS$/i, '8'],
  // European steels by name and by number, those of older and Polish standards among them.
  [/\b16 ?Mo ?3\b|\b1\.5415\b/i, '3'],
  [/\b13 ?CrMo ?4|\b15 ?HM\b|\b1\.7335\b/i, '4'],
  [/\b10 ?CrMo ?9|\b10 ?H2M\b|\b1\.7380\b/i, '5A'],
  [/\bX10 ?CrMoVNb ?9|\b1\.4903\b/i, '15E'],
  [/\bX2 ?CrNiMoN ?2[25]|\b1\.4(?:410|462)\b/i, '10H'],
  [/\bX\d+ ?CrNi(?:Mo)?(?:Ti|N|Nb)? ?1[789]\b|\b1\.4(?:30[1-7]|311|40[1-6]|429|43[2-6]|541|550|571)\b/i, '8'],
  [/\bSt ?3[57]\.\d|\bC ?22\.8\b/i, '1'],
  [/\b[PSL](?:195|2[1-9][05]|3[0-6][05])(?![\d.])|\b1\.0\d{3}\b/i, '1'],
]
