// Which NDE a weld needs: a method with the percentage of its lot, or none.
// The client's specification decides, as entered in the project rules: an exclusion on the
// weld itself comes first, then a rule for its joint type, then that of its line class.
import type { Project } from '../../../base/kernel/common/records.ts'
import { remember } from '../../../base/kernel/common/remember.ts'
import { nameKey } from '../../../base/kernel/common/text.ts'
import { methodTyped } from '../../../trade/nde-methods.ts'
import { percent } from '../../../trade/typed-values.ts'
import type { JointRuleRow, WeldRecord } from './records.ts'

export type NdeRule =
  | { excluded: true; source: 'weld' | 'joint'; reason: string; jointType?: string }
  | { excluded: false; source: 'joint' | 'line'; method: string; pct: number; jointType?: string }

/** A project that is missing counts as one without settings: the code's own defaults hold. */
export type WithSettings = Pick<Project, 'settings'> | undefined

type RuledWeld = Pick<WeldRecord, 'lineClass' | 'jointType' | 'ndeExcluded' | 'ndeExcludeReason'>

/** Joint types as weld logs write them: "Socket-weld", "Kehlnaht", "Weldolet". Anything else is a code of its own. */
const JOINT_ALIASES: [string, RegExp][] = [
  // An orbital machine makes butt welds.
  ['BW', /^(?!$)(?:BW|BUTT(?:WELD)?|GROOVE|CJP|STUMPF|CZOŁOWA)?(?:\(?ORBITAL\)?)?$/],
  ['SW', /^(?:SW|SOCK(?:ET)?|MUFFEN?)$/],
  ['FW', /^(?:FW|FILLET|KEHL|PACHWINOWA)$/],
  ['BR', /^(?:BR|BRANCH(?:CONNECTION)?|\w*OLET|[WST]OL|STUBIN)$/],
  ['SEAL', /^(?:SEAL|SEW)$/],
  [
    'ATT',
    /^(?:(?:PIPE)?(?:ATT|ATTACHMENT|SUPPORT|SHOE|SADDLE|GUIDE|STOPPER|CLIP|LUG)|(?:WEAR)?PAD|TRUNNION|STANCHION|DUMMY(?:LEG|SUPPORT)?)S?$/,
  ],
]

export function ndeRule(project: WithSettings, weld: RuledWeld): NdeRule {
  return weld.ndeExcluded ? excludedOnRecord(weld) : sharedRule(project, weld.lineClass, weld.jointType)
}

/** For a whole weld log: the welds of one line class and joint type share their rule. */
export function ndeRules(project: WithSettings): (weld: RuledWeld) => NdeRule {
  const rules = remember((lineClass: string | undefined) =>
    remember((jointType: string | undefined) => sharedRule(project, lineClass, jointType)),
  )
  return weld => (weld.ndeExcluded ? excludedOnRecord(weld) : rules(weld.lineClass)(weld.jointType))
}

const excludedOnRecord = (weld: RuledWeld): NdeRule => ({
  excluded: true,
  source: 'weld',
  reason: weld.ndeExcludeReason || 'Excluded on the weld record',
})

function sharedRule(project: WithSettings, lineClass: string | undefined, jointType: string | undefined): NdeRule {
  const base = lineRule(project, lineClass)
  const code = jointCode(jointType)
  const rule = jointRule(project?.settings?.jointRules ?? [], code, lineClass)
  switch (rule?.action) {
    case 'exclude': {
      const reason = `${code} joints excluded from NDE by project rule${rule.reason ? ` — ${rule.reason}` : ''}`
      return { excluded: true, source: 'joint', jointType: code, reason }
    }
    case 'method': {
      const { method, pct } = rule
      return {
        excluded: false,
        source: 'joint',
        jointType: code,
        method: method || base.method,
        pct: share(pct) ?? base.pct,
      }
    }
    default:
      return { excluded: false, source: 'line', ...base }
  }
}

/** A rule for the weld's own line class wins over one for every line class. */
function jointRule(rules: JointRuleRow[], code: string, lineClass: string | undefined): JointRuleRow | undefined {
  const ofJoint = rules.filter(rule => code && jointCode(rule.jointType) === code)
  return (
    ofJoint.find(rule => nameKey(rule.lineClass) && nameKey(rule.lineClass) === nameKey(lineClass)) ??
    ofJoint.find(rule => !nameKey(rule.lineClass))
  )
}

/** The rule of a line class; one without a row, or without a percentage of its own, follows the project's default. */
export function lineRule(project: WithSettings, lineClass: string | undefined): { method: string; pct: number } {
  const { lineClasses = [], defaultMethod, defaultPct } = project?.settings ?? {}
  const row = lineClasses.find(row => nameKey(row.lineClass) === nameKey(lineClass))
  return {
    method: methodTyped(row?.method) || methodTyped(defaultMethod) || 'RT',
    // An emptied default means no random sample.
    pct: share(row?.pct) ?? (defaultPct === '' ? 0 : (share(defaultPct) ?? 5)),
  }
}

/** Of a lot, which has no more than all of its welds to examine. */
function share(typed: unknown): number | undefined {
  const pct = percent(typed)
  return pct === undefined ? undefined : Math.min(100, Math.max(0, pct))
}

/** One code for the many ways to write a joint type: SW for "Socket weld". */
export function jointCode(jointType: string | undefined): string {
  const written = nameKey(jointType).replace(/\s+/g, ' ')
  const plain = written.replace(/[\s./_-]+/g, '').replace(/WELDS?$|(?:SCHWEISS)?NAHT$|^SPOINA/, '')
  return JOINT_ALIASES.find(([, names]) => names.test(plain))?.[0] ?? written
}
