// Reports often come before the rule that they follow: once a line class asks for "RT/UT", the ultrasonic examinations
// on record, until then additional ones, are those of its lots.
import { ofProject } from '../../../base/kernel/common/groups.ts'
import type { Project } from '../../../base/kernel/common/records.ts'
import { type Change, whenChanged } from '../../../base/kernel/window/changes.ts'
import { db } from '../../../base/kernel/window/database.ts'
import { persist } from '../../../base/kernel/window/saving.ts'
import { isMethodOf } from '../../../trade/nde-methods.ts'
import type { WeldingSettings, WeldRecord } from '../../welding/common/records.ts'
import { lotMethod, mergeExams } from '../common/nde-results.ts'

/**
 * A string, so that two states compare by value. The percentage of a line class is left out, and
 * changing it alone from 100 to 10 counts as no change of methods; reordering the classes does
 * count.
 */
const methodsIn = (project: { settings?: WeldingSettings } = {}): string => {
  const { defaultMethod, lineClasses, jointRules } = project.settings ?? {}
  return JSON.stringify([defaultMethod, lineClasses?.map(({ lineClass, method }) => [lineClass, method]), jointRules])
}

/**
 * A project without an earlier state, or a change that leaves the settings alone, passes by.
 */
const changesMethods = ({ c, set, before }: Change): boolean =>
  c === 'projects' && Boolean(set?.settings && before) && methodsIn(set) !== methodsIn(before)

function takeResults(project: Project): WeldRecord[] {
  // A weld that already has a lot result is left as it is. An examination without a result does
  // not count, whatever its method.
  const isWaiting = (weld: WeldRecord) =>
    !weld.ndeResult && weld.exams?.some(({ method, result }) => result && isMethodOf(lotMethod(project, weld), method))
  const welds = ofProject(db.welds, project.id).filter(isWaiting)
  // The empty list brings no new examination: those on record are merged again under the new
  // rules. The records are changed in place, and the same ones go to persist.
  for (const weld of welds) mergeExams(project, weld, [])
  return welds
}

export function installLotResults(): void {
  whenChanged.extend(next => changes => {
    next(changes)
    // A set, so a project changed twice in one batch is handled once. Saved welds are not changes
    // of "projects", so persisting them does not start this again.
    const changed = new Set(changes.filter(changesMethods).map(({ id }) => id))
    const welds = db.projects.filter(({ id }) => changed.has(id)).flatMap(takeResults)
    if (welds.length > 0) persist(welds)
  })
}
