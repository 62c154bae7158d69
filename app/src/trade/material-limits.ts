// What the mill test report of a heat may say: chemistry in weight per cent, strengths in ksi. Ask `specificationOf` with
// the heat's specification as somebody wrote it; `checkHeat` compares a whole heat. The edition that the project's own
// specification names governs.
import { remember } from '../base/kernel/common/remember.ts'
import { isNamed, STEELS, steelNames } from './steels.ts'
import { ksiOfMpa, MPA_PER_KSI } from './typed-values.ts'

export type Limits = readonly [least: number | undefined, most?: number]

export const ELEMENTS = ['C', 'Mn', 'P', 'S', 'Si', 'Cr', 'Ni', 'Mo', 'Cu', 'V', 'Nb', 'Ti'] as const
export type Element = (typeof ELEMENTS)[number]

type Chemistry = Readonly<Partial<Record<Element, Limits>>>

/** For each 0.01% of carbon below its maximum more manganese is allowed, up to a cap. */
type MoreManganese = readonly [each: number, upTo: number]

export interface Specification {
  /** Short, as tags show it. */
  key: string
  name: string
  chem: Chemistry
  moreMn?: MoreManganese
  ys: Limits
  ts: Limits
  /** Line pipe of PSL2 has a largest carbon equivalent. */
  ce?: true
}

/** The metric editions round their limits to 5 MPa: steel of 35 ksi (241.3 MPa) may yield at 240 MPa. */
export const metricLeast = (least: number): number =>
  Math.min(least, ksiOfMpa(Math.round((least * MPA_PER_KSI) / 5) * 5))

const upTo = (most: number): Limits => [undefined, most]
const from = (least: number): Limits => [least]

const TP304: Chemistry = { Cr: [18, 20], Ni: [8, 11] }
const TP304L: Chemistry = { Cr: [18, 20], Ni: [8, 13] }
const TP316: Chemistry = { Cr: [16, 18], Ni: [10, 14], Mo: [2, 3] }
const SUPER_DUPLEX: Chemistry = { Cr: [24, 26], Ni: [6, 8], Mo: [3, 5], Cu: upTo(0.5) }
const P11: Chemistry = { Cr: [1, 1.5], Mo: [0.44, 0.65] }
const P22: Chemistry = { Cr: [1.9, 2.6], Mo: [0.87, 1.13] }
const P91: Chemistry = { Cr: [8, 9.5], Mo: [0.85, 1.05], V: [0.18, 0.25], Nb: [0.06, 0.1], Ni: upTo(0.4) }

type Row = [spec: string, product: string, C: Limits, Mn: Limits, P: number, S: number, Si?: Limits, other?: Chemistry]

