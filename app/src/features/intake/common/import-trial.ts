// What an import would make of the records. It is tried on copies, so that the user sees every value that it
// replaces before anything is stored.
import { diffRecord, type Patch, type Rec } from '../../../base/kernel/common/changes.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { inParts, type Steps } from '../../../base/kernel/common/steps.ts'
import type { ContinuityEntry, ExamEntry, WelderRecord, WeldRecord, WpsRecord } from '../../welding/common/records.ts'
import { examText } from '../../welding/common/results.ts'
import type { ImportedRow, ImportResult } from './weld-rows.ts'

/** The lists that imports write to. */
interface ImportRecords {
  welds: WeldRecord[]
  wps: WpsRecord[]
  welders: WelderRecord[]
  continuity: ContinuityEntry[]
}

export interface ImportTarget extends ImportRecords {
  project: Project
  newId: () => string
  /** Of a weld log: it empties and overrules results on record. */
  isLastWord?: boolean
  /** Of a weld log: what looks like another weld under an old number is one. */
  areOthers?: boolean
}

const LISTS = ['welds', 'wps', 'welders', 'continuity'] as const

export interface Trial extends ImportResult {
  changes: Patch[]
  lines: ImportLine[]
}

/** A weld, a WPS, one process of a welder or a day on which he used it, whose values the import changes. */
export interface ImportLine {
  id: string
  /** Id of the record that it belongs to. */
  record: string
  include: boolean
  /** Nothing when it is new. */
  before?: Texts
  after: Texts
  /** The fields that differ. */
  differs: readonly string[]
  /** Cells whose text is no value of their field. */
  unread: ImportedRow
  /** The log may mean another weld: it is ticked by the user alone. */
  isUnsure: boolean
}

type Texts = Readonly<Record<string, string>>

/** `shown` are the fields that the user is told of, by their keys. */
export function* tryImport(
  apply: (target: ImportTarget) => Steps<ImportResult>,
  { project, newId, ...records }: ImportTarget,
  shown: readonly string[],
): Steps<Trial> {
  const copies: ImportRecords = { welds: [], wps: [], welders: [], continuity: [] }
  for (const list of LISTS)
    for (const part of inParts<object>(records[list])) {
      ;(copies[list] as object[]).push(...part.map(record => ({ ...record })))
      yield
    }
  const result = yield* apply({ project, newId, ...copies })
  const changes: Patch[] = []
  const lines: ImportLine[] = []
  for (const list of LISTS)
    for (const [at, after] of copies[list].entries()) {
      if (at % 100 === 0) yield
      const before = records[list][at]
      const change = diffRecord(list, before as Rec | undefined, after as object as Rec)
      if (change) changes.push(change)
      const unread = result.unread?.get(after.id) ?? {}
      if (change || Object.keys(unread).length > 0) {
        const isUnsure = result.unsure?.has(after.id) ?? false
        lines.push(...linesOf({ list, before, after, unread, shown, isUnsure }))
      }
    }
  return { ...result, changes, lines }
}

interface Tried {
  list: string
  before: object | undefined
  after: { id: string }
  unread: ImportedRow
  shown: readonly string[]
  isUnsure: boolean
}

function linesOf({ list, before, after, unread, shown, isUnsure }: Tried): ImportLine[] {
  const stood = before ? partsOf(list, before) : []
  return partsOf(list, after).flatMap((part, at) => {
    const [was, is] = [stood[at] && textsOf(stood[at], shown), textsOf(part, shown)]
    const differs = shown.filter(key => (was?.[key] ?? '') !== is[key])
    if (differs.length === 0 && Object.keys(unread).length === 0) return []
    const line = { id: `${after.id}-${at}`, record: after.id, before: was, after: is }
    return { ...line, differs, unread, isUnsure, include: !isUnsure }
  })
}

/** A welder's qualifications are lines of their own. */
const partsOf = (list: string, record: object): object[] =>
  list === 'welders' ? (record as WelderRecord).quals.map(qual => ({ ...record, ...qual })) : [record]

const textsOf = (values: object, shown: readonly string[]): Texts =>
  Object.fromEntries(shown.map(key => [key, textOf((values as Record<string, unknown>)[key])]))

function textOf(value: unknown): string {
  if (Array.isArray(value)) return (value as ExamEntry[]).map(examText).join('; ')
  return value === true ? 'Yes' : value ? String(value) : ''
}
