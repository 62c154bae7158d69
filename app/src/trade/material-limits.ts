// What common material specifications allow: chemistry in weight per cent, strengths in ksi. The edition that the
// project's own specification names governs.

export type Limits = readonly [least: number | undefined, most?: number]

export const ELEMENTS = ['C', 'Mn', 'P', 'S', 'Si', 'Cr', 'Ni', 'Mo', 'Cu', 'V', 'Nb', 'Ti'] as const
export type Element = (typeof ELEMENTS)[number]

export interface Specification {
  /** Short, as tags show it. */
  key: string
  name: string
  /** How a heat's specification names it; of several the first row holds. */
  named: RegExp
  chem: Partial<Record<Element, Limits>>
  ys: Limits
  ts: Limits
  /** Largest carbon equivalent, by the formula of the IIW. */
  ce?: number
}

const upTo = (most: number): Limits => [undefined, most]
const from = (least: number): Limits => [least]

/** "A106 Gr B", also "A106B". */
const grade = (number: number, letter: string): RegExp =>
  new RegExp(`A\\s*${number}(?!\\w).*\\b${letter}\\b|A${number}${letter}`, 'is')
const chromeMoly = (number: number): RegExp => new RegExp(`(?:(?<!\\w)P|F|WP)\\s*${number}(?!\\w)`, 'i')

const STAINLESS = { Mn: upTo(2), P: upTo(0.045), S: upTo(0.03), Si: upTo(1) }
const CLEAN = { P: upTo(0.025), S: upTo(0.015) }

export const SPECIFICATIONS: readonly Specification[] = [
  {
    key: 'A106-B',
    name: 'ASTM A106 Gr B pipe',
    named: new RegExp(`${grade(106, 'B').source}|SA-?106.*B`, 'is'),
    chem: { C: upTo(0.3), Mn: [0.29, 1.06], P: upTo(0.035), S: upTo(0.035), Si: from(0.1) },
    ys: from(35),
    ts: from(60),
  },
  {
    key: 'A106-C',
    name: 'ASTM A106 Gr C pipe',
    named: grade(106, 'C'),
    chem: { C: upTo(0.35), Mn: [0.29, 1.06], P: upTo(0.035), S: upTo(0.035), Si: from(0.1) },
    ys: from(40),
    ts: from(70),
  },
  {
    key: 'A53-B',
    name: 'ASTM A53 Gr B pipe',
    named: grade(53, 'B'),
    chem: { C: upTo(0.3), Mn: upTo(1.2), P: upTo(0.05), S: upTo(0.045) },
    ys: from(35),
    ts: from(60),
  },
  {
    key: 'A105',
    name: 'ASTM A105 forgings',
    named: /A\s*105N?(?!\w)/i,
    chem: { C: upTo(0.35), Mn: [0.6, 1.05], P: upTo(0.035), S: upTo(0.04), Si: [0.1, 0.35] },
    ys: from(36),
    ts: from(70),
  },
  {
    key: 'A234-WPB',
    name: 'ASTM A234 WPB fittings',
    named: /WPB/i,
    chem: { C: upTo(0.3), Mn: [0.29, 1.06], P: upTo(0.05), S: upTo(0.058), Si: from(0.1) },
    ys: from(35),
    ts: [60, 85],
  },
  {
    key: 'A516-70',
    name: 'ASTM A516 Gr 70 plate',
    named: /A\s*516(?!\w).*70/is,
    chem: { C: upTo(0.31), Mn: [0.79, 1.3], P: upTo(0.025), S: upTo(0.025), Si: [0.13, 0.45] },
    ys: from(38),
    ts: [70, 90],
  },
  {
    key: 'A312-304L',
    name: 'ASTM A312 TP304L',
    named: /304\s*L/i,
    chem: { C: upTo(0.035), ...STAINLESS, Cr: [18, 20], Ni: [8, 13] },
    ys: from(25),
    ts: from(70),
  },
  {
    key: 'A312-304',
    name: 'ASTM A312 TP304',
    named: /304(?!\s*L)/i,
    chem: { C: upTo(0.08), ...STAINLESS, Cr: [18, 20], Ni: [8, 11] },
    ys: from(30),
    ts: from(75),
  },
  {
    key: 'A312-316L',
    name: 'ASTM A312 TP316L',
    named: /316\s*L/i,
    chem: { C: upTo(0.035), ...STAINLESS, Cr: [16, 18], Ni: [10, 14], Mo: [2, 3] },
    ys: from(25),
    ts: from(70),
  },
  {
    key: 'A312-316',
    name: 'ASTM A312 TP316',
    named: /316(?!\s*L)/i,
    chem: { C: upTo(0.08), ...STAINLESS, Cr: [16, 18], Ni: [10, 14], Mo: [2, 3] },
    ys: from(30),
    ts: from(75),
  },
  {
    key: 'A335-P11',
    name: 'ASTM A335 P11',
    named: chromeMoly(11),
    chem: {
      ...{ C: [0.05, 0.15], Mn: [0.3, 0.6], P: upTo(0.025), S: upTo(0.025) },
      ...{ Si: [0.5, 1], Cr: [1, 1.5], Mo: [0.44, 0.65] },
    },
    ys: from(30),
    ts: from(60),
  },
  {
    key: 'A335-P22',
    name: 'ASTM A335 P22',
    named: chromeMoly(22),
    chem: {
      ...{ C: [0.05, 0.15], Mn: [0.3, 0.6], P: upTo(0.025), S: upTo(0.025) },
      ...{ Si: upTo(0.5), Cr: [1.9, 2.6], Mo: [0.87, 1.13] },
    },
    ys: from(30),
    ts: from(60),
  },
  {
    key: 'A335-P91',
    name: 'ASTM A335 P91',
    named: chromeMoly(91),
    chem: {
      ...{ C: [0.08, 0.12], Mn: [0.3, 0.6], P: upTo(0.02), S: upTo(0.01) },
      ...{ Si: [0.2, 0.5], Cr: [8, 9.5], Mo: [0.85, 1.05], Ni: upTo(0.4) },
    },
    ys: from(60),
    ts: from(85),
  },
  linePipe(70, { C: upTo(0.12), Mn: upTo(1.7) }, [70, 82], [82, 110]),
  linePipe(65, { C: upTo(0.12), Mn: upTo(1.6) }, [65, 77], [77, 110]),
  linePipe(60, { C: upTo(0.12), Mn: upTo(1.6) }, [60, 77], [75, 110]),
  linePipe(52, { C: upTo(0.22), Mn: upTo(1.4) }, [52, 76], [66, 110]),
  linePipe(42, { C: upTo(0.22), Mn: upTo(1.3) }, [42, 72], [60, 110]),
  {
    key: '5L-B',
    name: 'API 5L Gr B',
    named: /5L.*\bB\b|API\s*5L\s*B/is,
    chem: { C: upTo(0.28), Mn: upTo(1.2), P: upTo(0.03), S: upTo(0.03) },
    ys: from(35),
    ts: from(60),
  },
]

function linePipe(grade: number, chem: Specification['chem'], ys: Limits, ts: Limits): Specification {
  return {
    key: `5L-X${grade}`,
    name: `API 5L X${grade} PSL2`,
    named: new RegExp(`X\\s*${grade}`, 'i'),
    chem: { ...chem, ...CLEAN },
    ys,
    ts,
    ce: 0.43,
  }
}

/** The one that a heat's specification names, if it is known. */
export const specificationOf = (text: string | undefined): Specification | undefined =>
  SPECIFICATIONS.find(({ named }) => named.test(text ?? ''))
