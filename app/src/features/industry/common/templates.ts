// Starting rules for five kinds of work. They begin a project; the contract and the code's edition have the last word.
import { HEAT_PRESETS } from '../../heat-treatment/common/treatment-presets.ts'
import type { PipelineSettings } from '../../pipeline/common/records.ts'
import type { HeatRuleRow, LineClassRow } from '../../welding/common/records.ts'

export interface IndustryTemplate {
  label: string
  description: string
  /** They replace the project's. */
  rules: { defaultPct: number; defaultMethod: string; continuityMonths: number; repairAlertPct: number }
  lineClasses: readonly LineClassRow[]
  heatRules: readonly HeatRuleRow[]
  /** Who may sign what: a kind of signature, and the certification that it needs. */
  signing: readonly (readonly [kind: string, cert: string])[]
  /** Empty: the project's stays. */
  testCode: string
  /** The QC manual that suits the work, as a key of `MANUAL_TEMPLATES`. */
  manual: string
  pipeline?: PipelineSettings
}

const rules = (defaultPct: number, defaultMethod: string, repairAlertPct = 5) => ({
  defaultPct,
  defaultMethod,
  continuityMonths: 6,
  repairAlertPct,
})

/** Line class, fluid service, method, percentage, description. */
const classes = (...rows: [string, string, string, number, string][]): LineClassRow[] =>
  rows.map(([lineClass, service, method, pct, description]) => ({ lineClass, service, method, pct, description }))

/** Common heat treatment rules, by their position. */
const presets = (...positions: number[]): HeatRuleRow[] =>
  positions.map(position => ({ ...HEAT_PRESETS[position - 1] }))

/** P-No 3, 4, 5A, 5B and 15E. P-No 1 needs none if it is preheated to 200 °F above 1 in., as procedures ask. */
const PIPING_STEELS = presets(2, 3, 8, 4, 5, 9)

/** Findings quote the rule by its label: a boiler's piping must not be held to the code of process piping. */
const POWER_STEELS = PIPING_STEELS.map(rule => ({ ...rule, label: rule.label?.replace('B31.3', 'Power piping') }))

/** Thick alloy steel is held far longer than carbon steel: 4 in take 4 hours, not 2 1/2. */
const HOLD = {
  carbon: '1 hr/in to 2 in, then 2 hr + 15 min/in over 2 in',
  alloy: '1 hr/in to 5 in, then 5 hr + 15 min/in over 5 in',
}

const P3_GROUP_3 = 'A533, A302 Gr B, A302 Gr C, A302 Gr D'

/** After UCS-56 of ASME VIII Division 1. */
const vesselRule = (
  pNos: string,
  label: string,
  thkOver: string,
  pwhtTemp: string,
  pwhtHold = HOLD.carbon,
): HeatRuleRow => ({
  label: `VIII-1 ${label} — PWHT (UCS-56)`,
  pNos,
  thkOver,
  pwht: true,
  pwhtTemp,
  pwhtHold,
})

