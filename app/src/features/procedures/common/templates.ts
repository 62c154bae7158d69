// Common procedures to start from: carbon and stainless pipe, structural plate, pipeline.

import { filler } from '../../../trade/fillers.ts'
import { type Steel, steelOf } from '../../../trade/steels.ts'
import type { CodeId } from '../../../trade/welding-codes.ts'
import type { BaseMetalBlock, Coupon, PqrRecord, ProcessRow, WpqRecord } from './records.ts'

export type TemplateKey = 'cs-pipe' | 'ss-pipe' | 'cs-plate-fcaw' | 'pipeline-smaw'

/**
 * Sizes, thicknesses and currents are text, as a user would type them. An optional field that is
 * left out becomes an empty string in the PQR.
 */
interface Template {
  label: string
  code: CodeId
  baseMetal: string
  coupon: Coupon
  position: string
  progression: string
  preheat: string
  interpass: string
  backingGas?: string
  timeBetween?: string
  processes: ProcessRow[]
}

/**
 * The rows call `blankProc` while this table is being built, before its declaration is reached.
 * That works because a function declaration is hoisted; as a const arrow function it would throw
 * on load. Each row spreads the blank first so that its own values win. The deposits of a template
 * add up to its coupon thickness, for 'cs-pipe' 0.125 + 0.307 = 0.432, and have to be changed
 * together with it.
 */
export const WB_TEMPLATES: Record<TemplateKey, Template> = {
  'cs-pipe': {
    label: 'Carbon steel pipe — GTAW root, SMAW fill and cap',
    code: 'asme',
    baseMetal: 'A106 Gr B',
    coupon: { form: 'pipe', od: '6.625', thk: '0.432' },
    position: '6G',
    progression: 'Uphill',
    preheat: '50',
    interpass: '600',
    processes: [
      {
        ...blankProc('GTAW'),
        filler: 'ER70S-2',
        size: '3/32',
        deposit: '0.125',
        amps: '90-130',
        volts: '10-14',
        speed: '2-4',
        gas: 'Argon 100%',
        flow: '15-25',
      },
      {
        ...blankProc('SMAW'),
        filler: 'E7018',
        size: '1/8',
        deposit: '0.307',
        layers: '3',
        current: 'DCEP',
        amps: '90-140',
        volts: '20-26',
        speed: '3-6',
      },
    ],
  },
  'ss-pipe': {
    label: 'Stainless pipe — GTAW all passes',
    code: 'asme',
    baseMetal: 'A312 TP316L',
    coupon: { form: 'pipe', od: '4.5', thk: '0.237' },
    position: '6G',
    progression: 'Uphill',
    preheat: '50',
    interpass: '350',
    backingGas: 'Argon',
    processes: [
      {
        ...blankProc('GTAW'),
        filler: 'ER316L',
        size: '3/32',
        deposit: '0.237',
        amps: '70-120',
        volts: '9-13',
        speed: '2-4',
        gas: 'Argon 100%',
        flow: '15-25',
      },
    ],
  },
  'cs-plate-fcaw': {
    label: 'Structural plate — FCAW (gas shielded)',
    code: 'd11',
    baseMetal: 'A572 Gr 50',
    coupon: { form: 'plate', od: '', thk: '1' },
    position: '3G',
    progression: 'Uphill',
    preheat: '50',
    interpass: '600',
    processes: [
      {
        ...blankProc('FCAW'),
        type: 'Semi-automatic',
        filler: 'E71T-1C',
        size: '0.045',
        deposit: '1',
        current: 'DCEP',
        amps: '180-260',
        volts: '23-28',
        speed: '6-12',
        transfer: 'Globular',
        gas: '100% CO2',
        flow: '35-50',
      },
    ],
  },
  'pipeline-smaw': {
    label: 'Pipeline — SMAW downhill (cellulosic)',
    code: 'api1104',
    baseMetal: 'API 5L X52',
    coupon: { form: 'pipe', od: '12.75', thk: '0.375' },
    position: '5G',
    progression: 'Downhill',
    preheat: '50',
    interpass: '',
    timeBetween: '5 min',
    processes: [
      {
        ...blankProc('SMAW'),
        filler: 'E6010',
        size: '5/32',
        deposit: '0.375',
        current: 'DCEP',
        amps: '120-170',
        volts: '24-32',
        speed: '8-14',
      },
    ],
  },
}

