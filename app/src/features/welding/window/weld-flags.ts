// The QC checks of the open project's welds, with what they found last.
import { today } from '../../../base/kernel/common/days.ts'
import type { QcFlag } from '../../../base/kernel/common/records.ts'
import type { Steps } from '../../../base/kernel/common/steps.ts'
import { takeIn, whenChanged } from '../../../base/kernel/window/changes.ts'
import { db, replaceDb } from '../../../base/kernel/window/database.ts'
import { EXT } from '../../../base/kernel/window/registry.ts'
import { extendable } from '../../../base/page/extendable.ts'
import type { Concession } from '../common/checks.ts'
import { type CheckedRecords, evaluateInSteps } from '../common/evaluate.ts'
import type { ExamEntry, WeldRecord } from '../common/records.ts'

/** The register of NCRs knows it. */
export const concession = extendable<Concession>(() => undefined)

/** For a reject on paper: " (accepted as it is under NCR-1)". */
export function underConcession(weld: WeldRecord, exam: ExamEntry): string {
  const ncr = exam.result === 'Reject' && concession(weld, exam)
  return ncr ? ` (accepted as it is under ${ncr})` : ''
}

const NONE: readonly QcFlag[] = []
const found = new Map<string, readonly QcFlag[]>()

/** The quality figures count them. */
export const weldFlags = (): readonly QcFlag[] => found.get(db.currentProjectId) ?? NONE

/** What the welds are checked against. */
const REGISTERS: readonly string[] = ['projects', 'wps', 'welders', 'continuity'] satisfies (keyof CheckedRecords)[]

/** Welds in which nothing was found. Few changes concern them, so a saved weld has its flags in half the time. */
let sound = { of: '', welds: new Set<string>() }

const forgetSound = (): void => {
  sound = { of: '', welds: new Set() }
}

function* checkWelds(): Steps<QcFlag[]> {
  const project = db.currentProjectId
  const of = `${project} ${today()}`
  if (sound.of !== of) sound = { of, welds: new Set() }
  const flags = yield* evaluateInSteps(db, project, today(), sound.welds, concession)
  found.set(project, flags)
  return flags
}

export function installWeldFlags(): void {
  EXT.flags.push(checkWelds)
  whenChanged.extend(next => changes => {
    if (changes.some(({ c }) => REGISTERS.includes(c))) forgetSound()
    for (const { id } of changes) sound.welds.delete(id)
    next(changes)
  })
  takeIn.extend(next => (...arrived) => {
    forgetSound()
    next(...arrived)
  })
  replaceDb.extend(next => (...given) => {
    forgetSound()
    next(...given)
  })
}
