// The kinds of heat treatment that ASME IX tells apart (QW-407.1). A procedure may name a range and another time than
// its test: "1400°F, 2 h" and "1350–1420°F, 1 h per inch" are one kind.

type HeatTreatmentKind =
  | 'none'
  | 'below the lower transformation temperature'
  | 'between the transformation temperatures'
  | 'above the upper transformation temperature'
  | 'above the upper, then below the lower transformation temperature'
  /** Other metals than steels that transform: treated or not. */
  | 'treated'

const NONE = /^\W*$|^\W*(?:none|nil|no(?!\.)|not|n\/?a|without|as[ -]?welded)\b/i
const ABOVE = /normali[sz]|full(?:y)? anneal|solution|quench|austenit|above (?:the )?upper|upper transformation/i
const THEN_BELOW = /(?:normali[sz]|quench|austenit).*(?:temper(?!ature)|stress)/i

/** °F, by P-No: where steel begins to transform. */
const LOWER_TRANSFORMATION: Record<string, number> = {
  '1': 1340,
  '3': 1350,
  '4': 1430,
  '5A': 1480,
  '5B': 1475,
  '15E': 1470,
}
/** Where normalizing begins. */
const UPPER_TRANSFORMATION = 1600

export function heatTreatmentKind(text = '', pNo = ''): HeatTreatmentKind {
  if (NONE.test(text)) return 'none'
  const number = Number.parseInt(pNo, 10)
  if (number > 15 || number === 7 || number === 8) return 'treated'
  const lower = LOWER_TRANSFORMATION[pNo.toUpperCase()]
  const [highest = 0, ...others] = temperatures(text).sort((a, b) => b - a)
  if (THEN_BELOW.test(text)) return 'above the upper, then below the lower transformation temperature'
  if (ABOVE.test(text) || highest >= UPPER_TRANSFORMATION) {
    return others.some(temperature => temperature < (lower ?? LOWER_TRANSFORMATION[1]!))
      ? 'above the upper, then below the lower transformation temperature'
      : 'above the upper transformation temperature'
  }
  return highest > (lower ?? UPPER_TRANSFORMATION)
    ? 'between the transformation temperatures'
    : 'below the lower transformation temperature'
}

/** A bare 2015 is the edition of a code. */
const YEARS = 2000

/** °F; where some have a unit, other numbers are times and clauses. */
function temperatures(text: string): number[] {
  const found = Array.from(
    text
      .replace(/(?<=\d),(?=\d{3})/g, '')
      .matchAll(/(?<!\d)(\d{3,4})(?:\s*(?:[-–/]|to)\s*(\d{3,4}))?(?!\d)\s*(?:[°º]|deg\w*\.?)?\s*([CF](?![a-z]))?/gi),
    ([, from, to = from, unit = '']) => ({ degrees: [Number(from), Number(to)], unit: unit.toUpperCase() }),
  ).filter(({ degrees, unit }) => unit || degrees[0]! < YEARS)
  const known = found.some(({ unit }) => unit) ? found.filter(({ unit }) => unit) : found
  return known.flatMap(({ degrees, unit }) => degrees.map(degree => (unit === 'C' ? (degree * 9) / 5 + 32 : degree)))
}
