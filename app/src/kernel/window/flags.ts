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
import { finish, workOn } from './steps.ts'

/** Most severe first. */
export let flags: QcFlag[] = []

let flagKey = ''
let byWeld = new Map<string, QcFlag[]>()
let work: Steps<void>

/** What is late or has lapsed goes by the day. */
const currentKey = (): string => `${today()}|${db.currentProjectId}|${revision}`

/** Works the flags out anew when they are no longer those of the data. What takes longer calls `later` when done. */
export function refreshFlags(later: () => void): void {
  const key = currentKey()
  if (key === flagKey) return
  flagKey = key
  const steps = renewFlags()
  work = steps
  if (workOn(steps)) return
  // Also when a check fails: the screens must go on.
  void finish(steps, () => work !== steps).finally(() => {
    if (work === steps) later()
  })
}

/** Works the flags out to the end, for whoever must not miss one, such as an export. */
export function allFlags(): QcFlag[] {
  refreshFlags(() => {})
  atOnce(work)
  return flags
}

function* renewFlags(): Steps<void> {
  const sorted = yield* evaluate()
  yield
  byWeld = Map.groupBy(
    sorted.filter(flag => flag.weldId),
    flag => flag.weldId as string,
  )
  flags = sorted
}

/** The findings of any project, without touching the screen or the open project's flags. */
export const findingsOf = (projectId: string): QcFlag[] => inProject(projectId, () => atOnce(evaluate()))

function* evaluate(): Steps<QcFlag[]> {
  const found: QcFlag[] = []
  for (const check of EXT.flags) {
    const result = check()
    for (const flag of Array.isArray(result) ? result : yield* result) {
      found.push(flag.message.includes('(s)') ? { ...flag, message: inWords(flag.message) } : flag)
    }
  }
  return mostSevereFirst(found)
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
    if (line.groupLot) {
      forgetWeld(line)
      line.lot = line.groupLot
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
