// Whether a WPS stays inside what its PQRs support. Each PQR speaks for its own processes, metals and heat treatment;
// those alike add up.
import { nameKey } from '../../../base/kernel/common/text.ts'
import { heatTreatmentKind } from '../../../trade/heat-treatment-kinds.ts'
import { inches } from '../../../trade/lengths.ts'
import { fahrenheit, fmtIn } from '../../../trade/measures.ts'
import { r3 } from '../../../trade/typed-values.ts'
import { codeOf } from '../../../trade/welding-codes.ts'
import { metalProblem, metalsCovered } from './metal-checks.ts'
import { positionProblem } from './position-checks.ts'
import { wpsFromPqr } from './pqr-ranges.ts'
import { found, type Problem } from './problems.ts'
import { isWeldedAlike, processProblems, type Support } from './process-checks.ts'
import { processNames } from './process-rows.ts'
import type { PqrRecord, ProcessRow, WpsDocRecord } from './records.ts'

export function supportProblems(wps: WpsDocRecord, pqrs: PqrRecord[]): Problem[] {
  if (pqrs.length === 0) return [{ text: 'No supporting PQR selected.', field: 'pqrIds' }]
  const supports = pqrs.map(pqr => ({ pqr, ranges: wpsFromPqr(pqr).ranges }))
  const rows = wps.processes.filter(({ process }) => process)
  const groups = rows.map(row => speakingFor(row, wps, supports)).filter(group => group.length > 0)
  if (groups.length === 0) groups.push(supports)
  const code = codeOf(wps).id
  return found([
    ...thicknessProblems(wps, groups),
    metalProblem(wps, pqrs),
    ...wps.processes.flatMap((row, at) =>
      row.process ? processProblems(wps, row, `processes.${at}`, speakingFor(row, wps, supports)) : [],
    ),
    positionProblem(
      wps,
      groups.map(group => group.map(({ ranges }) => ranges.positions)),
    ),
    preheatProblem(wps, groups),
    !groups.every(group => group.some(isTreatedAs(wps))) && {
      text: `PWHT differs from the PQR — an essential variable${code === 'asme' ? ' (QW-407.1)' : ''}.`,
      field: 'pwht',
    },
    code === 'api1104' &&
      !pqrs.some(pqr => nameKey(pqr.progression) === nameKey(wps.progression)) && {
        text: 'Direction of welding differs from the PQR — an essential variable.',
        field: 'progression',
      },
  ])
}

/** The PQRs that made such a weld: of each essential variable those alike, as long as there are any. */
function speakingFor(row: ProcessRow, wps: WpsDocRecord, supports: Support[]): Support[] {
  const variables: ((support: Support) => unknown)[] = [
    ({ pqr }) => metalsCovered(pqr, wps),
    ({ pqr }) => pqr.processes.some(tested => isWeldedAlike(row, tested, wps)),
    isTreatedAs(wps),
    ({ pqr }) => pqr.toughness || !wps.toughness,
  ]
  return variables.reduce(
    (kept, isAlike) => {
      const alike = kept.filter(isAlike)
      // What no PQR has is a finding of its own, and need not show as a wrong thickness as well.
      return alike.length > 0 ? alike : kept
    },
    supports.filter(({ pqr }) => processNames(pqr.processes).includes(row.process)),
  )
}

const isTreatedAs =
  (wps: WpsDocRecord) =>
  ({ pqr }: Support): boolean =>
    heatTreatmentKind(pqr.pwht, pqr.base1.p) === heatTreatmentKind(wps.pwht, wps.base1?.p)

function thicknessProblems(wps: WpsDocRecord, groups: Support[][]): (Problem | false)[] {
  const [min, max] = [inches(wps.thkMin), inches(wps.thkMax)]
  const spans = groups.map(group => spanAround([min, max], joined(group)))
  const least = Math.max(...spans.map(span => span.min))
  const most = Math.min(...spans.filter((_, at) => !isRootOnly(at, groups, wps)).map(span => span.max))
  return [
    r3(min ?? 0) < least && {
      text: min
        ? `Minimum thickness ${fmtIn(min)} is below what the PQR supports (${fmtIn(least)}).`
        : `Enter the minimum thickness: the PQR supports ${fmtIn(least)} and over.`,
      field: 'thkMin',
    },
    max !== undefined &&
      r3(max) > most && {
        text: `Maximum thickness ${fmtIn(max)} is above what the PQR supports (${fmtIn(most)}).`,
        field: 'thkMax',
      },
  ]
}

/**
 * ASME IX, QW-200.4(b): the process of the root, tested on 1/2 in. or more, may be laid under another whose PQR allows
 * thicker metal.
 */
const isRootOnly = (at: number, groups: Support[][], wps: WpsDocRecord): boolean =>
  codeOf(wps).id === 'asme' &&
  at === 0 &&
  groups.length > 1 &&
  groups[0]!.some(({ pqr }) => (inches(pqr.coupon.thk) ?? 0) >= 1 / 2)

interface Span {
  min: number
  max: number
}

/** Ranges that touch are one; with impact tests there can be gaps between them. */
function joined(supports: Support[]): Span[] {
  const ranges = supports.flatMap(({ ranges: { base } }) =>
    base ? { min: base.min ?? 0, max: base.max ?? Infinity } : [],
  )
  const spans: Span[] = []
  for (const range of ranges.sort((a, b) => a.min - b.min)) {
    const last = spans.at(-1)
    if (last && range.min <= r3(last.max + 0.001)) last.max = Math.max(last.max, range.max)
    else spans.push(range)
  }
  return spans
}

/** The span in which the WPS starts or ends, or else all of them; a PQR without a coupon thickness supports none. */
function spanAround(ends: (number | undefined)[], spans: Span[]): Span {
  const holds = ({ min, max }: Span) => ends.some(end => end !== undefined && min <= r3(end) && r3(end) <= max)
  return spans.find(holds) ?? { min: spans[0]?.min ?? 0, max: spans.at(-1)?.max ?? 0 }
}

/** The least that any PQR of a process allows holds for it; of several processes the strictest decides. */
function preheatProblem(wps: WpsDocRecord, groups: Support[][]): Problem | false {
  const preheat = fahrenheit(wps.preheat)
  const limits = groups.map(group => Math.min(...group.map(({ ranges }) => ranges.preheatMin ?? Infinity)))
  const least = Math.max(...limits.filter(Number.isFinite))
  if ((preheat ?? FREEZING) >= least) return false
  return {
    text:
      preheat === undefined
        ? `Enter the minimum preheat: the PQR supports ${least}°F and over.`
        : `Minimum preheat ${preheat}°F is below what the PQR supports (${least}°F).`,
    field: 'preheat',
  }
}

/** °F: no metal is welded colder, whatever a WPS leaves out. */
const FREEZING = 32
