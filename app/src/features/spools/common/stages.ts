// The steps of every spool traveler, in their order.
import type { SpoolSettings } from './records.ts'

export type StageKey =
  'cut' | 'fitup' | 'weld' | 'vt' | 'nde' | 'pwht' | 'test' | 'qc' | 'blast' | 'coat' | 'coatInsp' | 'ready' | 'ship'

export interface SpoolStage {
  k: StageKey
  label: string
  /** Where there is little room. */
  short: string
  group: keyof typeof SP_GROUPS
  /** Follows the weld log until somebody signs it. */
  fromLog?: true
  /** A project can do without it; "off" until it asks for it. */
  optional?: 'on' | 'off'
  /** What whoever signs it confirms. */
  hint?: string
}

export const SP_GROUPS = { fab: 'Fabrication', qc: 'Inspection', coat: 'Coating', ship: 'Loadout' } as const

export const SP_STAGES: readonly SpoolStage[] = [
  {
    k: 'cut',
    label: 'Material issued & cut',
    short: 'Cut',
    group: 'fab',
    hint: 'Pipe and fittings issued against the drawing, heat numbers transferred, cut to length.',
  },
  { k: 'fitup', label: 'Fit-up', short: 'Fit-up', group: 'fab', fromLog: true },
  { k: 'weld', label: 'Welded', short: 'Weld', group: 'fab', fromLog: true },
  { k: 'vt', label: 'Visual inspection', short: 'VT', group: 'qc', fromLog: true },
  { k: 'nde', label: 'NDE complete', short: 'NDE', group: 'qc', fromLog: true },
  { k: 'pwht', label: 'PWHT / hardness / PMI', short: 'PWHT', group: 'qc', fromLog: true },
  {
    k: 'test',
    label: 'Shop pressure test',
    short: 'Test',
    group: 'qc',
    optional: 'off',
    hint: 'Only where the spool is tested in the shop.',
  },
  {
    k: 'qc',
    label: 'Dimensional check & QC release',
    short: 'QC rel.',
    group: 'qc',
    hint: 'Spool built to the drawing (dimensions, orientation, flange bolt holes), all weld records complete.',
  },
  { k: 'blast', label: 'Blast / surface prep', short: 'Blast', group: 'coat', optional: 'on' },
  { k: 'coat', label: 'Coating applied', short: 'Coat', group: 'coat', optional: 'on' },
  {
    k: 'coatInsp',
    label: 'Coating inspection (DFT / holiday)',
    short: 'Coat insp.',
    group: 'coat',
    optional: 'on',
  },
  {
    k: 'ready',
    label: 'Tagged & ready to ship',
    short: 'Ready',
    group: 'ship',
    hint: 'Ends protected, tagged, staged in the loadout area.',
  },
  {
    k: 'ship',
    label: 'Loaded out',
    short: 'Loadout',
    group: 'ship',
    hint: 'Record the truck / ticket number and destination.',
  },
]

/** What a project begins with. */
export const USUAL_STEPS: Required<SpoolSettings>['spoolSteps'] = Object.fromEntries(
  SP_STAGES.filter(({ optional }) => optional).map(({ k, optional }) => [k, optional === 'on']),
)

/** Those that a project uses. What was signed in others stays stored, and counts again when they are switched on. */
export const spStages = ({ spoolSteps = {} }: SpoolSettings): SpoolStage[] =>
  SP_STAGES.filter(({ k, optional }) => !optional || spoolSteps[k] !== false)
