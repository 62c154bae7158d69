// The nominal wall of a pipe by its size and schedule, after ASME B36.10M and B36.19M.
// biome-ignore-all lint/suspicious/noApproximativeNumericConstant: these are walls
import { nominalSize } from './pipe-sizes.ts'

const __ = undefined

// biome-ignore format: a table reads by its columns
const COLUMNS = ['10', '10S', '20', '30', '40', '60', '80', '100', '120', '140', '160', 'XXS', 'STD', 'XS']

/** Inches, by NPS. Where a row has no STD or XS, they are schedule 40 and 80. */
// biome-ignore format: a table reads by its columns
const WALL = new Map<number, (number | undefined)[]>([
  //       10     10S    20     30     40     60     80     100    120    140    160    XXS    STD    XS
  [0.5,  [0.083, 0.083, __,    __,    0.109, __,    0.147, __,    __,    __,    0.188, 0.294, __,    __]],
  [0.75, [0.083, 0.083, __,    __,    0.113, __,    0.154, __,    __,    __,    0.219, 0.308, __,    __]],
  [1,    [0.109, 0.109, __,    __,    0.133, __,    0.179, __,    __,    __,    0.250, 0.358, __,    __]],
  [1.25, [0.109, 0.109, __,    __,    0.140, __,    0.191, __,    __,    __,    0.250, 0.382, __,    __]],
  [1.5,  [0.109, 0.109, __,    __,    0.145, __,    0.200, __,    __,    __,    0.281, 0.400, __,    __]],
  [2,    [0.109, 0.109, __,    __,    0.154, __,    0.218, __,    __,    __,    0.344, 0.436, __,    __]],
  [2.5,  [0.120, 0.120, __,    __,    0.203, __,    0.276, __,    __,    __,    0.375, 0.552, __,    __]],
  [3,    [0.120, 0.120, __,    __,    0.216, __,    0.300, __,    __,    __,    0.438, 0.600, __,    __]],
  [4,    [0.120, 0.120, __,    __,    0.237, __,    0.337, __,    0.438, __,    0.531, 0.674, __,    __]],
  [6,    [0.134, 0.134, __,    __,    0.280, __,    0.432, __,    0.562, __,    0.719, 0.864, __,    __]],
  [8,    [0.148, 0.148, 0.250, 0.277, 0.322, 0.406, 0.500, 0.594, 0.719, 0.812, 0.906, 0.875, __,    __]],
  [10,   [0.165, 0.165, 0.250, 0.307, 0.365, 0.500, 0.594, 0.719, 0.844, 1.000, 1.125, 1.000,  0.365, 0.500]],
  [12,   [0.180, 0.180, 0.250, 0.330, 0.406, 0.562, 0.688, 0.844, 1.000, 1.125, 1.312, 1.000,  0.375, 0.500]],
  [14,   [0.250, 0.188, 0.312, 0.375, 0.438, 0.594, 0.750, 0.938, 1.094, 1.250, 1.406, __,    0.375, 0.500]],
  [16,   [0.250, 0.188, 0.312, 0.375, 0.500, 0.656, 0.844, 1.031, 1.219, 1.438, 1.594, __,    0.375, 0.500]],
  [18,   [0.250, 0.188, 0.312, 0.438, 0.562, 0.750, 0.938, 1.156, 1.375, 1.562, 1.781, __,    0.375, 0.500]],
  [20,   [0.250, 0.218, 0.375, 0.500, 0.594, 0.812, 1.031, 1.281, 1.500, 1.750, 1.969, __,    0.375, 0.500]],
  [24,   [0.250, 0.250, 0.375, 0.562, 0.688, 0.969, 1.219, 1.531, 1.812, 2.062, 2.344, __,    0.375, 0.500]],
])

/** Names of one wall, in the order in which the table is asked. */
const ALSO: Record<string, string[]> = {
  STD: ['STD', '40'],
  '40S': ['STD', '40'],
  XS: ['XS', '80'],
  XH: ['XS', '80'],
  XXH: ['XXS'],
  '80S': ['XS', '80'],
}

/** Inches; none for a size or schedule that the standards do not list. */
export function wallThickness(size: string | undefined, schedule: string | undefined): number | undefined {
  const walls = WALL.get(nps(size) ?? Number.NaN)
  const name = String(schedule ?? '')
    .toUpperCase()
    .replace(/SCH(?:EDULE)?\.?|\s/g, '')
  return (ALSO[name] ?? [name]).map(column => walls?.[COLUMNS.indexOf(column)]).find(wall => wall !== undefined)
}

/** The nominal size at the start of a text: 1.5 for "1-1/2x3/4"; none when it does not begin with a number. */
export const nps = (size: string | undefined): number | undefined =>
  /^\s*(?:NPS|DN)?\s*[.\d¼-¾⅐-⅞]/i.test(size ?? '') ? nominalSize(size) : undefined