/**
 * The starting values suit GTAW whatever process is passed: 'Manual' and 'DCEN' stay unless the
 * caller overrides them, which is why the SMAW and FCAW templates set `current` themselves. The
 * other fields are empty strings, not undefined.
 */
export function blankProc(process = 'GTAW'): ProcessRow {
  const empty = {
    filler: '',
    fNo: '',
    fillerGroup: '',
    size: '',
    deposit: '',
    layers: '',
    amps: '',
    volts: '',
    speed: '',
  }
  return { process, type: 'Manual', current: 'DCEN', ...empty, transfer: '', gas: '', flow: '', flux: '' }
}

/** What the library knows of a base metal, as its block in a record; empty for one that it does not know. */
export function metalBlock(metal: Steel | undefined): BaseMetalBlock {
  if (!metal) return {}
  // A steel without a tensile strength gives its P-No and group alone, without `spec`. Strengths
  // are turned into text because a record holds what could have been typed.
  const { spec, p, g, uts, smys } = metal
  return uts ? { spec, p, g, uts: String(uts), smys: String(smys) } : { p, g }
}

/**
 * Overwrites any F-No and filler group in the row with those of the filler library, or with empty
 * strings when the filler is not found there. It returns a copy, so the rows of the shared
 * template stay as they are.
 */
const withFillerData = (row: ProcessRow): ProcessRow => {
  const known = filler(row.filler)
  return { ...row, fNo: known?.f ?? '', fillerGroup: known?.api ?? '' }
}

/**
 * The caller has to add `id` and `number` to get a whole record.
 */
type PqrContent = Omit<PqrRecord, 'id' | 'number'>

/** Everything that a common procedure tells of a PQR. */
export function pqrFromTemplate(key: TemplateKey): PqrContent {
  // `given` keeps the fields that are not named here, among them the label. The result below is
  // built field by field, so the label does not slip into the record.
  const { code, baseMetal, coupon, position, progression, preheat, interpass, ...given } = WB_TEMPLATES[key]
  // One lookup serves both sides of the joint, but `metalBlock` runs twice, so each side gets a
  // block of its own and editing one leaves the other alone.
  const metal = steelOf(baseMetal)
  return {
    code,
    base1: metalBlock(metal),
    base2: metalBlock(metal),
    coupon: {
      ...coupon,
      joint: 'Single-V groove, 37.5°',
      backing: 'None (open root)',
      rootGap: '3/32"',
      land: '1/16"',
    },
    position,
    progression,
    preheat,
    interpass,
    pwht: 'None',
    backingGas: given.backingGas ?? '',
    timeBetween: given.timeBetween ?? '',
    processes: given.processes.map(withFillerData),
  }
}

type WpqContent = Omit<WpqRecord, 'id' | 'number'>

/** The same for a welder's test. */
export function wpqFromTemplate(key: TemplateKey): WpqContent {
  // Preheat, interpass and the electrical values are left behind, and the rows are cut down to
  // what a welder's test records. The template's gas turns into a choice: 'Argon' in 'ss-pipe'
  // gives 'inert', no gas gives 'none'.
  const { code, baseMetal, coupon, position, progression, backingGas, processes } = WB_TEMPLATES[key]
  return {
    code,
    position,
    progression,
    backing: 'without',
    backingGas: backingGas ? 'inert' : 'none',
    coupon: { ...coupon },
    base: metalBlock(steelOf(baseMetal)),
    processes: processes
      .map(withFillerData)
      .map(({ process, filler, fNo, fillerGroup, deposit, layers, transfer }) => ({
        process,
        filler,
        fNo,
        fillerGroup,
        deposit,
        layers,
        transfer,
      })),
  }
}
