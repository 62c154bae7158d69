// What a standard WPS of the AWS needs before it may be used under ASME IX, Article V.
import type { Problem } from './problems.ts'
import type { StandardWps, WpsDocRecord } from './records.ts'

/**
 * An entry applies when its `missing` returns something truthy, and the problems come out in the
 * order of this list. The two `demoResult` entries exclude each other: the first needs an empty
 * result, the second a result other than 'Accept'.
 */
const CHECKS: { field: keyof StandardWps; missing: (swps: StandardWps) => unknown; text: string }[] = [
  {
    field: 'designation',
    missing: ({ designation }) => !designation?.trim(),
    text: 'Enter the SWPS designation (for example B2.1-1-021).',
  },
  {
    field: 'listed',
    missing: ({ listed }) => !listed,
    text: 'Confirm this SWPS is one Section IX accepts for the edition you work to (QW-500 / Mandatory Appendix E).',
  },
  {
    field: 'accepted',
    missing: ({ accepted }) => !accepted,
    text: 'The organization accepts the SWPS by name, signature and date before use (QW-510).',
  },
  {
    field: 'demoResult',
    missing: ({ demoResult }) => !demoResult,
    text: 'Record the demonstration weld (QW-510): a test coupon welded exactly to this SWPS — every process in its sequence and a groove it allows — then tested. A production weld does not count.',
  },
  {
    field: 'demoResult',
    missing: ({ demoResult }) => demoResult && demoResult !== 'Accept',
    text: 'The demonstration weld was not acceptable — the SWPS cannot be used yet.',
  },
  {
    field: 'demoId',
    // Asked once the result is 'Accept', so an empty record is not also told to number a test that
    // it does not have yet.
    missing: ({ demoResult, demoId }) => demoResult === 'Accept' && !demoId?.trim(),
    text: 'Record the demonstration test number — it must appear on each SWPS used (QW-540).',
  },
]

export function swpsProblems(wps: WpsDocRecord): Problem[] {
  // A record without `swps` is checked as an empty one: designation, listed, accepted and
  // demoResult are reported, demoId is not.
  const swps = wps.swps ?? {}
  const problems: Problem[] = CHECKS.filter(({ missing }) => missing(swps)).map(({ field, text }) => ({
    text,
    field: `swps.${field}`,
  }))
  // Stops at the first blank in the order of RANGES, so four blanks give one problem, placed at
  // thkMin. RANGES is declared further down, which works because it is read when the function is
  // called, after the module has loaded.
  const missing = RANGES.find(field => !wps[field]?.trim())
  if (missing) problems.push({ text: 'Copy thickness, diameter and positions from the SWPS.', field: missing })
  if (wps.toughness) {
    problems.push({
      text: 'Toughness required: SWPSs generally do not address notch toughness — confirm the SWPS covers it, or qualify a WPS with a PQR.',
    })
  }
  return problems
}

/** What the weld log checks, and only the SWPS itself can tell. */
const RANGES = ['thkMin', 'thkMax', 'diameter', 'positions'] as const
