// The welding positions that a test in each position qualifies for groove welds.
// F flat, H horizontal, V vertical, O overhead.

const POS_NAME: Record<string, string> = { F: 'Flat', H: 'Horizontal', V: 'Vertical', O: 'Overhead' }

type PositionTable = Record<string, string>

/** Welders, ASME IX: QW-461.9. */
export const ASME_POS: PositionTable = {
  '1G': 'F',
  '2G': 'FH',
  '3G': 'FV',
  '4G': 'FO',
  '5G': 'FVO',
  '6G': 'FHVO',
  '3G+4G': 'FVO',
  '2G+5G': 'FHVO',
  '2G+3G+4G': 'FHVO',
}

/** Welders, AWS D1.1: Table 6.10. */
export const D11_POS: PositionTable = {
  '1G': 'F',
  '2G': 'FH',
  '3G': 'FHV',
  '4G': 'FO',
  '5G': 'FVO',
  '6G': 'FHVO',
  '6GR': 'FHVO',
  '3G+4G': 'FHVO',
  '2G+5G': 'FHVO',
}

/** Procedures, AWS D1.1: Table 6.1. A plate tested in 3G or 4G qualifies that position alone. */
export const D11_WPS_POS: PositionTable = {
  '1G': 'F',
  '2G': 'FH',
  '3G': 'V',
  '4G': 'O',
  '5G': 'FVO',
  '6G': 'FHVO',
  '6GR': 'FHVO',
  '3G+4G': 'VO',
  '2G+5G': 'FHVO',
}

/** "Flat, Vertical" for FV. */
export function posText(set: string | undefined): string {
  if (!set) return ''
  return set.length >= 4 ? 'All' : [...set].flatMap(letter => POS_NAME[letter] ?? []).join(', ')
}

/** What the table gives for a position as typed: "2g + 5g" is 2G+5G. */
export const positionsFrom = (table: PositionTable, position: string | undefined): string =>
  posText(table[(position ?? '').toUpperCase().replace(/\s/g, '')])
