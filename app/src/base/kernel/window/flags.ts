// The QC flags of the open project. They are the costliest thing of a redraw, so they are worked
// out again only when the data, the open project or the day has changed; and in steps, between
// which whoever types on a large project goes first.
import { today } from '../common/days.ts'
import type { QcFlag, Severity } from '../common/records.ts'
import { mostSevereFirst } from '../common/severity.ts'
import { atOnce, type Steps } from '../common/steps.ts'
import { inWords } from '../common/text.ts'
import { db, inProject, revision } from './database.ts'
import { EXT } from './registry.ts'
import { finish, frameShown, workOn } from './steps.ts'

/** Most severe first. */
export let flags: QcFlag[] = []

let flagKey = ''
let byWeld = new Map<string, QcFlag[]>()
let work: Steps<void>

/** What each check found last, and in which project. */
let findings: QcFlag[][] = []
let checked = ''
/** A check found something else than before, and others still run. */
let hasNews = false

/** There may be more findings than the screen shows. */
export let isChecking = false

/** So long all checks may take together before the screen shows what the first of them found. */
const PATIENCE_MS = 40

/** What is late or has lapsed goes by the day. */
const currentKey = (): string => `${today()}|${db.currentProjectId}|${revision}`

/** Works the flags out anew when they are no longer those of the data. What takes longer calls `later` when done. */
export function refreshFlags(later: () => void): void {
  const key = currentKey()
  if (key === flagKey) return
  flagKey = key
  const steps = renewFlags()
  work = steps
  hasNews = false
  const started = performance.now()
  isChecking = !workOn(steps, undefined, () => hasNews && performance.now() - started > PATIENCE_MS)
  if (!isChecking) return
  // The screen is drawn in between.
  void frameShown()
    .then(() => finish(steps, () => work !== steps))
    .then(() => {
      if (work !== steps) return
      isChecking = false
      later()
    })
}

/** Works the flags out to the end, for whoever must not miss one, such as an export. */
export function allFlags(): QcFlag[] {
  refreshFlags(() => {})
  atOnce(work)
  return flags
}

/** The checks of the welds come first: on a large project their findings show before the others are done. */
function* renewFlags(): Steps<void> {
  if (checked !== db.currentProjectId) forgetFindings()
  for (const [at, check] of EXT.flags.entries()) {
    const found = yield* run(check)
    if (isSame(found, findings[at])) continue
    findings[at] = found
    flags = mostSevereFirst(findings.flat())
    byWeld = Map.groupBy(
      flags.filter(flag => flag.weldId),
      flag => flag.weldId as string,
    )
    hasNews = true
    yield
  }
}

/** They are of another project. */
function forgetFindings(): void {
  checked = db.currentProjectId
  findings = []
  flags = []
  byWeld = new Map()
}

const isSame = (found: readonly QcFlag[], before: readonly QcFlag[] = []): boolean =>
  found.length === before.length &&
  found.every(({ message, severity, weldId }, at) => {
    const other = before[at]!
    return message === other.message && severity === other.severity && weldId === other.weldId
  })

/** The findings of any project, without touching the screen or the open project's flags. */
export const findingsOf = (projectId: string): QcFlag[] =>
  inProject(projectId, () => mostSevereFirst(EXT.flags.flatMap(check => atOnce(run(check)))))

/** A check that fails, perhaps over a damaged record, is a finding itself, and keeps nobody from the others. */
function* run(check: (typeof EXT.flags)[number]): Steps<QcFlag[]> {
  try {
    const result = check()
    const found = Array.isArray(result) ? result : yield* result
    return found.map(flag => (flag.message.includes('(s)') ? { ...flag, message: inWords(flag.message) } : flag))
  } catch (failure) {
    reportError(failure)
    const message = `Not everything could be checked: ${(failure as Error).message}`
    return [{ severity: 'critical', category: 'Checks', message }]
  }
}

export const flagsFor = (weldId: string): QcFlag[] => byWeld.get(weldId) ?? []

const memo = new Map<string, { key: string; value: unknown }>()

/** A figure that changes only with the data, kept as long as the flags are. */
export function memoData<T>(name: string, make: () => T): T {
  const key = currentKey()
  const kept = memo.get(name)
  if (kept?.key === key) return kept.value as T
  const value = make()
  memo.set(name, { key, value })
  return value
}

/** The flags with the repeats of one problem folded into one line. */
export function grouped(all: QcFlag[] = flags): QcFlag[] {
  const lines: QcFlag[] = []
  const groups = new Map<string, { line: QcFlag; count: number }>()
  for (const flag of all) {
    const group = flag.group && groups.get(flag.group)
    if (group) {
      group.count++
      // It leads to the first of the welds, but speaks of all.
      if (flag.weldId !== group.line.weldId) delete group.line.weldNo
      continue
    }
    const line = { ...flag }
    lines.push(line)
    if (!flag.group) continue
    groups.set(flag.group, { line, count: 1 })
    if (flag.spansWelds) forgetWeld(line)
  }
  for (const { line, count } of groups.values()) {
    if (count === 1) continue
    line.message = inWords((line.groupMsg ?? line.message).replace('{n}', () => count.toLocaleString('en')))
    if (line.groupTo || line.view) {
      forgetWeld(line)
      delete line.opens
      Object.assign(line, line.groupTo)
    }
  }
  return lines
}

function forgetWeld(line: QcFlag): void {
  delete line.weldId
  delete line.weldNo
}

export function counts(list: QcFlag[] = grouped()): Record<Severity, number> {
  const found: Record<Severity, number> = { critical: 0, high: 0, medium: 0, info: 0 }
  for (const flag of list) found[flag.severity]++
  return found
}

/** Of a list that is sorted most severe first. */
export const worst = (list: QcFlag[]): Severity | undefined => list[0]?.severity
