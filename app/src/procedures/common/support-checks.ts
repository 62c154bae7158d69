// Whether a WPS stays inside what its PQRs support. Each PQR speaks for its own processes and heat treatment;
// those alike add up.
import { type PNoPair, pairCovered } from '../../welding/common/p-numbers.ts'
import { nameKey, r3 } from '../../welding/common/typed-values.ts'
import { apiMaterialGroup } from './api-ranges.ts'
import { codeOf } from './codes.ts'
import { fahrenheit, fmtIn, inches } from './measures.ts'
import { lowerYield, type PqrRanges, wpsFromPqr } from './pqr-ranges.ts'
import { found, type Problem } from './problems.ts'
import { aNoOf, apiFiller, fNoOf, processNames } from './process-rows.ts'
import type { BaseMetalBlock, PqrRecord, ProcessRow, WpsDocRecord } from './records.ts'

/**
 * Pairs a PQR with the ranges that wpsFromPqr works out for it, so that they are derived once for
 * a run of the checks and the record stays at hand for its processes, metals and PWHT.
 */
interface Support {
  pqr: PqrRecord
  ranges: PqrRanges
}

/**
 * Collects the findings of the separate checks, where a check that passes stands in the list as
 * false. The early return matters to the rest, which takes it that there is at least one PQR.
 */
export function supportProblems(wps: WpsDocRecord, pqrs: PqrRecord[]): Problem[] {
  if (pqrs.length === 0) return [{ text: 'No supporting PQR selected.', field: 'pqrIds' }]
  const supports = pqrs.map(pqr => ({ pqr, ranges: wpsFromPqr(pqr).ranges }))
  const processes = [...new Set(processNames(wps.processes))]
  // One group of PQRs for each distinct process of the WPS. A process that no PQR was welded with
  // is dropped here, since rowProblems reports it on its own row.
  const groups = processes.map(process => speakingFor(process, wps, supports)).filter(group => group.length > 0)
  // With no group at all, Math.max and Math.min over nothing would give -Infinity and Infinity,
  // and any thickness would pass; the PWHT check would pass as well. So the PQRs together stand in
  // as one group.
  if (groups.length === 0) groups.push(supports)
  const code = codeOf(wps).id
  return found([
    ...thicknessProblems(wps, groups),
    code === 'asme' && pairProblem(wps, pqrs),
    code === 'api1104' && strengthProblem(wps, pqrs),
    ...wps.processes.flatMap((row, at) =>
      row.process ? rowProblems(wps, row, `processes.${at}`, speakingFor(row.process, wps, supports)) : [],
    ),
    preheatProblem(wps, groups),
    !groups.every(group => group.some(isTreatedAs(wps))) && {
      text: 'PWHT differs from the PQR — an essential variable (QW-407.1).',
      field: 'pwht',
    },
    code === 'api1104' &&
      !pqrs.some(pqr => nameKey(pqr.progression) === nameKey(wps.progression)) && {
        text: 'Direction of welding differs from the PQR — an essential variable.',
        field: 'progression',
      },
  ])
}

/**
 * Finds the PQRs welded with a process, those with the heat treatment of the WPS before others. An
 * empty result means that none of them used the process.
 */
function speakingFor(process: string, wps: WpsDocRecord, supports: Support[]): Support[] {
  const welded = supports.filter(({ pqr }) => processNames(pqr.processes).includes(process))
  const alike = welded.filter(isTreatedAs(wps))
  // Another heat treatment is a finding of its own, and need not show as a wrong thickness as well.
  return alike.length > 0 ? alike : welded
}

/**
 * Takes the WPS first and the support second, so that the result can be handed straight to filter
 * and some.
 */
const isTreatedAs =
  (wps: WpsDocRecord) =>
  ({ pqr }: Support): boolean =>
    treatment(pqr.pwht) === treatment(wps.pwht)

/**
 * A PWHT with an empty key counts as NONE, so two papers that leave the field blank agree.
 */
