// What a welder's performance test (WPQ) qualifies him for: one range for each process and F-No,
// since the code counts the deposits of each apart (ASME IX, QW-452.1(b)).

import { apiWelder } from '../../../trade/api-ranges.ts'
import type { Covered } from '../../../trade/asme-procedures.ts'
import { asmeWelderDeposit, asmeWelderDiameter, asmeWelderF, asmeWelderP } from '../../../trade/asme-welders.ts'
import { d11WelderDiameter, d11WelderRange } from '../../../trade/d11-ranges.ts'
import { inches } from '../../../trade/lengths.ts'
import { fmtIn } from '../../../trade/measures.ts'
import { ASME_POS, D11_POS, positionsFrom } from '../../../trade/positions.ts'
import { num } from '../../../trade/typed-values.ts'
import { type CodeId, codeOf } from '../../../trade/welding-codes.ts'
import { apiFiller, fNoOf, isShortCircuit } from './process-rows.ts'
import type { Coupon, ProcessRow, WpqRecord } from './records.ts'
import { REINFORCEMENT } from './typing-errors.ts'

/**
 * `process`, `filler`, `fNo`, `deposit` and `layers` tell what was welded; the rest comes from the
 * rule of the code. `p`, `gas` and `transfer` are set under ASME alone.
 */
interface WelderTestRange {
  process: string
  filler: string
  fNo: string
  /** As tested, in inches. */
  deposit?: number
  layers?: number
  /**
   * `min` and `max` stand beside the text so that limits can be compared as numbers; Infinity
   * means unlimited.
   */
  thickness?: Covered & { min?: number; max?: number }
  diameter?: Covered
  positions: Covered
  f: Covered & { list?: string[] }
  p?: Covered
  backing?: string
  progression?: string
  gas?: string
  transfer?: string
}

export function welderRanges(wpq: WpqRecord): WelderTestRange[] {
  // The code is looked up once for the whole test; the rule then runs for each group of rows that
  // `tested` returns.
  const rule = RULES[codeOf(wpq).id]
  return tested(wpq.processes).map(work => {
    const { row, deposit, layers } = work
    return { process: row.process, filler: row.filler ?? '', fNo: fNoOf(row), deposit, layers, ...rule(wpq, work) }
  })
}

/** All that the welder put in by one process with fillers of one F-No; GMAW short circuit counts apart (QW-409.2). */
interface Work {
  row: ProcessRow
  deposit?: number
  layers?: number
  /** The root without backing is backing itself to what is welded upon it. */
  isRoot: boolean
}

/**
 * Groups the rows by process, F-No and short circuit. A Map keeps the place of a key's first
 * entry, so the ranges follow the order in which the groups first appear, even when a later row
 * adds to an earlier group.
 */
function tested(rows: ProcessRow[]): Work[] {
  const works = new Map<string, Work>()
  for (const [at, row] of rows.entries()) {
    if (!row.process) continue
    const key = `${row.process} ${fNoOf(row)} ${isShortCircuit(row)}`
    const before = works.get(key)
    // The first row of a group stands for it, so its filler is the one shown. `isRoot` is also
    // settled by that first row: `??` keeps a false, and a later row cannot change it.
    works.set(key, {
      row: before?.row ?? row,
      deposit: sum(before?.deposit, inches(row.deposit)),
      layers: sum(before?.layers, num(row.layers)),
      isRoot: before?.isRoot ?? at === 0,
    })
  }
  return [...works.values()]
}

/**
 * Gives undefined just when neither side has a value, so "nothing typed" stays distinct from a
 * deposit of 0.
 */
const sum = (a: number | undefined, b: number | undefined) => (a === undefined ? b : a + (b ?? 0))

/** What is typed over a template's coupon may leave its deposit: none is thicker than the coupon that holds it. */
const heldBy = ({ thk }: Coupon, deposit: number | undefined): number | undefined => {
  // Without a coupon thickness the deposit passes unchanged. On 0.432 in. a deposit of 0.5 stays,
  // being within 0.557; on 0.394 in. a deposit of 1 is cut to 0.394, without the reinforcement.
  const T = inches(thk) ?? Infinity
  return deposit !== undefined && deposit > T + REINFORCEMENT ? T : deposit
}