/** The least strengths stand in the table of steels. Of several steels that a heat names the first row here holds. */
const ROWS: Row[] = [
  // specification, product, C, Mn, most P and S, Si, other elements
  ['A106 Gr B', 'pipe', upTo(0.3), [0.29, 1.06], 0.035, 0.035, from(0.1)],
  ['A106 Gr C', 'pipe', upTo(0.35), [0.29, 1.06], 0.035, 0.035, from(0.1)],
  ['A53 Gr B', 'pipe', upTo(0.3), upTo(1.2), 0.05, 0.045],
  ['A333 Gr 6', 'pipe', upTo(0.3), [0.29, 1.06], 0.025, 0.025, from(0.1)],
  ['A105', 'forgings', upTo(0.35), [0.6, 1.05], 0.035, 0.04, [0.1, 0.35]],
  ['A350 LF2', 'forgings', upTo(0.3), [0.6, 1.35], 0.035, 0.04, [0.15, 0.3]],
  ['A234 WPB', 'fittings', upTo(0.3), [0.29, 1.06], 0.05, 0.058, from(0.1)],
  // Carbon of plate over 4 in., manganese and silicon of product analysis: the widest of each.
  ['A516 Gr 70', 'plate', upTo(0.31), [0.79, 1.3], 0.025, 0.025, [0.13, 0.45]],
  ['A182 F304L', '', upTo(0.03), upTo(2), 0.045, 0.03, upTo(1), TP304L],
  ['A182 F316L', '', upTo(0.03), upTo(2), 0.045, 0.03, upTo(1), { ...TP316, Ni: [10, 15] }],
  ['A312 TP304L', '', upTo(0.035), upTo(2), 0.045, 0.03, upTo(1), TP304L],
  ['A312 TP304', '', upTo(0.08), upTo(2), 0.045, 0.03, upTo(1), TP304],
  ['A312 TP316L', '', upTo(0.035), upTo(2), 0.045, 0.03, upTo(1), TP316],
  ['A312 TP316', '', upTo(0.08), upTo(2), 0.045, 0.03, upTo(1), TP316],
  ['A790 S31803', '', upTo(0.03), upTo(2), 0.03, 0.02, upTo(1), { Cr: [21, 23], Ni: [4.5, 6.5], Mo: [2.5, 3.5] }],
  ['A790 S32205', '', upTo(0.03), upTo(2), 0.03, 0.02, upTo(1), { Cr: [22, 23], Ni: [4.5, 6.5], Mo: [3, 3.5] }],
  ['A182 F53', '', upTo(0.03), upTo(1.2), 0.035, 0.02, upTo(0.8), SUPER_DUPLEX],
  ['A790 S32750', '', upTo(0.03), upTo(1.2), 0.035, 0.02, upTo(0.8), SUPER_DUPLEX],
  ['A790 S32760', '', upTo(0.05), upTo(1), 0.03, 0.01, upTo(1), { ...SUPER_DUPLEX, Mo: [3, 4], Cu: [0.5, 1] }],
  ['A335 P11', '', [0.05, 0.15], [0.3, 0.6], 0.025, 0.025, [0.5, 1], P11],
  ['A182 F11 Cl 2', '', [0.1, 0.2], [0.3, 0.8], 0.04, 0.04, [0.5, 1], P11],
  ['A182 F11 Cl 1', '', [0.05, 0.15], [0.3, 0.6], 0.03, 0.03, [0.5, 1], P11],
  ['A182 F11 Cl 3', '', [0.1, 0.2], [0.3, 0.8], 0.04, 0.04, [0.5, 1], P11],
  ['A234 WP11 Cl 2', '', [0.05, 0.2], [0.3, 0.8], 0.04, 0.04, [0.5, 1], P11],
  ['A234 WP11 Cl 1', '', [0.05, 0.15], [0.3, 0.6], 0.03, 0.03, [0.5, 1], P11],
  ['A234 WP11 Cl 3', '', [0.05, 0.2], [0.3, 0.8], 0.04, 0.04, [0.5, 1], P11],
  ['A335 P22', '', [0.05, 0.15], [0.3, 0.6], 0.025, 0.025, upTo(0.5), P22],
  ['A182 F22 Cl 3', '', [0.05, 0.15], [0.3, 0.6], 0.04, 0.04, upTo(0.5), P22],
  ['A182 F22 Cl 1', '', [0.05, 0.15], [0.3, 0.6], 0.04, 0.04, upTo(0.5), P22],
  ['A234 WP22 Cl 1', '', [0.05, 0.15], [0.3, 0.6], 0.04, 0.04, upTo(0.5), P22],
  ['A234 WP22 Cl 3', '', [0.05, 0.15], [0.3, 0.6], 0.04, 0.04, upTo(0.5), P22],
  ['A335 P91', '', [0.08, 0.12], [0.3, 0.6], 0.02, 0.01, [0.2, 0.5], P91],
]

const MORE_MANGANESE: Record<string, MoreManganese> = {
  'A106 Gr B': [0.06, 1.65],
  'A106 Gr C': [0.06, 1.65],
  'A53 Gr B': [0.06, 1.65],
  'A333 Gr 6': [0.05, 1.35],
  // Up to 1.35% in older editions.
  A105: [0.06, 1.65],
  'A234 WPB': [0.06, 1.35],
  'A516 Gr 70': [0.06, 1.6],
}

/** ksi */
const MOST_TENSILE: Record<string, number> = { 'A234 WPB': 85, 'A516 Gr 70': 90 }

const SPECIFICATIONS = ROWS.map(([spec, product, C, Mn, P, S, Si, other]): Specification & { spec: string } => {
  const { smys, uts } = STEELS.find(steel => steel.spec === spec)!
  return {
    spec,
    key: spec.replace(/ (?:Gr |TP)?/, '-'),
    name: `ASTM ${spec} ${product}`.trim(),
    chem: { C, Mn, P: upTo(P), S: upTo(S), ...(Si && { Si }), ...other },
    moreMn: MORE_MANGANESE[spec],
    ys: [smys],
    ts: [uts, MOST_TENSILE[spec]],
  }
})

/** The row that stands for steels of other products: A403 WP316L and A240 TP316L are judged as A312 TP316L. */
const KIN: [named: RegExp, row: string][] = [
  [/^A(?:182|276|479) S32750$/, 'A182 F53'],
  [/^A\d+ (?:WP)?(S3(?:1803|2205|27[56]0))$/, 'A790 $1'],
  [/^A182 F51$/, 'A790 S31803'],
  [/^A182 F60$/, 'A790 S32205'],
  [/^A182 F55$/, 'A790 S32760'],
  [/^A(?!182 F3..L)\d+ [A-Z]+(3(?:04|16)L?)$/, 'A312 TP$1'],
  [/^A(?:213 T(11|22)|\d+ [A-Z]+(91))$/, 'A335 P$1$2'],
]

