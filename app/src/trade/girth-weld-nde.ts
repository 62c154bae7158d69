// How many girth welds of a pipeline are examined: of field butt welds, chosen at random, each day anew.
// Gas: 49 CFR 192.243 (federal.elaws.us/cfr/title-49/section-192.243). Hazardous liquids: 49 CFR 195.234 (ecfr.gov).

export interface Pipeline {
  /** "gas" or "liquid". */
  system: string
  /** 1 to 4, by the buildings near a gas line. */
  classLocation: number
}

export interface Share {
  pct: number
  ref: string
  /** Of each welder's work, not of the day's. */
  ofEachWelder?: true
}

const TIE_INS = {
  gas: { pct: 100, ref: '49 CFR 192.243(d): 100% at crossings and tie-ins' },
  liquid: { pct: 100, ref: '49 CFR 195.234(e): 100% at crossings, populated areas and tie-ins' },
}

const LIQUID: Share = {
  pct: 10,
  ref: "49 CFR 195.234(d): at least 10% of each welder's girth welds each day",
  ofEachWelder: true,
}

/** By class location. */
const GAS: Readonly<Record<number, Share>> = {
  1: { pct: 10, ref: '49 CFR 192.243(d)(1): at least 10% in class 1 locations' },
  2: { pct: 15, ref: '49 CFR 192.243(d)(1): at least 15% in class 2 locations' },
  3: { pct: 100, ref: '49 CFR 192.243(d): 100% in class 3 and 4 locations' },
  4: { pct: 100, ref: '49 CFR 192.243(d): 100% in class 3 and 4 locations' },
}

export function girthWeldShare({ system, classLocation }: Pipeline, isTieIn = false): Share {
  if (isTieIn) return TIE_INS[system === 'liquid' ? 'liquid' : 'gas']
  return system === 'liquid' ? LIQUID : (GAS[classLocation] ?? GAS[1]!)
}
