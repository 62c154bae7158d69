// Whether a weld is made in the shop or on site, where its own record tells.
import type { WeldRecord } from './records.ts'

/** Weld maps and isometrics note it on the weld, and most offices number field welds FW-1, FW-2 … */
export function madeWhere({
  weldNo = '',
  notes = '',
}: Pick<WeldRecord, 'weldNo' | 'notes'>): 'Field fit' | 'Field' | '' {
  if (/field\s*fit|\bFFW\b/i.test(notes) || /^\s*FFW/i.test(weldNo)) return 'Field fit'
  return /field weld|\bFW\b/i.test(notes) || /^\s*FW/i.test(weldNo) ? 'Field' : ''
}
