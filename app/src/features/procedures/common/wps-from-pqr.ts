// Writes into a WPS what its PQR qualifies: every limit as wide as the code allows.
import { r3 } from '../../../trade/typed-values.ts'
import { wpsFromPqr } from './pqr-ranges.ts'
import type { PqrRecord, WpsDocRecord } from './records.ts'

export function wbFillFromPqr(wps: WpsDocRecord, pqr: PqrRecord): void {
  const { code, ranges } = wpsFromPqr(pqr)
  const { base, deposit = [] } = ranges
  const { form, joint = '', backing = '', rootGap = '', land = '' } = pqr.coupon
  Object.assign(wps, {
    code,
    base1: { ...pqr.base1 },
    base2: { ...pqr.base2 },
    pCovered: (ranges.p ?? ranges.material)?.text ?? '',
    thkMin: limit(base?.min),
    // A range without an upper end has no limit, which the register must not take for a missing one.
    thkMax: base ? limit(base.max ?? Infinity) : '',
    diameter: ranges.diameter?.text ?? (form === 'plate' ? 'Plate and pipe' : 'All diameters'),
    positions: ranges.positions?.text ?? '',
    preheat: limit(ranges.preheatMin),
    progression: pqr.progression ?? '',
    interpass: pqr.interpass ?? '',
    backingGas: pqr.backingGas ?? '',
    timeBetween: pqr.timeBetween ?? '',
    pwht: pqr.pwht || 'None',
    joint: { type: joint, backing, rootGap, land },
    processes: pqr.processes.map((row, at) => ({ ...row, deposit: limit(deposit[at]?.max) })),
    toughness: Boolean(pqr.toughness),
  } satisfies Partial<WpsDocRecord>)
}

/** As typed into a field. */
const limit = (value: number | undefined): string =>
  value === undefined ? '' : value === Infinity ? 'Unlimited' : String(r3(value))
