// The filler metals that the procedure builder knows, by their AWS classification.

export interface Filler {
  /** AWS and ASME specification: SFA-5.1. */
  sfa: string
  cls: string
  /** F-No (ASME IX, QW-432) and A-No (QW-442). */
  f: string
  a: string
  procs: string[]
  /** Filler group of API 1104; empty where it has none. */
  api: string
}

const ROWS: [sfa: string, cls: string, f: string, a: string, procs: string, api: string][] = [
  // SFA, class, F-No, A-No, processes, API 1104 group
  ['5.1', 'E6010', '3', '1', 'SMAW', '1'],
  ['5.1', 'E6011', '3', '1', 'SMAW', '1'],
  ['5.5', 'E7010-P1', '3', '1', 'SMAW', '1'],
  ['5.5', 'E8010-P1', '3', '1', 'SMAW', '2'],
  ['5.1', 'E7016', '4', '1', 'SMAW', '3'],
  ['5.1', 'E7018', '4', '1', 'SMAW', '3'],
  ['5.1', 'E7018-1', '4', '1', 'SMAW', '3'],
  ['5.5', 'E8018-C3', '4', '10', 'SMAW', '3'],
  ['5.5', 'E7018-A1', '4', '2', 'SMAW', '3'],
  ['5.5', 'E8018-B2', '4', '3', 'SMAW', ''],
  ['5.5', 'E9018-B3', '4', '4', 'SMAW', ''],
  ['5.5', 'E9015-B91', '4', '5', 'SMAW', ''],
  ['5.4', 'E308L-16', '5', '8', 'SMAW', ''],
  ['5.4', 'E316L-16', '5', '8', 'SMAW', ''],
  ['5.4', 'E309L-16', '5', '8', 'SMAW', ''],
  ['5.18', 'ER70S-2', '6', '1', 'GTAW, GMAW', ''],
  ['5.18', 'ER70S-6', '6', '1', 'GTAW, GMAW', ''],
  ['5.28', 'ER80S-B2', '6', '3', 'GTAW, GMAW', ''],
  ['5.28', 'ER90S-B3', '6', '4', 'GTAW, GMAW', ''],
  ['5.28', 'ER90S-B9', '6', '5', 'GTAW, GMAW', ''],
  ['5.28', 'ER80S-Ni1', '6', '10', 'GTAW, GMAW', ''],
  ['5.9', 'ER308L', '6', '8', 'GTAW, GMAW', ''],
  ['5.9', 'ER316L', '6', '8', 'GTAW, GMAW', ''],
  ['5.9', 'ER309L', '6', '8', 'GTAW, GMAW', ''],
  ['5.20', 'E71T-1C', '6', '1', 'FCAW', ''],
  ['5.20', 'E70T-1C', '6', '1', 'FCAW', ''],
  ['5.20', 'E71T-8', '6', '1', 'FCAW', ''],
  ['5.29', 'E81T1-Ni1C', '6', '10', 'FCAW', ''],
  ['5.17', 'F7A2-EM12K', '6', '1', 'SAW', ''],
  ['5.17', 'F7A0-EL12', '6', '1', 'SAW', ''],
]

export const FILLERS: Filler[] = ROWS.map(([sfa, cls, f, a, procs, api]) => ({
  sfa,
  cls,
  f,
  a,
  procs: procs.split(', '),
  api,
}))

export const filler = (cls: string | undefined): Filler | undefined =>
  FILLERS.find(known => known.cls.toUpperCase() === cls?.trim().toUpperCase())
