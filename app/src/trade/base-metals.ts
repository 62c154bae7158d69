// The base metals that the procedure builder knows: their P-Numbers, strengths and places in AWS D1.1.
import { nameKey } from '../base/kernel/common/text.ts'

/**
 * One steel as the lookup hands it out. Strengths are plain numbers in ksi, while the
 * classifications are strings that may be empty, so test them for emptiness before use.
 */
export interface BaseMetal {
  /**
   * The written name, and also what material() searches by. d11-steels.ts compares names such as
   * "A36", "A709 Gr 36" and "API 5L X52" letter by letter, so a changed spelling here would no
   * longer match its lists.
   */
  spec: string
  /**
   * Descriptive text only; material() does not look at it, so two forms of one specification need
   * different names in spec to be told apart.
   */
  form: string
  /** Empty where ASME IX assigns none, as the group. */
  p: string
  /**
   * Counts only together with p: pNoText turns p "1" and g "2" into "P-No 1 Gr 2", but gives an
   * empty text when p is empty, whatever stands here.
   */
  g: string
  /** Least tensile and yield strength specified, ksi. */
  uts: number
  /**
   * The yield strength, the lower of the two: A106 Gr B has 35 here and 60 in uts.
   */
  smys: number
  /** Group of prequalified steels (AWS D1.1 Table 5.3); empty where it is not listed here. */
  d11: string
}

/**
 * Fields go by position. Neighbours share a type, p with g and uts with smys, so two swapped
 * values still compile. P-Numbers are strings because some carry a letter, as 5A and 15E do.
 */
type Row = [spec: string, form: string, p: string, g: string, uts: number, smys: number, d11: string]

/** P-No and group: ASME IX, QW/QB-422. */
const ROWS: Row[] = [
  // specification, product form, P-No, group, tensile, yield, D1.1 group
  ['A106 Gr B', 'Seamless CS pipe', '1', '1', 60, 35, 'I'],
  ['A106 Gr C', 'Seamless CS pipe', '1', '2', 70, 40, 'II'],
  ['A53 Gr B', 'CS pipe', '1', '1', 60, 35, 'I'],
  ['A333 Gr 6', 'Low-temp CS pipe', '1', '1', 60, 35, ''],
  ['A105', 'CS forgings', '1', '2', 70, 36, ''],
  ['A234 WPB', 'CS fittings', '1', '1', 60, 35, ''],
  ['A350 LF2', 'Low-temp CS forgings', '1', '2', 70, 36, ''],
  ['A420 WPL6', 'Low-temp CS fittings', '1', '1', 60, 35, ''],
  ['A516 Gr 60', 'CS plate', '1', '1', 60, 32, 'I'],
  ['A516 Gr 70', 'CS plate', '1', '2', 70, 38, 'II'],
  ['A36', 'Structural plate/shapes', '1', '1', 58, 36, 'I'],
  ['A572 Gr 50', 'HSLA plate/shapes', '1', '1', 65, 50, 'II'],
  ['A992', 'Structural W-shapes', '1', '1', 65, 50, 'II'],
  ['A500 Gr B', 'Structural tubing', '1', '1', 58, 42, 'I'],
  ['A500 Gr C', 'Structural tubing', '1', '1', 62, 46, 'II'],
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
  ['A913 Gr 80', 'QST shapes', '', '', 95, 80, ''],
  ['A1066 Gr 50', 'TMCP plate', '', '', 65, 50, 'II'],
  ['A1066 Gr 60', 'TMCP plate', '', '', 75, 60, 'III'],
  ['A1066 Gr 65', 'TMCP plate', '', '', 80, 65, 'III'],
  ['A1066 Gr 70', 'TMCP plate', '', '', 90, 70, 'IV'],
  ['API 5L Gr B', 'Line pipe', '1', '1', 60, 35, 'I'],
  ['API 5L X42', 'Line pipe', '1', '1', 60, 42, 'I'],
  ['API 5L X52', 'Line pipe', '1', '1', 66, 52, 'II'],
  ['API 5L X60', 'Line pipe', '1', '2', 75, 60, ''],
  ['API 5L X65', 'Line pipe', '1', '2', 77, 65, ''],
  ['API 5L X70', 'Line pipe', '1', '3', 82, 70, ''],
  ['A335 P11', '1-1/4Cr-1/2Mo pipe', '4', '1', 60, 30, ''],
  ['A182 F11 Cl2', '1-1/4Cr-1/2Mo forgings', '4', '1', 70, 40, ''],
  ['A335 P22', '2-1/4Cr-1Mo pipe', '5A', '1', 60, 30, ''],
  ['A182 F22 Cl3', '2-1/4Cr-1Mo forgings', '5A', '1', 75, 45, ''],
  ['A335 P5', '5Cr-1/2Mo pipe', '5B', '1', 60, 30, ''],
  ['A335 P91', '9Cr-1Mo-V pipe', '15E', '1', 85, 60, ''],
  ['A312 TP304', 'Stainless pipe', '8', '1', 75, 30, ''],
  ['A312 TP304L', 'Stainless pipe', '8', '1', 70, 25, ''],
  ['A312 TP316', 'Stainless pipe', '8', '1', 75, 30, ''],
  ['A312 TP316L', 'Stainless pipe', '8', '1', 70, 25, ''],
  ['A182 F304', 'Stainless forgings', '8', '1', 75, 30, ''],
  ['A182 F316L', 'Stainless forgings', '8', '1', 70, 25, ''],
  ['A240 304', 'Stainless plate', '8', '1', 75, 30, ''],
  ['A240 316L', 'Stainless plate', '8', '1', 70, 25, ''],
]

/**
 * Built once when the module loads, in the order of the rows. The names taken from each row must
 * stay in the order of Row. material() returns these very objects, not copies, so a caller that
 * changes one changes it for everybody.
 */
export const MATERIALS: BaseMetal[] = ROWS.map(([spec, form, p, g, uts, smys, d11]) => ({
  spec,
  form,
  p,
  g,
  uts,
  smys,
  d11,
}))

/** However it is written: "SA-106 Gr. B", "A106B", "ASTM A106 Grade B". */
export function material(spec: string | undefined): BaseMetal | undefined {
  // The name as written is tried first, and the looser key only after it, so an exact name wins
  // over another row that might reduce to the same key.
  const wanted = nameKey(spec)
  // Nothing to look for. A text that only reduces to nothing later, such as "ASTM", finds no row
  // either, since each row's key keeps its digits.
  if (!wanted) return undefined
  // "SA-106 Gr. B" loses the S, the label and the punctuation and becomes "A106B", as does the row
  // "A106 Gr B". Keys must be equal, not merely begin alike: "A106" without a grade finds nothing.
  const key = specKey(wanted)
  return (
    MATERIALS.find(metal => metal.spec.toUpperCase() === wanted) ?? MATERIALS.find(metal => specKey(metal.spec) === key)
  )
}

/** ASME's SA-106 is ASTM's A106. */
const specKey = (spec: string): string =>
  spec
    .toUpperCase()
    .replace(/\b(?:ASTM|ASME)\b/g, '')
    .replace(/S(?=A[- ]?\d)/g, '')
    .replace(/GRADE|GR|TYPE|TP|CLASS|CL/g, '')
    .replace(/[^A-Z\d]/g, '')

/** "P-No 1 Gr 2" */
export const pNoText = ({ p, g }: { p?: string; g?: string }): string => (p ? `P-No ${p}${g ? ` Gr ${g}` : ''}` : '')