type Rule = (wpq: WpqRecord, work: Work) => Omit<WelderTestRange, 'process' | 'filler' | 'fNo'>

/**
 * The rules are function declarations because this table uses them before they appear. The Record
 * type demands a rule for each CodeId.
 */
const RULES: Record<CodeId, Rule> = { asme: byAsme, d11: byD11, api1104: byApi }

function byAsme(wpq: WpqRecord, { row, deposit, layers, isRoot }: Work): ReturnType<Rule> {
  const { coupon, position, progression, backingGas } = wpq
  const open = isOpen(wpq, isRoot)
  // The capped deposit decides the limit, while the range still reports the deposit as typed.
  const most = asmeWelderDeposit(heldBy(coupon, deposit), layers, isShortCircuit(row))
  return {
    thickness: most && { ...most, text: upTo(most.max) },
    diameter: asmeWelderDiameter(inches(coupon.od), coupon.form, position),
    positions: { text: positionsFrom(ASME_POS, position), basis: 'QW-461.9' },
    f: asmeWelderF(fNoOf(row), !open),
    p: asmeWelderP(wpq.base?.p),
    backing: open ? 'With or without backing' : 'With backing only (QW-402.4)',
    progression: inWords(progression, 'Vertical downhill only (QW-405.3)', 'Vertical uphill only (QW-405.3)'),
    gas:
      row.process !== 'GTAW'
        ? undefined
        : backingGas === 'none'
          ? 'With or without inert gas backing'
          : 'Inert gas backing required (QW-408.8)',
    transfer: row.process === 'GMAW' && row.transfer ? `${row.transfer} transfer only (QW-409.2)` : undefined,
  }
}

function byD11(wpq: WpqRecord, { row, deposit, isRoot }: Work): ReturnType<Rule> {
  const { coupon, position, progression } = wpq
  const od = inches(coupon.od)
  // Without a deposit the coupon's thickness is used, unlike under ASME, where the undefined
  // deposit is passed on.
  const range = d11WelderRange(heldBy(coupon, deposit) ?? inches(coupon.thk), od, coupon.form)
  return {
    thickness: range && { ...range, text: `${fmtIn(range.min)} to ${fmtIn(range.max).toLowerCase()}` },
    diameter: d11WelderDiameter(od, coupon.form),
    positions: { text: positionsFrom(D11_POS, position), basis: 'D1.1 Table 6.10' },
    f: { text: `${row.filler ?? ''} (F-No ${fNoOf(row) || '—'})`.trim(), basis: 'D1.1 Table 6.12' },
    backing: isOpen(wpq, isRoot) ? 'With or without backing' : 'With backing only',
    progression: inWords(progression, 'Vertical downhill only', 'Vertical uphill only'),
  }
}

/**
 * Deposits and layers play no part here: the wall range comes from the coupon, so each group of
 * one test gets the same. Just the filler group differs by row.
 */
function byApi({ coupon, position, multiple, progression }: WpqRecord, { row }: Work): ReturnType<Rule> {
  const { od, wall, pos, basis } = apiWelder({ od: inches(coupon.od), wt: inches(coupon.thk), position, multiple })
  return {
    thickness: wall && { ...wall, basis },
    diameter: { text: od, basis },
    positions: { text: pos, basis: 'API 1104 6.2.2' },
    f: { text: apiFiller(row).replace('Group', 'Filler group'), basis: 'API 1104 6.2.2' },
    progression: inWords(progression, 'Downhill only', 'Uphill only'),
  }
}

const upTo = (max: number): string => (max === Infinity ? 'Unlimited' : `Up to ${fmtIn(max)}`)

/**
 * Both must hold: on a test without backing, a group that does not start with the first row still
 * counts as backed.
 */
const isOpen = ({ backing }: WpqRecord, isRoot: boolean) => backing === 'without' && isRoot

/**
 * Looks for "down" before "up", in any case. An empty or other text gives undefined, so no
 * restriction is stated.
 */
function inWords(progression: string | undefined, down: string, up: string): string | undefined {
  if (/down/i.test(progression ?? '')) return down
  return /up/i.test(progression ?? '') ? up : undefined
}
