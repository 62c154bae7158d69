// Hardness readings as people write them, "198, 205 HB" or "22HRC", in the scale of the limit that holds for them.

/** As reports name them. HL is what a rebound hammer gives: no table converts it for all steels. */
const NAMES: [scale: string, names: string][] = [
  ['HRC', 'HRC|rockwell c'],
  ['HRB', 'HRBW?|rockwell b'],
  ['HV', 'HV ?\\d*|vickers'],
  ['HB', 'BHN|HB[WSN]?(?: ?\\d+/\\d+)?|brinell'],
  ['HL', 'HL[DSEGC]?|leeb'],
]

export const SCALES = new RegExp(`(?<![a-z])(?:${NAMES.map(([, names]) => names).join('|')})\\b`, 'gi')

/** "250 HV10" names HV; each once. HB-118 is the number of a report. */
export const scalesIn = (text: string): string[] =>
  NAMES.flatMap(([scale, names]) => (new RegExp(`(?<![a-z])(?:${names})\\b(?!-)`, 'i').test(text) ? scale : []))

/** Each scale beside Vickers, after ASTM E140, tables 1 and 2 (carbon and alloy steels). */
// biome-ignore format: a table reads by its columns
const BESIDE_VICKERS: Record<string, [value: number, vickers: number][]> = {
  HV: [[1, 1], [1000, 1000]],
  // The two tables differ by some points where they meet; there the harder value holds.
  HB: [[100, 100], [231, 231], [231.1, 243], [237, 248], [247, 260], [258, 272], [271, 286], [286, 302], [327, 345],
       [371, 392], [421, 446], [481, 513], [560, 595], [654, 697]],
  HRB: [[55, 100], [60, 107], [65, 116], [70, 125], [75, 137], [80, 150], [85, 165], [90, 185], [95, 210], [100, 240]],
  HRC: [[20, 238], [22, 248], [24, 260], [26, 272], [28, 286], [30, 302], [35, 345], [40, 392], [45, 446], [50, 513],
        [55, 595], [60, 697]],
}

/** None where the hardness is above what a scale reaches; one below it is at most its lowest value. */
export function inScale(value: number, from: string, to: string): number | undefined {
  if (from === to) return value
  const vickers = between(BESIDE_VICKERS[from] ?? [], value)
  const other = (BESIDE_VICKERS[to] ?? []).map(([known, beside]) => [beside, known] as const)
  return vickers && between(other, vickers)
}

function between(table: (readonly [number, number])[], value: number): number | undefined {
  const next = table.findIndex(([known]) => known >= value)
  if (next <= 0) return table[next]?.[1]
  const [[low, lowBeside], [high, highBeside]] = [table[next - 1]!, table[next]!]
  return lowBeside + ((highBeside - lowBeside) * (value - low)) / (high - low)
}

/** In the scale given, which also holds for numbers without one; none for a number that it cannot tell. */
export function readings(text: string | undefined, scale: string): (number | undefined)[] {
  const found: (number | undefined)[] = []
  let waiting: number[] = []
  let last = scale
  const take = () => {
    found.push(...waiting.map(value => inScale(value, last, scale)))
    waiting = []
  }
  const words = String(text ?? '')
    .toUpperCase()
    // "22,5 HRC" is one reading, "185,192" are two.
    .replace(/(\d),(?=\d(?!\d))/g, '$1.')
    // HV10 and HBW 10/3000 name the test's load.
    .replace(/(HV|HBW?)(?:\d\d?\b|\s*\d+\/\d+)/g, '$1 ')
  for (const [word] of words.matchAll(/\d+(?:\.\d+)?|\bH[A-Z]+|(?<=\d)H[A-Z]+/g)) {
    if (/\d/.test(word)) waiting.push(Number(word))
    else {
      // "198, 205 HB": the scale stands after all of its numbers, or before them.
      last = word.replace(/^HB[WS]$/, 'HB')
      take()
    }
  }
  take()
  return found
}
