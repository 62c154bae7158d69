// The QC checks of the open project's welds, with what they found last.
import { today } from '../../kernel/common/days.ts'
import type { QcFlag } from '../../kernel/common/records.ts'
import type { Steps } from '../../kernel/common/steps.ts'
import { db } from '../../kernel/window/database.ts'
import { EXT } from '../../kernel/window/registry.ts'
import { evaluateInSteps } from '../common/evaluate.ts'

const NONE: readonly QcFlag[] = []
const found = new Map<string, readonly QcFlag[]>()

/** The quality figures count them. */
export const weldFlags = (): readonly QcFlag[] => found.get(db.currentProjectId) ?? NONE

function* checkWelds(): Steps<QcFlag[]> {
  const project = db.currentProjectId
  const flags = yield* evaluateInSteps(db, project, today())
  found.set(project, flags)
  return flags
}

export const installWeldFlags = (): void => void EXT.flags.push(checkWelds)
