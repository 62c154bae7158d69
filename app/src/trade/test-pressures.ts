// The least pressure and hold time of a pressure test, by piping code and kind of test.
import type { Day } from '../base/kernel/common/records.ts'
import { psig } from './pressures.ts'
import { num } from './typed-values.ts'

export const TEST_CODES = [
  ['B31.3', 'ASME B31.3 process piping'],
  ['B31.1', 'ASME B31.1 power piping'],
  ['B31.4', 'ASME B31.4 / 49 CFR 195 liquid pipeline'],
  ['B31.8', 'ASME B31.8 / 49 CFR 192 gas pipeline'],
  ['VIII-1', 'ASME VIII Div. 1 pressure vessel'],
  ['EN 13480', 'EN 13480 metallic industrial piping'],
] as const

export const TEST_TYPES = ['Hydrostatic', 'Pneumatic', 'Service / in-service leak'] as const

/** As typed in the test pack. */
export interface PressureTest {
  code?: string
  type?: string
  /** Design pressure; of a pipeline its MAOP or MOP. */
  design?: string
  /** Allowable stress at test temperature by that at design temperature, ASME B31.3 345.4.2. */
  ratio?: string
  classLocation?: string
}

export interface TestRequirement {
  /** Whole psig, never below what the code asks. */
  pressure: number
  /** The same to the fraction: 247.5 is enough for a design pressure of 165. */
  least: number
  /** 0 where the code sets none. */
  holdMin: number
  /** The clause, with what it asks. */
  ref: string
  note?: string
}

interface Rule {
  /** Any other code without it. */
  code?: string
  type?: RegExp
  factor: (test: PressureTest, day: Day) => number
  holdMin: number
  ref: (test: PressureTest, factor: number) => string
  note?: string
}

const PNEUMATIC = /^pneu/i

/** The first that fits a test decides. */
const RULES: readonly Rule[] = [
  {
    type: /^(?:in-)?service/i,
    factor: () => 1,
    holdMin: 10,
    ref: () => 'In-service leak test at operating pressure (B31.3 345.7)',
    note: 'Initial service test: only where the owner allows it for Category D fluid service',
  },
  {
    code: 'B31.1',
    type: PNEUMATIC,
    factor: () => 1.2,
    holdMin: 10,
    ref: () => 'B31.1 137.5: 1.2 × design pressure',
  },
  {
    code: 'B31.1',
    factor: () => 1.5,
    holdMin: 10,
    ref: () => 'B31.1 137.4: 1.5 × design pressure, held at least 10 minutes',
  },
  {
    code: 'B31.4',
    factor: () => 1.25,
    holdMin: 4 * 60,
    ref: () =>
      'B31.4 437.4 / 49 CFR 195.304: 1.25 × MOP for 4 continuous hours (plus 4 hours at 1.1 × MOP where the line was not visually inspected during the test)',
  },
  {
    code: 'B31.8',
    factor: gasFactor,
    holdMin: 8 * 60,
    ref: ({ classLocation }, factor) =>
      `49 CFR 192.505 / 192.619: class ${classLocation || 1} location, ${factor} × MAOP, held at least 8 hours`,
  },
  {
    code: 'VIII-1',
    type: PNEUMATIC,
    factor: test => 1.1 * stressRatio(test),
    holdMin: 0,
    ref: () => 'VIII-1 UG-100: 1.1 × MAWP, corrected for temperature',
  },
  {
    code: 'VIII-1',
    factor: test => 1.3 * stressRatio(test),
    holdMin: 0,
    ref: () => 'VIII-1 UG-99(b): 1.3 × MAWP, corrected for temperature',
  },
  {
    code: 'EN 13480',
    type: PNEUMATIC,
    factor: () => 1.1,
    holdMin: 0,
    ref: () => 'Directive 2014/68/EU, Annex I 3.2.2: in place of a hydrostatic test, 1.1 × PS unless more was agreed',
  },
  {
    code: 'EN 13480',
    factor: test => Math.max(1.43, 1.25 * stressRatio(test)),
    holdMin: 30,
    ref: () =>
      'Directive 2014/68/EU, Annex I 7.4: 1.43 × PS, or 1.25 × PS × stress ratio where that is more. EN 13480-5: held at least 30 minutes',
  },
  {
    type: PNEUMATIC,
    factor: () => 1.1,
    holdMin: 10,
    ref: () => 'B31.3 345.5: 1.1 × design pressure; examine for leaks after reducing to design pressure',
  },
  {
    factor: test => 1.5 * stressRatio(test),
    holdMin: 10,
    ref(test) {
      const ratio = stressRatio(test)
      return `B31.3 345.4.2: 1.5 × design pressure${ratio === 1 ? '' : ` × stress ratio ${ratio}`}, held at least 10 minutes`
    },
  },
]

/** 49 CFR 192.619(a)(2): lines put in from this day on. */
const CLASS_1_RAISED: Day = '2020-07-01'

function gasFactor({ classLocation }: PressureTest, day: Day): number {
  const location = num(classLocation) ?? 1
  if (location === 1) return day >= CLASS_1_RAISED ? 1.25 : 1.1
  return location === 3 || location === 4 ? 1.5 : 1.25
}

const stressRatio = ({ ratio }: PressureTest): number => Math.min(6.5, Math.max(1, num(ratio) || 1))

/** None without a design pressure. `day` is that of the test. */
export function testPressure(test: PressureTest, day: Day = ''): TestRequirement | undefined {
  const { code = 'B31.3', type = '', design } = test
  const pressure = psig(design) ?? 0
  const rule = RULES.find(rule => (!rule.code || rule.code === code) && (!rule.type || rule.type.test(type.trim())))
  if (pressure <= 0 || !rule) return undefined
  const factor = rule.factor(test, day)
  // 1.1 × 150 is 165, though the computer makes it a trace more.
  const least = Number((factor * pressure).toFixed(6))
  return { pressure: Math.ceil(least), least, holdMin: rule.holdMin, ref: rule.ref(test, factor), note: rule.note }
}
