// Common heat treatment rules to start from; those of ASME B31.3 after Tables 331.1.1 and 331.1.3, which were much
// stricter with carbon steel up to 2012. Industry templates find them by their position: new ones go to the end.
import type { HeatRuleRow } from '../../welding/common/records.ts'

const pwht = (pwhtTemp: string, leastHold = 15): HeatRuleRow => ({
  pwht: true,
  pwhtTemp,
  pwhtHold: `1 hr/in to 2 in, then 15 min/in; ${leastHold} min least`,
})
const hardness = (htMax: string): HeatRuleRow => ({ ht: true, htMax, htScale: 'HB' })

const CARBON_STEEL = pwht('1100–1200 °F (595–650 °C)')
const P4 = pwht('1200–1300 °F (650–705 °C)')
const P5 = pwht('1250–1400 °F (675–760 °C)')

export const HEAT_PRESETS: readonly HeatRuleRow[] = [
  { label: 'B31.3 P-No 1 over 1", unless preheated to 200 °F — PWHT', pNos: '1', thkOver: '1', ...CARBON_STEEL },
  { label: 'B31.3 P-No 3 over 5/8" — PWHT', pNos: '3', thkOver: '0.625', ...CARBON_STEEL },
  { label: 'B31.3 P-No 4 over 5/8" — PWHT + HT', pNos: '4', thkOver: '0.625', ...P4, ...hardness('225') },
  {
    label: 'B31.3 P-No 5A over 1/2" (confirm in your edition) — PWHT + HT',
    pNos: '5A',
    thkOver: '0.5',
    ...P5,
    ...hardness('241'),
  },
  { label: 'B31.3 P-No 5B — PWHT + HT', pNos: '5B', ...P5, ...hardness('241') },
  { label: 'Sour service CS welds — max 200 HB (NACE SP0472)', pNos: '1', ...hardness('200') },
  { label: 'Alloy and stainless — 100% PMI (API 578)', pNos: '3,4,5A,5B,8,10H,41,43,45', pmi: true, pmiPct: '100' },
  {
    // Only steel specified with no more carbon is exempt where it is thin, and preheated.
    label: 'B31.3 P-No 4 of over 0.15% C, any wall — PWHT + HT',
    pNos: 'A182 F11 Cl 2, A182 F12 Cl 2, A234 WP11 Cl 2, A234 WP12 Cl 2',
    ...P4,
    ...hardness('225'),
  },
  {
    label: 'B31.3 P-No 15E (P91), any wall — PWHT + HT',
    pNos: '15E',
    ...pwht('1300–1425 °F (705–775 °C)', 30),
    ...hardness('250'),
  },
  { label: 'P-No 15E (P91) — 100% PMI (API 578)', pNos: '15E', pmi: true, pmiPct: '100' },
]
