// The requirement in force on each subject: the client's specification where it is at least as strict, or else the
// minimum of the governing codes.
import type { QcFlag } from '../../../../base/kernel/common/records.ts'
import { nameKey } from '../../../../base/kernel/common/text.ts'
import { continuityMonths } from '../../../welding/common/continuity.ts'
import { lineClassExtents } from '../applicable-extents.ts'
import { effectivePct, fluidService, isUnset } from '../nde-proposals.ts'
import type { ProjectToSetUp } from '../project-setup.ts'
import type { KeyValues, ParsedSpec } from '../records.ts'
import { label } from './library.ts'
import { type CodeLibrary, PROVISION_UNITS } from './records.ts'

/**
 * Compares, subject by subject, what the client specifications ask for with what the governing
 * codes set, and tells which value applies and whether the project meets it. inForce lists the
 * subjects, one for each line class and then the fixed ones, picks the strictest entry on either
 * side and lets the stricter side govern. Which direction is stricter comes from PROVISION_UNITS,
 * so one comparison serves percentages that should be high and months that should be low.
 * codeFlags then turns the rows where the project falls short of a code minimum into messages.
 */
export type InForceStatus = 'code' | 'spec-only' | 'equal' | 'spec' | 'spec-below'

export const STATUS_TEXT: Readonly<Record<InForceStatus, string>> = {
  code: 'The client spec is silent: the code minimum applies',
  'spec-only': 'The client spec applies: the governing codes set no value',
  equal: 'The client spec asks for the code minimum',
  spec: 'The client spec is stricter than the code and governs',
  'spec-below': 'The client spec is less strict than the code: the code minimum applies',
}

export interface InForce {
  topic: string
  item: string
  /** Whose extent of NDE it is. */
  lineClass?: string
  unit: string
  spec: { value: number; clause: string } | null
  code: { value: number; label: string } | null
  inForce: { value: number; source: string }
  /**
   * Null where the subject brings no project value, as with the hydrostatic factor; projectOk is
   * then true, so such a row raises no flag.
   */
  project: number | null
  projectOk: boolean
  status: InForceStatus
}

export type SpecInForce = Pick<ParsedSpec, 'values' | 'reqs'>

interface Subject {
  topic: string
  item: string
  lineClass?: string
  /** Fluid service, for the extent of NDE. */
  service?: string
  /**
   * Reads the subject from one specification. Undefined means that it is silent, while 0 is a
   * value and takes part in the comparison.
   */
  spec: (values: KeyValues) => { value: number | undefined; clause: string | undefined }
  project?: number
}

const SUBJECTS: readonly Subject[] = [
  {
    topic: 'continuity',
    item: 'Welder continuity',
    spec: ({ continuityMonths, at }) => ({ value: continuityMonths, clause: at.continuity }),
  },
  {
    topic: 'hydro-factor',
    item: 'Hydrostatic test pressure',
    spec: ({ hydro, at }) => ({ value: hydro.factor, clause: at.hydro }),
  },
  {
    topic: 'hydro-hold',
    item: 'Pressure test hold time',
    spec: ({ hydro, at }) => ({ value: hydro.holdMinutes, clause: at.hold }),
  },
  { topic: 'pneu-factor', item: 'Pneumatic test pressure', spec: () => ({ value: undefined, clause: '' }) },
  {
    topic: 'records-years',
    item: 'Records retention',
    spec: ({ retentionYears, at }) => ({ value: retentionYears, clause: at.retention }),
  },
]

export function inForce(
  library: CodeLibrary,
  project: ProjectToSetUp,
  specs: readonly SpecInForce[],
  governing: readonly string[],
): InForce[] {
  // SUBJECTS is shared by all calls, so the project's months go into a copy of the entry and not
  // into the constant.
  const subjects = SUBJECTS.map(subject =>
    subject.topic === 'continuity' ? { ...subject, project: continuityMonths(project) } : subject,
  )
  return [...lineClassSubjects(project, specs), ...subjects].flatMap(subject => {
    // A subject whose topic has no entry in PROVISION_UNITS would throw here: a new one needs its
    // unit and direction there first.
    const { unit, better } = PROVISION_UNITS[subject.topic]!
    const isStricter = (a: number, b: number) => (better === 'high' ? a > b : a < b)
    // Null for an empty list. On a tie the earlier entry stays, so the order of the specifications
    // or provisions decides whose clause is quoted.
    const strictest = <Entry extends { value: number }>(entries: readonly Entry[]): Entry | null =>
      entries.reduce<Entry | null>((best, entry) => (!best || isStricter(entry.value, best.value) ? entry : best), null)

    const spec = strictest(
      specs.flatMap(({ values }) => {
        const { value, clause = '' } = subject.spec(values)
        // A silent specification adds no entry, so it cannot weaken or outrank one that names a
        // value.
        return value === undefined ? [] : { value, clause }
      }),
    )
    const code = strictest(minimums(library, governing, subject))
    // The specification gives way only to a strictly stricter code. Continuity counts low as
    // stricter: with 3 months specified and 6 in the code, 3 governs; with 12 specified, the
    // code's 6 does; with 6 in both, the specification is named as the source.
    const governs = spec && !(code && isStricter(code.value, spec.value)) ? spec : code
    // Neither side has a value, so the subject gets no row.
    if (!governs) return []
    const { topic, item, lineClass, project: now = null } = subject
    const source = governs === spec ? `client spec${spec.clause && ` §${spec.clause}`}` : code!.label
    return {
      topic,
      item,
      lineClass,
      unit,
      spec,
      code,
      inForce: { value: governs.value, source },
      project: now,
      projectOk: now === null || !isStricter(governs.value, now),
      status: statusOf(spec?.value, code?.value, isStricter),
    }
  })
}

