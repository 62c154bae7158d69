// New papers as they begin: from a common procedure, from a PQR, or blank.
import { codeOf } from '../../../trade/welding-codes.ts'
import type { PqrRecord, WpqRecord, WpsDocRecord } from './records.ts'
import { blankProc, pqrFromTemplate, type TemplateKey, wpqFromTemplate } from './templates.ts'
import { wbFillFromPqr } from './wps-from-pqr.ts'

/** What every new paper begins with. */
export interface Start {
  id: string
  number: string
  date: string
  company: string
}

export function newPqr(start: Start, template?: TemplateKey): PqrRecord {
  const blank = {
    code: 'asme' as const,
    base1: {},
    base2: {},
    coupon: { form: 'pipe' as const },
    processes: [blankProc()],
    pwht: 'None',
  }
  return {
    ...start,
    ...(template ? pqrFromTemplate(template) : blank),
    tension: [{}, {}],
    bends: ['Face', 'Face', 'Root', 'Root'].map(type => ({ type, result: '' })),
    result: '',
  }
}

export function newWpq(start: Start, template?: TemplateKey): WpqRecord {
  const blank = {
    code: 'asme' as const,
    coupon: { form: 'pipe' as const },
    base: {},
    processes: [{ process: 'GTAW' }],
    backing: 'without' as const,
    backingGas: 'none' as const,
  }
  return {
    ...start,
    ...(template ? wpqFromTemplate(template) : blank),
    method: 'Bend tests',
    bends: ['Face', 'Root'].map(type => ({ type, result: '' })),
    visual: '',
    result: '',
  }
}

export function newWps(start: Start, pqr?: PqrRecord): WpsDocRecord {
  const wps: WpsDocRecord = {
    ...start,
    rev: '0',
    status: 'Draft',
    code: codeOf(pqr ?? {}).id,
    pqrIds: pqr ? [pqr.id] : [],
    processes: [blankProc()],
    pwht: 'None',
  }
  if (pqr) wbFillFromPqr(wps, pqr)
  return wps
}

/** A WPS that no test of one's own qualifies. Its limits are the standard's, so that they are still to be entered. */
export function preapprovedWps(start: Start, basis: 'swps' | 'prequalified'): WpsDocRecord {
  const isStandard = basis === 'swps'
  const { code, base1, base2, coupon, processes, progression, preheat, interpass } = pqrFromTemplate(
    isStandard ? 'cs-pipe' : 'cs-plate-fcaw',
  )
  const { joint: type, backing, rootGap, land } = coupon
  return {
    ...newWps(start),
    code,
    basis,
    base1,
    base2,
    processes: processes.map(row => ({ ...row, deposit: '' })),
    progression,
    preheat,
    interpass,
    ...(isStandard
      ? {
          joint: { type, backing, rootGap, land },
          positions: '',
          thkMin: '',
          thkMax: '',
          diameter: '',
          pCovered: 'As stated in the SWPS',
          swps: {},
        }
      : {
          // From one side a prequalified weld needs steel backing, and the wider opening that goes with it.
          joint: { type: 'Single-V groove, 45°', backing: 'Steel backing', rootGap: '1/4"', land: '0' },
          positions: 'Flat, Horizontal, Vertical',
          thkMin: '0.125',
          thkMax: '1',
          diameter: 'Plate and pipe 24" OD and over',
          pCovered: 'D1.1 Table 5.3 Group I and II steels',
          prequal: { joint: '' },
        }),
  }
}
