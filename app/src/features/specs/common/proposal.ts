// A change of the project that a client's specification proposes. The user ticks those that are to be made.
import type { JointRuleRow } from '../../welding/common/records.ts'
import type { PlanLines } from './plan-block.ts'
import type { KeyValues, SpecMeta, SpecRequirement, ValueKey } from './records.ts'
import type { PlanSectionKey } from './text/categories.ts'

export interface ReadSpec {
  file: string
  meta: Pick<SpecMeta, 'docNo' | 'rev'>
  values: KeyValues
  reqs: readonly Pick<SpecRequirement, 'text' | 'clause' | 'section' | 'cat'>[]
}

interface LineClassRule {
  lineClass: string
  pct: number
  method: string
  service?: string
}

/** What a change writes, by its kind. */
export type Change =
  | { kind: 'codes'; data: string[] }
  | { kind: 'nde-new' | 'nde'; key: string; data: LineClassRule }
  | { kind: 'nde-joint'; key: string; data: JointRuleRow }
  | { kind: 'continuity' | 'repair' | 'findingDays'; data: number }
  | { kind: 'cert'; key: string; data: { role: string; cert: string } }
  | { kind: 'plan'; key: PlanSectionKey; data: PlanLines & { section: PlanSectionKey } }

export type Proposal = Change & {
  /** The kind and its key: "nde:A1", "codes:". */
  id: string
  checked: boolean
  label: string
  from: string
  to: string
  clause?: string
  /** The words of that clause. */
  text?: string
  /** What it was read from, for a person to correct. */
  value?: ValueKey
  /** The project is less strict than the specification. */
  conflict?: boolean
  /** Raised to the code's minimum, it would change nothing. */
  noop?: boolean
}

type Shown = Pick<Proposal, 'label' | 'from' | 'to' | 'clause' | 'text' | 'value' | 'conflict'>

export const propose = (change: Change, shown: Shown): Proposal => ({
  id: `${change.kind}:${'key' in change ? change.key : ''}`,
  checked: true,
  ...change,
  ...shown,
})
