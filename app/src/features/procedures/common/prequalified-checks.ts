// The limits within which AWS D1.1, Clause 5, takes a WPS as qualified without a test.

import {
  D11_MATCHING,
  D11_PREQ_PROCS,
  d11Category,
  d11Group,
  d11Preheat,
  fillerStrength,
  isLowHydrogen,
  type SteelGroup,
} from '../../../trade/d11-steels.ts'
import { inches } from '../../../trade/lengths.ts'
import { fahrenheit, fmtIn } from '../../../trade/measures.ts'
import { steelOf } from '../../../trade/steels.ts'
import { found, type Problem } from './problems.ts'
import { isShortCircuit } from './process-rows.ts'
import type { ProcessRow, WpsDocRecord } from './records.ts'

/**
 * Gathers findings on both base metals, the process rows, the progression and the joint detail;
 * `found` drops the checks that gave nothing. A base metal is reported only once its specification
 * is typed. Rows without a process are skipped but still counted, so `processes.2` points at the
 * third row of the table.
 */
export function d11PrequalProblems(wps: WpsDocRecord): Problem[] {
  const { progression, prequal } = wps
  const steels = steelsOf(wps)
  return found([
    steels.some(({ spec, group }) => spec && !group) && {
      text: 'A base metal is not in the built-in list of D1.1 prequalified steels (Table 5.3) — check it is listed, or qualify by test.',
      field: steels.find(({ spec, group }) => spec && !group)?.field,
    },
    ...wps.processes.flatMap((row, at) => (row.process ? processProblems(wps, row, at) : [])),
    /down/i.test(progression ?? '') && {
      text: 'Vertical downhill progression is not prequalified (D1.1 Clause 5) — use uphill or qualify by test.',
      field: 'progression',
    },
    !prequal?.joint?.trim() && {
      text: 'Name the prequalified joint detail (Figure 5.1 / 5.2 designation, for example B-U2a or TC-U4a).',
      field: 'prequal.joint',
    },
  ])
}

/** Inches; for an unlimited thickness one that stands in the last column of the tables. */
export function greatestThickness({ thkMax }: WpsDocRecord): number | undefined {
  const thickness = inches(thkMax)
  // Only Infinity is replaced; a thickness that cannot be read stays undefined, and
  // `preheatNeeded` then gives no answer.
  return thickness === Infinity ? 3 : thickness
}

/**
 * Both blocks are returned even when empty, each with the path of its field, so that a finding can
 * point at the metal that causes it.
 */
function steelsOf(wps: WpsDocRecord) {
  const thickness = greatestThickness(wps)
  return (['base1', 'base2'] as const).map(block => {
    const spec = wps[block]?.spec?.trim()
    const metal = steelOf(spec)
    return { field: `${block}.spec`, spec, metal, group: d11Group(metal, thickness) }
  })
}

const GROUPS: SteelGroup[] = ['IV', 'III', 'II', 'I']

function processProblems(wps: WpsDocRecord, row: ProcessRow, at: number): Problem[] {
  const { process, filler = '' } = row
  const steels = steelsOf(wps)
  const top = GROUPS.find(group => steels.some(steel => steel.group === group))
  // Without a group for either metal, `top` and `matching` are undefined, and the two checks that
  // rest on them fall away.
  const matching = top && D11_MATCHING[top]
  const preheat = preheatNeeded(wps, row)
  const used = fahrenheit(wps.preheat)
  const field = `processes.${at}`
  // A blank filler is not called under-matching, but one of unknown strength counts as 0 and is.
  return found([
    !D11_PREQ_PROCS.includes(process) && {
      text: `${process} is not a prequalified process in D1.1 — qualify it by test.`,
      field: `${field}.process`,
    },
    isShortCircuit(row) && {
      text: 'GMAW short-circuit transfer is not prequalified for plate and nontubular work (D1.1 Clause 5) — qualify by test.',
      field: `${field}.transfer`,
    },
    matching !== undefined &&
      filler.trim() !== '' &&
      (fillerStrength(filler) ?? 0) < matching.strength && {
        text: `${process} filler ${filler} is under-matching for Group ${top} steel (Table 5.4 matching filler: ${matching.text}).`,
        field: `${field}.filler`,
      },
    top !== undefined &&
      top !== 'I' &&
      !isLowHydrogen(process, filler) && {
        text: `SMAW on Group ${top} steel needs a low-hydrogen electrode (Table 5.4).`,
        field: `${field}.filler`,
      },
    preheat !== undefined &&
      used !== undefined &&
      used < preheat.least && {
        text: `Minimum preheat ${used}°F is below Table 5.8 (${preheat.least}°F for ${preheat.thickness}, Category ${preheat.category}).`,
        field: 'preheat',
      },
  ])
}

/** Table 5.8: of two steels the one that needs more decides. */
export function preheatNeeded(wps: WpsDocRecord, { process, filler }: ProcessRow) {
  const thickness = greatestThickness(wps)
  if (thickness === undefined) return undefined
  const needs = steelsOf(wps).flatMap(({ metal }) => {
    // Process and filler go into the category, so the rows of one WPS can need different preheats.
    // A metal without a category or a least value drops out.
    const category = d11Category(metal, thickness, process, filler)
    const least = d11Preheat(category, thickness)
    return category && least !== undefined ? { category, least } : []
  })
  // Highest need first: of 50°F and 150°F the 150°F is kept. With no needs at all `most` is
  // undefined, and so is the result.
  const [most] = needs.sort((a, b) => b.least - a.least)
  // Unlimited arrives here as 3, hence the words instead of a size.
  return most && { ...most, thickness: thickness >= 3 ? 'over 2-1/2"' : fmtIn(thickness) }
}
