// Common heat treatment rules to start from. Industry templates find them by their position: new ones go to the end.
import type { HeatRuleRow } from '../../welding/common/records.ts'

const pwht = (pwhtTemp: string, pwhtHold: string): HeatRuleRow => ({ pwht: true, pwhtTemp, pwhtHold })
const hardness = (htMax: string): HeatRuleRow => ({ ht: true, htMax, htScale: 'HB' })

const CARBON_STEEL = pwht('1100–1200 °F (595–650 °C)', '1 hr/in, 1 hr min')
const P4 = pwht('1200–1300 °F (650–705 °C)', '1 hr/in, 2 hr min')
const P5 = pwht('1300–1400 °F (705–760 °C)', '1 hr/in, 2 hr min')

export const HEAT_PRESETS: readonly HeatRuleRow[] = [
  { label: 'B31.3 P-No 1 over 3/4" — PWHT', pNos: '1', thkOver: '0.75', ...CARBON_STEEL },
  { label: 'B31.3 P-No 3 over 3/4" — PWHT', pNos: '3', thkOver: '0.75', ...CARBON_STEEL },
  { label: 'B31.3 P-No 4 over 1/2" — PWHT + HT', pNos: '4', thkOver: '0.5', ...P4, ...hardness('225') },
  { label: 'B31.3 P-No 5A — PWHT + HT', pNos: '5A', thkOver: '0.5', ...P5, ...hardness('241') },
  { label: 'B31.3 P-No 5B — PWHT + HT', pNos: '5B', ...P5, ...hardness('241') },
  { label: 'Sour service CS welds — max 200 HB (NACE SP0472)', pNos: '1', ...hardness('200') },
  { label: 'Alloy and stainless — 100% PMI (API 578)', pNos: '3,4,5A,5B,8,10H,41,43,45', pmi: true, pmiPct: '100' },
  // Editions since 2014 exempt less of P-No 3 and P-No 4 than the rows above.
  { label: 'B31.3 (current) P-No 3 over 5/8" — PWHT', pNos: '3', thkOver: '0.625', ...CARBON_STEEL },
  {
    label: 'B31.3 (current) P-No 4 with over 0.15% C, any wall — PWHT + HT',
    pNos: '4',
    ...P4,
    ...hardness('225'),
  },
  {
    label: 'B31.3 P-No 15E (P91), any wall — PWHT + HT',
    pNos: '15E',
    ...pwht('1350–1425 °F (730–775 °C)', '1 hr/in, 2 hr min'),
    ...hardness('250'),
  },
  { label: 'P-No 15E (P91) — 100% PMI (API 578)', pNos: '15E', pmi: true, pmiPct: '100' },
]
