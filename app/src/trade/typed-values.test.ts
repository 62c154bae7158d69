/*
 * Checks how stamps, names, numbers, strengths and wall limits are read from what people type in
 * logs and registers. Most tests are tables of a typed text and its reading, with the text as the
 * message, so that a failure names its row. The register test runs stampsForNames first and stamps
 * on its result, since the first only rewrites the text and the second splits it.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { codeList, greatestWall, ksi, num, percent, stamps, stampsForNames } from './typed-values.ts'

test('stamps and codes are told apart however they are joined', () => {
  assert.deepEqual(stamps({ welders: 'd101/ d102 & j7' }), ['D101', 'D102', 'J7'])
  assert.deepEqual(stamps({ welders: 'D101,,D102' }), ['D101', 'D102'])
  assert.deepEqual(stamps({}), [])
  assert.deepEqual(stamps({ welders: 'D101 D102' }), ['D101', 'D102'])
  assert.deepEqual(stamps({ welders: 'D101 (root) / D102 (cap)' }), ['D101', 'D102'])
  // A word before a colon is a label, also with "pass" after it, and "and" parts stamps as a comma
  // does.
  assert.deepEqual(stamps({ welders: 'Root: D101, Cap pass: D102 and J7' }), ['D101', 'D102', 'J7'])
  // One to four letters, a blank and a number are joined to one stamp, which is why "JM 12" needs
  // the register to be read as two.
  assert.deepEqual(stamps({ welders: 'W 12, W 14A' }), ['W12', 'W14A'])
  assert.deepEqual(stamps({ welders: 'D101 GTAW / #D102 (SMAW)' }), ['D101', 'D102'])
  assert.deepEqual(stamps({ welders: 'n/a' }), [])
  assert.deepEqual(codeList('1, 8; 5a'), ['1', '8', '5A'])
})

test('stamps of the register are found first, with their blanks, and names by their stamps', () => {
  // Chosen to collide: 12 is a stamp of its own and the end of W 12, AB/2 holds the sign that
  // parts welders, and two welders are called Lee.
  const register = [
    { stamp: 'JM', name: 'Jo Marsh' },
    { stamp: '12', name: '' },
    { stamp: 'W 12', name: 'Pete Miller' },
    { stamp: 'J Smith', name: '' },
    { stamp: 'AB/2', name: '' },
    { stamp: 'SG', name: 'Groß, Søren' },
    { stamp: 'L1', name: 'Ann Lee' },
    { stamp: 'L2', name: 'Bo Lee' },
  ]
  // Lee stays as typed because two welders share the surname, while Marsh is found since only one
  // has it. "ab / 2" becomes AB-2 before the list is split at its slashes.
  const typed: [typed: string, welders: string[]][] = [
    ['JM 12', ['JM', '12']],
    ['JM - 12 - JM', ['JM', '12', 'JM']],
    ['JM-12', ['JM', '12']],
    ['W 12', ['W12']],
    ['w12 JM', ['W12', 'JM']],
    ['J Smith', ['JSMITH']],
    ['JM/AB/2', ['JM', 'AB-2']],
    ['ab / 2', ['AB-2']],
    ['J Smith JM / 12', ['JSMITH', 'JM', '12']],
    ['Pete Miller, K7', ['W12', 'K7']],
    ['Jo Marsh (JM)', ['JM']],
    ['Miller / Groß', ['W12', 'SG']],
    ['Marsh', ['JM']],
    ['Lee', ['LEE']],
  ]
  for (const [text, welders] of typed)
    assert.deepEqual(stamps({ welders: stampsForNames(register)(text) }), welders, text)
})

test('numbers are read as people write them', () => {
  // A comma counts as thousands only before groups of three digits and after a number that does
  // not begin with 0: "1,250" is 1250, but "0,375" is 0.375.
  const numbers: [unknown, number | undefined][] = [
    ['0.375"', 0.375],
    ['12.7 mm', 12.7],
    ['3/4', 0.75],
    ['1-1/2 in.', 1.5],
    ['0.375/0.5', 0.375],
    ['0,375 in', 0.375],
    ['1,5', 1.5],
    ['1,250 °F', 1250],
    [0.5, 0.5],
    ['-', undefined],
    ['', undefined],
    [undefined, undefined],
  ]
  for (const [typed, number] of numbers) assert.equal(num(typed), number, String(typed))

  // Stricter than num: the whole text has to be a number once a closing % is gone, so "10% RT"
  // gives none.
  const percentages: [unknown, number | undefined][] = [
    ['100%', 100],
    [' 10 % ', 10],
    ['2,5 %', 2.5],
    [0, 0],
    ['', undefined],
    ['ten', undefined],
    ['10% RT', undefined],
  ]
  for (const [typed, number] of percentages) assert.equal(percent(typed), number, String(typed))
  // The size decides, not the unit: 355 lies between 200 and 1000 and is divided by 6.894757, and
  // 52,000 is taken as psi.
  assert.deepEqual(['52', '355 MPa', '52,000 psi', ''].map(ksi), [52, 51.5, 52, undefined])
})

test('a limit of a wall may be typed as the whole range, or name only its lower end', () => {
  // "from" or "min" at the start means no upper end, unless a "to", a "max" or a dash with a
  // second number follows.
  const limits: [typed: string, greatest: number | undefined][] = [
    ['0.188 to 0.750', 0.75],
    ['3 bis 8 mm', 0.315],
    ['3 ≤ t ≤ 8 mm', 0.315],
    ['bis 12 mm', 0.4724],
    ['max. 0.75', 0.75],
    ['≥ 5 mm', undefined],
    ['5 mm and over', undefined],
    ['min 3 max 12.7 mm', 0.5],
    ['from 3 mm up to 12.7 mm', 0.5],
    ['min. 3 mm - 12.7 mm', 0.5],
    ['Unlimited', undefined],
  ]
  for (const [typed, greatest] of limits) assert.equal(greatestWall(typed), greatest, typed)
})