/** The one that a text names, if it is known. */
export const specificationOf = remember((text: string | undefined): Specification | undefined => {
  const names = steelNames(text)
  const all = names.flatMap(name => [
    name,
    ...KIN.flatMap(([kin, row]) => (kin.test(name) ? name.replace(kin, row) : [])),
  ])
  return (
    SPECIFICATIONS.find(({ spec }) => all.some(name => isNamed(spec, name))) ??
    names.map(linePipe).find(specification => specification !== undefined)
  )
})

type Analysis = readonly [C: number, Mn: number]
type LinePipe = [
  grade: string,
  ys: Limits,
  ts: Limits,
  N: Analysis,
  Q: Analysis,
  M: Analysis,
  psl1: number,
  capMn: number,
]

/** API 5L. Strengths in ksi; PSL1 has the same least ones, and no most yield. */
const LINE_PIPE: LinePipe[] = [
  // grade, yield, tensile; PSL2: most C and Mn of pipe as rolled or normalized (R, N), quenched and tempered (Q),
  // thermomechanically rolled (M); PSL1: most Mn; most Mn in exchange for carbon
  ['B', [35.5, 65.3], [60.2, 110.2], [0.24, 1.2], [0.18, 1.4], [0.22, 1.2], 1.2, 1.65],
  ['X42', [42.1, 71.8], [60.2, 110.2], [0.24, 1.2], [0.18, 1.4], [0.22, 1.3], 1.3, 1.65],
  ['X46', [46.4, 76.1], [63.1, 110.2], [0.24, 1.4], [0.18, 1.4], [0.22, 1.3], 1.4, 1.65],
  ['X52', [52.2, 76.9], [66.7, 110.2], [0.24, 1.4], [0.18, 1.5], [0.22, 1.4], 1.4, 1.65],
  ['X56', [56.6, 79], [71.1, 110.2], [0.24, 1.4], [0.18, 1.5], [0.22, 1.4], 1.4, 1.75],
  ['X60', [60.2, 81.9], [75.4, 110.2], [0.24, 1.4], [0.18, 1.7], [0.12, 1.6], 1.4, 1.75],
  ['X65', [65.3, 87], [77.6, 110.2], [0.18, 1.7], [0.18, 1.7], [0.12, 1.6], 1.45, 1.75],
  ['X70', [70.3, 92.1], [82.7, 110.2], [0.18, 1.8], [0.18, 1.8], [0.12, 1.7], 1.65, 2],
  ['X80', [80.5, 102.3], [90.6, 119.7], [0.18, 1.9], [0.18, 1.9], [0.12, 1.85], 1.85, 2],
]

/**
 * "API 5L X52N PSL2". Without its level a grade with an X is PSL2, as on certificates for pipelines, and Grade B is
 * PSL1; without the letter of its delivery the widest analysis of all holds.
 */
function linePipe(name: string): Specification | undefined {
  const [, grade, delivery = '', stated] = /^API 5L (B|X\d\d)([RNQM]?)[A-Z]*(?: PSL ?([12]))?$/.exec(name) ?? []
  const row = LINE_PIPE.find(([known]) => known === grade)
  if (!row || !grade) return undefined
  const [, ys, ts, N, Q, M, psl1, capMn] = row
  const isPsl1 = stated === '1' || (!stated && !delivery && grade === 'B')
  const of: Partial<Record<string, Analysis>> = { R: N, N, Q, M }
  const [C, Mn] = isPsl1 ? [0.28, psl1] : (of[delivery] ?? [Math.max(N[0], Q[0], M[0]), Math.max(N[1], Q[1], M[1])])
  const impurities = isPsl1 ? { P: upTo(0.03), S: upTo(0.03) } : { P: upTo(0.025), S: upTo(0.015) }
  return {
    key: `5L-${grade}`,
    name: `API 5L ${grade === 'B' ? 'Gr B' : grade}${delivery} PSL${isPsl1 ? 1 : 2}`,
    chem: { C: upTo(C), Mn: upTo(Mn), ...impurities },
    moreMn: [0.05, capMn],
    ys: isPsl1 ? [ys[0]] : ys,
    ts: isPsl1 ? [ts[0]] : ts,
    ...(!isPsl1 && { ce: true }),
  }
}
