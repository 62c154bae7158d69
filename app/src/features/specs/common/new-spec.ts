// Takes a specification that was read into the project's records. A later upload of the same document replaces the
// current one, and keeps what the inspectors verified of requirements whose words did not change.
import type { Day } from '../../../base/kernel/common/records.ts'
import { isEarlier } from '../../../base/kernel/common/revisions.ts'
import type { CheckedRequirement, ParsedSpec, SpecRecord } from './records.ts'
import { specTag } from './spec-tag.ts'

interface NewSpec {
  id: string
  projectId: string
  file: string
  stored: string
  scans?: readonly number[]
  today: Day
  parsed: ParsedSpec
}

export function newSpec({ id, projectId, file, stored, scans = [], today, parsed }: NewSpec): SpecRecord {
  const { chars: _, reqs, ...read } = parsed
  const unverified = { status: 'Not verified', note: '', by: '', date: '' } as const
  const checked = reqs.map((req): CheckedRequirement => ({ ...req, ...unverified }))
  const scanned = scans.length > 0 && { scans: [...scans] }
  return { id, projectId, file, stored, uploaded: today, ...read, ...scanned, reqs: checked, applied: '' }
}

/** The same revision of the same document, perhaps under another file name or as a scan. */
export function loadedBefore(spec: SpecRecord, specs: readonly SpecRecord[]): SpecRecord | undefined {
  const texts = new Set(spec.reqs.map(({ text }) => text))
  return specs.find(({ projectId, meta, reqs }) => {
    const isNamed = projectId === spec.projectId && meta.docNo === spec.meta.docNo && meta.rev === spec.meta.rev
    const shared = reqs.filter(({ text }) => texts.has(text)).length
    return isNamed && shared > 0 && shared >= MOSTLY * Math.max(reqs.length, texts.size)
  })
}

const MOSTLY = 0.8

/** Answers what to tell the user; nothing when no current specification has the number. */
export function replaceEarlier(spec: SpecRecord, specs: readonly SpecRecord[], today: Day): string | undefined {
  const { docNo } = spec.meta
  const earlier = specs.find(
    other =>
      docNo && other !== spec && other.projectId === spec.projectId && !other.superseded && other.meta.docNo === docNo,
  )
  if (!earlier) return undefined
  if (isEarlier(spec.meta.rev, earlier.meta.rev)) {
    spec.superseded = today
    return `${specTag(spec)} is filed as superseded: ${specTag(earlier)} is the current revision`
  }
  const verified = new Map(earlier.reqs.filter(isVerified).map(req => [req.text, req]))
  let carried = 0
  for (const req of spec.reqs) {
    const known = verified.get(req.text)
    if (!known) continue
    const { status, note, by, date } = known
    Object.assign(req, { status, note, by, date })
    carried++
  }
  earlier.superseded = today
  const kept = carried > 0 ? ` — ${carried} verified requirement(s) carried over` : ''
  return `${specTag(spec)} replaces ${specTag(earlier)}${kept}`
}

export const isVerified = ({ status }: Pick<CheckedRequirement, 'status'>): boolean => status !== 'Not verified'

/** When a current specification goes, the newest of the same number holds again. */
export function reinstateEarlier(gone: SpecRecord, specs: readonly SpecRecord[]): SpecRecord | undefined {
  if (gone.superseded || !gone.meta.docNo) return undefined
  const newest = specs
    .filter(other => other !== gone && other.projectId === gone.projectId && other.meta.docNo === gone.meta.docNo)
    .reduce<SpecRecord | undefined>(
      (last, other) => (last && isEarlier(other.meta.rev, last.meta.rev) ? last : other),
      undefined,
    )
  delete newest?.superseded
  return newest
}
