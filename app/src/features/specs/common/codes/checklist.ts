// What the governing codes ask for, clause by clause, and which of it the client's specification addresses.
import type { KeyValues } from '../records.ts'
import type { SpecInForce } from './in-force.ts'
import { label } from './library.ts'
import type { CodeLibrary, Provision } from './records.ts'

/**
 * One clause as the checklist shows it: fields copied from the provision, its label from the
 * library, and whether at least one specification deals with its topic.
 */
export interface CheckItem extends Pick<Provision, 'id' | 'code' | 'clause' | 'title' | 'summary' | 'verified'> {
  label: string
  /** A specification addresses the subject. */
  specCovers: boolean
}

/** By the subject: the value that a specification sets, or the words of a requirement on it. */
const ADDRESSED: Readonly<Record<string, RegExp | ((values: KeyValues) => unknown)>> = {
  'nde-extent': ({ nde }) => nde.length,
  // Functions answer the value itself, which counts by its truth: null, zero or an empty list
  // means not addressed. The patterns are tried on the requirement texts instead.
  continuity: ({ continuityMonths }) => continuityMonths,
  'hydro-factor': ({ hydro }) => hydro.factor,
  'hydro-hold': ({ hydro }) => hydro.holdMinutes,
  'records-years': ({ retentionYears }) => retentionYears,
  'pneu-factor': /pneumatic/i,
  pwht: /PWHT|post-?weld heat/i,
  'nde-personnel': /SNT-TC-1A|CP-189|Level[ -](?:II|III|2|3)\b/i,
  inspector: /\binspectors?\b/i,
  progressive: /progressive|reject.*(?:further|additional|two)/i,
  acceptance: /accept(?:ance|able)|undercut/i,
  visual: /visual/i,
  'weld-qual': /\b(?:WPS|PQR|WPQ)\b|qualified/i,
  repair: /repair/i,
  procedures: /NDE procedure|written procedure/i,
  qms: /quality (?:system|management|manual|plan)|QMS|ISO\s*9001/i,
  lowhyd: /low.hydrogen|\bovens?\b/i,
  bolting: /\bbolt|torque|gasket/i,
}

/**
 * Keeps the order of the library and takes the provisions marked for checking whose code id is in
 * governing. Without governing codes the list is empty.
 */
export function checklist(
  library: CodeLibrary,
  specs: readonly SpecInForce[],
  governing: readonly string[],
): CheckItem[] {
  // Several clauses can share a topic, as the NDE extents of ASME B31.3 do, so the specifications
  // are searched once for each topic.
  const covered = new Map<string, boolean>()
  const covers = (topic: string) => {
    // Asks has, not the value, so that a false answer is remembered too.
    if (!covered.has(topic))
      covered.set(
        topic,
        specs.some(spec => addresses(spec, topic)),
      )
    return covered.get(topic)!
  }
  return library.provisions
    .filter(({ code, check }) => check && governing.includes(code))
    .map(provision => {
      const { id, code, clause, title, summary, verified, topic } = provision
      return { id, code, clause, title, summary, verified, label: label(library, provision), specCovers: covers(topic) }
    })
}

/**
 * A topic that ADDRESSED does not list, such as "other", counts as not addressed.
 */
function addresses({ values, reqs }: SpecInForce, topic: string): boolean {
  const by = ADDRESSED[topic]
  if (by instanceof RegExp) return reqs.some(({ text }) => by.test(text))
  return Boolean(by?.(values))
}