export const INDUSTRY: Readonly<Record<string, IndustryTemplate>> = {
  b313: {
    label: 'Process piping — ASME B31.3',
    description:
      'Normal fluid service 5% random RT, Category M 20%, severe cyclic 100%, PWHT and hardness for P-No 3 to 5B, low-hydrogen electrode exposure 4 h, CWI to release hold points.',
    rules: rules(5, 'RT'),
    lineClasses: classes(
      ['NORMAL', 'Normal', 'RT', 5, 'Normal fluid service — 5% random (341.4.1)'],
      ['CAT-D', 'Category D', 'VT', 0, 'Category D — visual (341.4.2)'],
      ['CAT-M', 'Category M', 'RT', 20, 'Category M — 20% random (M341.4); visual 100%'],
      ['SEVERE', 'Severe cyclic', 'RT', 100, 'Severe cyclic — 100% (341.4.3)'],
    ),
    heatRules: PIPING_STEELS,
    signing: [
      ['hold', 'CWI'],
      ['pack', 'CWI'],
    ],
    testCode: 'B31.3',
    manual: 'b313',
  },
  b311: {
    label: 'Power piping — ASME B31.1',
    description:
      'NDE by Table 136.4 (set % per class from the design), PWHT for P-No 3 to 15E per Table 132, hydrotest at 1.5 × design.',
    rules: rules(0, 'RT'),
    lineClasses: classes(
      ['BEP', 'High pressure', 'RT/UT', 100, 'Boiler external piping — per ASME I / Table 136.4'],
      ['HT', 'Normal', 'RT/UT', 100, 'Over 750 °F, above NPS 2 — butt welds RT or UT (Table 136.4)'],
      ['HT-SB', 'Normal', 'MT', 100, 'Over 750 °F, NPS 2 and less — MT or PT (Table 136.4)'],
      [
        ...(['HP', 'Normal', 'RT/UT', 100] as const),
        '350–750 °F and over 1,025 psig, above NPS 2 and over 3/4" wall — RT or UT (Table 136.4)',
      ],
      ['LP', 'Normal', 'VT', 0, 'All other service — visual; add RT/UT per design'],
    ),
    heatRules: POWER_STEELS,
    signing: [['hold', 'CWI']],
    testCode: 'B31.1',
    manual: 'asme',
  },
  d11: {
    label: 'Structural steel — AWS D1.1',
    description:
      'Visual of all welds by a CWI, UT of CJP groove welds in tension (set % by the engineer), MT of fillets where specified; no PWHT rules.',
    rules: rules(10, 'UT'),
    lineClasses: classes(
      ['CJP-T', 'Normal', 'UT', 100, 'CJP groove welds in tension — UT (Clause 8 / engineer)'],
      ['CJP-C', 'Normal', 'UT', 25, 'CJP in compression / shear — per contract'],
      ['FILLET', 'Normal', 'MT', 10, 'Fillet welds — MT where specified'],
    ),
    heatRules: [],
    signing: [['hold', 'CWI']],
    testCode: '',
    manual: 'iso',
  },
  pipe: {
    label: 'Pipelines — ASME B31.4 / B31.8 with API 1104',
    description:
      'Pipeline mode on (stations, crossings, tie-ins), 100% RT/AUT of girth welds, crossings and tie-ins always examined, API 1104 acceptance, hydrotest per class location.',
    rules: rules(100, 'RT', 3),
    lineClasses: classes(
      ['MAINLINE', 'Normal', 'RT', 100, 'Mainline girth welds — 100% (B31.8 826 / client)'],
      ['TIE-IN', 'Normal', 'RT', 100, 'Tie-ins and crossings — 100%'],
    ),
    heatRules: presets(6),
    signing: [['hold', 'CWI']],
    testCode: 'B31.8',
    manual: 'b313',
    pipeline: { on: true, system: 'gas', classLocation: 1, code: 'API 1104', method: 'RT' },
  },
  vessel: {
    label: 'Pressure vessels — ASME VIII Div. 1',
    description:
      'Full or spot RT per UW-11 / UW-52 by joint category, PWHT for P-No 1 over 1-1/4" and all alloy steels (UCS-56), Authorized Inspector hold points, QC manual per Appendix 10.',
    rules: rules(0, 'RT'),
    lineClasses: classes(
      ['FULL', 'Normal', 'RT', 100, 'Full radiography — UW-11(a)'],
      ['SPOT', 'Normal', 'RT', 10, 'Spot radiography — UW-52 (one spot per 50 ft / welder)'],
      ['NONE', 'Normal', 'VT', 0, 'No radiography — joint efficiency per UW-12'],
    ),
    heatRules: [
      vesselRule('1', 'P-No 1 over 1-1/4"', '1.25', '1100 °F (595 °C) min'),
      vesselRule('3', 'P-No 3 over 5/8"', '0.625', '1100 °F (595 °C) min'),
      vesselRule(P3_GROUP_3, 'P-No 3 Group 3 (A533, A302), any thickness', '', '1100 °F (595 °C) min'),
      vesselRule('4', 'P-No 4, any thickness', '', '1200 °F (650 °C) min', HOLD.alloy),
      vesselRule('5A,5B,5C', 'P-No 5A to 5C, any thickness', '', '1250 °F (675 °C) min', HOLD.alloy),
      vesselRule('15E', 'P-No 15E (P91), any thickness', '', '1350–1425 °F (730–775 °C)', HOLD.alloy),
    ],
    signing: [
      ['hold', 'CWI'],
      ['manual', 'CWI'],
    ],
    testCode: 'VIII-1',
    manual: 'asme',
  },
}
