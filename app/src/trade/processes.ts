// The welding processes that a text names, as the standard codes that every
// register uses: "TIG/Stick" is GTAW and SMAW.
import { remember } from '../base/kernel/common/remember.ts'
import { nameKey } from '../base/kernel/common/text.ts'
import { renamed } from './typed-values.ts'

/** Codes in the order in which the text names them; none when it names no process. */
export function normProcesses(text: unknown): string[] {
  // "F.C.A.W."
  const upper = String(text ?? '')
    .toUpperCase()
    .replace(/(?<=(?<![A-Z])[A-Z])\.(?=[A-Z](?![A-Z]))/g, '')
  return FINDERS.map(({ code, names }) => ({ code, at: firstPlace(upper, names) }))
    .filter(({ at }) => at >= 0)
    .sort((a, b) => a.at - b.at)
    .map(({ code }) => code)
}

/** In a column or field that is known to hold processes the numbers of ISO 4063 count too: "141 / 111". */
export const processesInField = (text: unknown): string[] =>
  normProcesses(
    String(text ?? '').replace(
      /(?<![\d.,-])\d{2,3}(?![\d"”″%]|[.,-]\d|[ -][A-Za-z]{3}[ -]\d|\s*(?:mm|in|A)\b)/g,
      isoCode,
    ),
  )

/**
 * Those of a welder's test. "GTAW (machine)" is that of an operator: he may have another one as a welder, and neither
 * stands for the other (ASME IX, QW-304 and QW-305; ISO 9606 and ISO 14732).
 */
export const processesTested = (text: unknown): string[] =>
  isByMachine(String(text)) ? processesInField(text).map(byMachine) : processesInField(text)

export const byMachine = (process: string): string => `${process} (machine)`

export const isByMachine = (text: string): boolean =>
  /\borbital|\bmachine\b|\bmechani[sz]ed|(?<!semi[- ]?)\bautomat(?:ic|ed)\b/i.test(text)

/**
 * The processes of a WPS, each of which a welder must be qualified for, or those of a welder's test: "GTAW-SMAW" and
 * "GTAW (root) / SMAW (fill)" give two.
 */
export const procsOf = (row: { process?: string } | undefined): readonly string[] => codesOf(nameKey(row?.process))

const codesOf = remember((typed: string): readonly string[] => {
  const codes = typed.split(/[/,+&]|\sAND\s/).flatMap(part => {
    const found = processesInField(part)
    return found.length > 0 ? found : part.trim()
  })
  return [...new Set(codes)].filter(Boolean)
})

/** What was typed, with the codes in place of other names for them: "TIG + 111" is "GTAW + SMAW". */
export const inCodes = (typed: string): string => renamed(typed, name => CODE_OF.get(name.toUpperCase()) ?? name)

/** The code first, then what welders and older forms call it. */
const PROCESSES: readonly [code: string, ...names: string[]][] = [
  ['GTAW', 'TIG', 'WIG', 'GTA', 'HELIARC', 'GAS TUNGSTEN ARC', 'TUNGSTEN INERT GAS'],
  ['SMAW', 'STICK', 'SMA', 'MMA', 'MMAW', 'E-HAND', 'SHIELDED METAL ARC', 'MANUAL METAL ARC'],
  ['GMAW', 'MIG', 'MAG', 'GMA', 'GAS METAL ARC', 'METAL INERT GAS', 'METAL ACTIVE GAS'],
  ['FCAW', 'FLUX CORE', 'FLUX CORED', 'FCA'],
  ['SAW', 'SUB ARC', 'SUBMERGED ARC'],
  ['PAW', 'PLASMA ARC'],
  ['ESW', 'ELECTROSLAG'],
  ['OFW', 'OXY FUEL', 'OXY ACETYLENE'],
  ['EBW', 'ELECTRON BEAM'],
  ['LBW', 'LASER BEAM'],
]

// Letters alone bound a name: "GTAW-SMAW" and "2GTAW" hold processes, "MAGNETIC" does not.
const FINDERS = PROCESSES.map(names => ({
  code: names[0],
  names: names.map(name => new RegExp(`(?<![A-Z])${name.replaceAll(' ', '[- ]?')}(?![A-Z])`)),
}))

/** The earlier name decides, even where a later one stands further left. */
function firstPlace(text: string, names: RegExp[]): number {
  for (const name of names) {
    const at = text.search(name)
    if (at >= 0) return at
  }
  return -1
}

const ISO_4063: Record<string, string> = {
  111: 'SMAW',
  114: 'FCAW',
  12: 'SAW',
  121: 'SAW',
  125: 'SAW',
  131: 'GMAW',
  135: 'GMAW',
  136: 'FCAW',
  138: 'GMAW',
  141: 'GTAW',
  142: 'GTAW',
  143: 'GTAW',
  145: 'GTAW',
  15: 'PAW',
  311: 'OFW',
  72: 'ESW',
}

const isoCode = (number: string) => ISO_4063[number] ?? number

const CODE_OF = new Map([
  ...Object.entries(ISO_4063),
  ...PROCESSES.flatMap(([code, ...names]) => names.map(name => [name, code] as const)),
])
