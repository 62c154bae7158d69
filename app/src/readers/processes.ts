// The welding processes that a text names, as the standard codes that every
// register uses: "TIG/Stick" is GTAW and SMAW.

/** Codes in the order in which the text names them; none when it names no process. */
export function normProcesses(text: unknown): string[] {
  const upper = String(text ?? '').toUpperCase()
  return FINDERS.map(({ code, names }) => ({ code, at: firstPlace(upper, names) }))
    .filter(({ at }) => at >= 0)
    .sort((a, b) => a.at - b.at)
    .map(({ code }) => code)
}

/** The code first, then what welders and older forms call it. */
const PROCESSES = [
  ['GTAW', 'TIG', 'GTA', 'HELIARC'],
  ['SMAW', 'STICK', 'SMA', 'MMA', 'MMAW'],
  ['GMAW', 'MIG', 'MAG', 'GMA'],
  ['FCAW', 'FLUX CORE', 'FLUX CORED', 'FCA'],
  ['SAW', 'SUB ARC', 'SUBMERGED ARC'],
  ['PAW'],
  ['ESW'],
  ['OFW'],
  ['EBW'],
  ['LBW'],
] as const

// Letters alone bound a name: "GTAW-SMAW" and "2GTAW" hold processes, "MAGNETIC" does not.
const FINDERS = PROCESSES.map(names => ({
  code: names[0],
  names: names.map(name => new RegExp(`(?<![A-Z])${name.replace(' ', '[- ]?')}(?![A-Z])`)),
}))

/** The earlier name decides, even where a later one stands further left. */
function firstPlace(text: string, names: RegExp[]): number {
  for (const name of names) {
    const at = text.search(name)
    if (at >= 0) return at
  }
  return -1
}