const treatment = (pwht: string | undefined): string => nameKey(pwht) || 'NONE'

/**
 * Each process must hold over the whole thickness range, so the highest minimum and the lowest
 * maximum decide: 0.0625 to 0.5 for one process and 0.1875 to 0.75 for another leave 0.1875 to
 * 0.5. An end that is not typed or cannot be read gives no finding here.
 */
function thicknessProblems(wps: WpsDocRecord, groups: Support[][]): (Problem | false)[] {
  const [min, max] = [inches(wps.thkMin), inches(wps.thkMax)]
  const spans = groups.map(group => spanAround([min, max], joined(group)))
  const least = Math.max(...spans.map(span => span.min))
  const most = Math.min(...spans.map(span => span.max))
  return [
    min !== undefined &&
      r3(min) < least && {
        text: `Minimum thickness ${fmtIn(min)} is below what the PQR supports (${fmtIn(least)}).`,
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
 * In inches, with both ends belonging to the span; a max of Infinity means no upper limit.
 */
interface Span {
  min: number
  max: number
}

/** Ranges that touch are one; with impact tests there can be gaps between them. */
function joined(supports: Support[]): Span[] {
  // Makes new objects, so that widening a span below leaves the ranges of the PQR as they were. A
  // missing min counts as 0 and a missing max as no limit, while a PQR without base ranges adds
  // nothing.
  const ranges = supports.flatMap(({ ranges: { base } }) =>
    base ? { min: base.min ?? 0, max: base.max ?? Infinity } : [],
  )
  const spans: Span[] = []
  // Sorted by their start, so a range can touch no span but the last one.
  for (const range of ranges.sort((a, b) => a.min - b.min)) {
    const last = spans.at(-1)
    // A start up to 0.001 past the end still touches: after 0.5, a range from 0.501 goes on with
    // the span and one from 0.502 opens another. Math.max keeps the longer end when a range lies
    // wholly inside the span.
    if (last && range.min <= r3(last.max + 0.001)) last.max = Math.max(last.max, range.max)
    else spans.push(range)
  }
  return spans
}

/** The span in which the WPS starts or ends, or else all of them; a PQR without a coupon thickness supports none. */
function spanAround(ends: (number | undefined)[], spans: Span[]): Span {
  // One end inside is enough. With spans 0.1 to 0.3 and 0.5 to 1, a WPS for 0.2 to 0.6 is held
  // against the first, so its maximum is reported against 0.3 and the gap is not passed over.
  const holds = ({ min, max }: Span) => ends.some(end => end !== undefined && min <= r3(end) && r3(end) <= max)
  return spans.find(holds) ?? { min: spans[0]?.min ?? 0, max: spans.at(-1)?.max ?? 0 }
}

function pairProblem(wps: WpsDocRecord, pqrs: PqrRecord[]): Problem | false {
  const pair = pairOfMetals(wps)
  // A pair with a metal still unnamed is not judged. One PQR that covers the pair is enough.
  if (!pair.every(Boolean) || pqrs.some(pqr => pairCovered(pairOfMetals(pqr), pair))) return false
  const names = pair.map(metal => (/^\d/.test(metal) ? `P-No ${metal}` : metal))
  return { text: `${names.join(' to ')} is not covered by the selected PQRs (QW-424.1).`, field: 'base1.p' }
}

/** A metal without a P-No stands for itself alone. */
function pairOfMetals({ base1, base2 }: Pick<WpsDocRecord, 'base1' | 'base2'>): PNoPair {
  // The P-No goes before the specification, which serves as the key where no P-No is given.
  const metal = (block: BaseMetalBlock | undefined) => nameKey(block?.p) || nameKey(block?.spec)
  return [metal(base1), metal(base2)]
}

/**
 * Compares the strength groups of the weaker metal on either side. It gives no finding when the
 * WPS or all the PQRs have no group, as there is nothing to compare.
 */
function strengthProblem(wps: WpsDocRecord, pqrs: PqrRecord[]): Problem | false {
  const group = apiMaterialGroup(lowerYield(wps))
  const tested = pqrs.map(pqr => apiMaterialGroup(lowerYield(pqr))).filter(Boolean)
  if (!group || tested.length === 0 || tested.includes(group)) return false
  return {
    text: `The base metal (${group}) differs from the PQR (${tested.join(', ')}) — an essential variable (API 1104 5.4.2.2).`,
    field: 'base1.spec',
  }
}

/** What must be alike in the fillers of WPS and PQR. */
const FILLER_VARIABLES = [
  { codes: ['asme', 'd11'], name: 'F-No ', of: fNoOf, clause: 'QW-404.4' },
  { codes: ['asme'], name: 'A-No ', of: aNoOf, clause: 'QW-404.5' },
  { codes: ['api1104'], name: '', of: apiFiller, clause: 'API 1104 5.4.2.6' },
]

function rowProblems(wps: WpsDocRecord, row: ProcessRow, field: string, supports: Support[]): (Problem | false)[] {
  const { process } = row
  // Without a PQR for the process there is nothing to compare fillers or deposit with, so this one
  // finding stands for the row.
  if (supports.length === 0) {
    return [{ text: `${process} is not qualified by the selected PQR.`, field: `${field}.process` }]
  }
  const tested = supports.flatMap(({ pqr }) => pqr.processes).filter(other => other.process === process)
  const variables = FILLER_VARIABLES.filter(({ codes }) => codes.includes(codeOf(wps).id))
  return [
    ...variables.map(({ name, of, clause }) => {
      // A filler whose number is not known gives an empty string and is not judged. One tested row
      // with the same number is enough to pass.
      const used = of(row)
      const known = [...new Set(tested.map(of))]
      return (
        used !== '' &&
        !known.includes(used) && {
          text: `${process} filler ${name}${used} differs from the PQR (${name}${known.join(', ') || '—'}) — an essential variable (${clause}).`,
          field: `${field}.filler`,
        }
      )
    }),
    depositProblem(row, `${field}.deposit`, supports),
  ]
}

function depositProblem(row: ProcessRow, field: string, supports: Support[]): Problem | false {
  const deposit = inches(row.deposit)
  const limits = supports
    .flatMap(({ ranges }) => ranges.deposit ?? [])
    .filter(({ row: tested }) => tested.process === row.process)
  // Limits from rows with the same F-No go first; if there are none, those of the process as a
  // whole are used, so that the deposit is still checked.
  const alike = limits.filter(({ row: tested }) => fNoOf(tested) === fNoOf(row))
  // The largest single limit counts, not their sum, and a limit without a max counts as 0. Without
  // limits this is -Infinity, which is why the next line tests their number before it compares.
  const most = Math.max(...(alike.length > 0 ? alike : limits).map(({ max = 0 }) => max))
  if (deposit === undefined || limits.length === 0 || r3(deposit) <= most) return false
  return { text: `${row.process} deposit ${fmtIn(deposit)} is more than the PQR supports (${fmtIn(most)}).`, field }
}

/** The least that any PQR of a process allows holds for it; of several processes the strictest decides. */
function preheatProblem(wps: WpsDocRecord, groups: Support[][]): Problem | false {
  const preheat = fahrenheit(wps.preheat)
  // A PQR without a minimum counts as Infinity and so does not lower the least of its group; a
  // group of such PQRs is dropped by the next line. With 50 and 200 for one process and 150 for
  // another, the limits are 50 and 150, and 150 decides.
  const limits = groups.map(group => Math.min(...group.map(({ ranges }) => ranges.preheatMin ?? Infinity)))
  const least = Math.max(...limits.filter(Number.isFinite))
  if (preheat === undefined || preheat >= least) return false
  return {
    text: `Minimum preheat ${preheat}°F is below what the PQR supports (${least}°F).`,
    field: 'preheat',
  }
}