function statusOf(
  spec: number | undefined,
  code: number | undefined,
  isStricter: (a: number, b: number) => boolean,
): InForceStatus {
  if (spec === undefined) return 'code'
  if (code === undefined) return 'spec-only'
  // Equality goes first: isStricter is false for equal values, which would otherwise come out as
  // 'spec-below'.
  return spec === code ? 'equal' : isStricter(spec, code) ? 'spec' : 'spec-below'
}

const minimums = (library: CodeLibrary, governing: readonly string[], { topic, service = '' }: Subject) =>
  library.provisions.flatMap(provision => {
    const { code, value, topic: about, service: of = '' } = provision
    // The service must match exactly, with a missing one read as empty on both sides. An extent
    // set for one fluid service is therefore not applied to line classes of another.
    const isMeant = about === topic && of === service && governing.includes(code)
    // Provisions without a number state a requirement but have nothing to compare.
    return isMeant && value !== null ? { value, label: label(library, provision) } : []
  })

/** Those of the project rules, then those that only a specification names. */
function lineClassSubjects(project: ProjectToSetUp, specs: readonly SpecInForce[]): Subject[] {
  const rows = project.settings.lineClasses ?? []
  const extents = specs.flatMap(({ values }) => lineClassExtents(values.nde))
  const names = new Map<string, string>()
  for (const { lineClass } of [...rows, ...extents]) {
    const key = nameKey(lineClass)
    // Rows of the project come first, so their spelling of a name is kept when a specification
    // writes the same key differently. Blank names are skipped.
    if (key && !names.has(key)) names.set(key, lineClass.trim())
  }
  return Array.from(names, ([key, lineClass]) => {
    const isOfClass = (row: { lineClass: string }) => nameKey(row.lineClass) === key
    const row = rows.find(isOfClass)
    // A class that has no rule yet will be of the service that the specification names.
    const named = row && !isUnset(row) ? row.service : extents.filter(isOfClass).map(fluidService).find(Boolean)
    // The service picks the code minimum in minimums, so a class for which none is known is
    // compared with the provisions for 'Normal'.
    const service = named || 'Normal'
    return {
      topic: 'nde-extent',
      item: `Line class ${lineClass} (${service})`,
      lineClass,
      service,
      spec: ({ nde }: KeyValues) => {
        // Names are compared by key, as spelling may differ between project and specification.
        // Without a match both fields are undefined, and inForce treats this specification as
        // silent on the class.
        const extent = lineClassExtents(nde).find(({ lineClass }) => nameKey(lineClass) === key)
        return { value: extent?.pct, clause: extent?.clause }
      },
      project: effectivePct(project, lineClass).pct,
    }
  })
}

/** Where the code is stricter than project and specification; what a specification asks for is flagged with it. */
export const codeFlags = (rows: readonly InForce[]): Pick<QcFlag, 'severity' | 'message'>[] =>
  rows
    .filter(({ projectOk, status }) => !projectOk && (status === 'code' || status === 'spec-below'))
    .map(({ item, unit, project: now, inForce: { value, source } }) => ({
      severity: 'high',
      message: `${item} is set to ${withUnit(now!, unit)} but ${source} requires ${withUnit(value, unit)}`,
    }))

/**
 * Only a percent sign follows the number directly: "10%", but "6 months". A missing value becomes
 * a dash, while 0 is printed; the trim removes the blank left by an empty unit.
 */
export const withUnit = (value: number | null | undefined, unit: string): string =>
  value === null || value === undefined ? '—' : unit === '%' ? `${value}%` : `${value} ${unit}`.trim()
