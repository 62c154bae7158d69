/*
 * Runs the three readers of a product description on short printed texts and compares what they
 * return. Specs come back as a list in one written form, sizes as nominal size, schedule and wall,
 * and the product form as one word or nothing. The tests share no state, and a new wording needs
 * just one more row in a table.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { specsIn } from '../../../trade/steel-names.ts'
import { formOf } from './product-form.ts'
import { sizeOf } from './sizes.ts'

test('material specs in one written form', () => {
  // Order counts, and a steel named twice is listed once: "A106 pipe, SA-106 GR.B, A106B" gives
  // one name. The empty lists are for texts that only resemble a spec, such as "A2000", or 1.4404
  // between the values of an analysis.
  const cases: [string, string[]][] = [
    ['ASTM A106-19a GR B / ASME SA106 GR B / API 5L PSL1 X42', ['A106 Gr B', 'API 5L X42 PSL1']],
    ['A106 pipe, SA-106 GR.B, A106B', ['A106 Gr B']],
    ['ASTM A106/A106M-19 GR.B, A312/A312M-2022 TP316L', ['A106 Gr B', 'A312 TP316L']],
    ['A53 TYPE E GR B', ['A53 Gr B']],
    ['A53 TYPE E (ERW), GRADE B', ['A53 Gr B']],
    ['A105 CL 150', ['A105']],
    ['A105 CL 150 N', ['A105N']],
    ['A 105 N', ['A105N']],
    ['SA-312 TP 304/304L; A312TP316L', ['A312 TP304/304L', 'A312 TP316L']],
    ['A234 WPB, A335 GR P22, A350 LF2 CL 1', ['A234 WPB', 'A335 P22', 'A350 LF2']],
    ['API 5L 46TH ED. PSL2 GR B/X52N', ['API 5L B PSL2', 'API 5L X52N PSL2']],
    ['API SPEC 5L-46TH GR.B/X42 PSL1', ['API 5L B PSL1', 'API 5L X42 PSL1']],
    ['P265GH 1.4404 S355J2H', ['P265GH', '1.4404', 'S355J2H']],
    ['EN 10025-2 S355J2+N, 16Mo3, JIS G3454 STPG370, IS 2062 E250BR', ['S355J2+N', '16Mo3', 'STPG370', 'E250BR']],
    ['BS EN 10255 and IS:1239, certified to EN 10204', ['BS EN 10255', 'IS 1239']],
    ['P250GH (1.0460); 1.4404', ['P250GH', '1.4404']],
    ['0.18 1.4404 0.012', []],
    ['A106 GROUND ENDS', ['A106']],
    ['A10 and A2000', []],
  ]
  for (const [text, specs] of cases) assert.deepEqual(specsIn(text), specs, text)
})

// An outside diameter becomes the nominal size: 4.500 gives "4", while 4.700 fits no pipe and
// leaves all three values empty. A metric wall turns into inches, 8.18 / 25.4 = .322, but a wall
// in inches stays as printed, "0.322".
test('sizes, schedules and walls', () => {
  const cases: [string, string, string, string][] = [
    ['2 IN SCH 80', '2', '80', ''],
    ['NPS 1 1/2 SCH 10S', '1-1/2', '10S', ''],
    ['NPS 8 x 0.322" WT', '8', '', '0.322'],
    ['6.625 IN OD X 0.280 IN WT', '6', '', '0.280'],
    ['8.625 IN X 0.322 IN', '8', '', '0.322'],
    ['4.500 x .237', '4', '', '.237'],
    ['4.700 x .237', '', '', ''],
    ['15 IN OD X 0.500 IN WT', '', '', '0.500'],
    ['REDUCER 04" x 2" XS', '4 x 2', 'XS', ''],
    ['DN 100 114,3 x 6,02', '4', '', '.237'],
    ['DN 500 x 10.0', '20', '', '.394'],
    ['88.9 mm x 3.05 mm', '3', '', '.12'],
    ['pipes, OD 355.6 mm, WT 9.53 mm', '14', '', '.375'],
    ['76.1 x 5.0 and 100 x 5.0', '2-1/2', '', '.197'],
    ['100 x 5.0', '', '', ''],
    ['219.1MM*8.18MM', '8', '', '.322'],
    ['60.30 mm OD X 5.54 mm WT, Sch : 80', '2', '80', '.218'],
    ['12.75 x 0.50', '', '', ''],
    ['1.00 IN X .133 IN', '1.00', '', ''],
    ['XS 40', '', '', ''],
    ['1" X 3" SCH 80 SMLS NIPPLE', '1', '80', ''],
    ['SWAGED NIPPLE 2" X 1"', '2 x 1', '', ''],
    ['% IN 2"', '', '', ''],
    ['6 STD 90 LR ELL BW', '6', 'STD', ''],
    ['6X4 SCH 40 CONC RED', '6 x 4', '40', ''],
  ]
  for (const [text, size, schedule, wall] of cases) assert.deepEqual(sizeOf(text), { size, schedule, wall }, text)
})

// Words outrank the steel: A105 alone counts as a fitting, but "FLANGE" or "BAR" beside it decides
// otherwise.
test('product forms', () => {
  const cases = {
    'BLIND FLANGE A105': 'Flange',
    'PIPE NIPPLE A106': 'Fitting',
    'A403 WP316L': 'Fitting',
    'Nahtlose Rohre': 'Pipe',
    'Steel plate A516': 'Plate',
    'ROUND BAR A105': 'Other',
    A105: 'Fitting',
    'Paint, grey': '',
  }
  for (const [text, form] of Object.entries(cases)) assert.equal(formOf(text), form, text)
})
