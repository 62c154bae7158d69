/*
 * Checks how the text of a welding form is taken apart into labels and values, and which value a
 * question about a label gets. Short texts pass through formLines and readForm, then valueFor,
 * cellsOf or under picks the answer; the diameter cases ask diameterOf, and the last one hands
 * readForm a vocabulary of its own. An empty string means that no value was found, so those cases
 * guard against taking a neighbour's value. The tests share only the helper below.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { cellsOf, readForm, under, valueFor, type Wording } from './fields.ts'
import { formLines } from './lines.ts'
import { diameterOf } from './pipe-diameter.ts'
import { vocabulary } from './vocabulary.ts'

/**
 * Boolean accepts whatever first cell is not empty, so a label without a value is passed over and
 * the next matching one is tried.
 */
const value = (text: string, ...wordings: Wording[]) => valueFor(readForm(formLines(text)), wordings, Boolean)

test('the value beside a label', () => {
  const cases = [
    ['Preheat (F):  50   Interpass: 500', '50'],
    ['Preheat Temp. (F):  50', ''],
    ['Joint | Preheat | 50 F | Interpass', '50 F'],
    ['Preheat ______ Interpass: 500', ''],
    ['Preheat ....... 60 F', '60 F'],
    ['Preheat 50 °F', '50 °F'],
    ['Preheat maintenance 50 °F', ''],
    ['PREHEAT (QW-406)   GAS (QW-408)', ''],
    ['Preheat (°C): 95 - 150', '95 °C - 150 °C'],
    ['Thickness (mm)\t12.7', '12.7 mm'],
    ['Thickness (mm): 12.7 mm (0.5 in)', '12.7 mm (0.5 in)'],
    ['Thickness: 1½ in.', '1 1/2 in.'],
    ['3.2 Thickness: 1 in.; Preheat: 50', '1 in.'],
  ]
  // Both wordings go in together, and the order of the form decides, not that of the wordings: in
  // the last case thickness stands first, so "1 in." wins over 50.
  for (const [line, wanted] of cases) assert.equal(value(line!, ['pre heat'], ['thk']), wanted, line)
})

test('a label is known in every order and spelling, and a longer one is another', () => {
  const wording: Wording = ['pre heat temp', 'min']
  for (const label of [
    'Min. Preheat Temp.',
    'PREHEAT TEMPERATURE, MINIMUM:',
    'Pre Heat Temp °C (Min):',
    'Preheat Temprature',
    'Preheat Temperature: Minimum  ',
  ]) {
    assert.match(value(`${label} 10 X`, wording), /^10 (?:°C )?X$/, label)
  }
  // One word outside the needed and optional ones makes it another label.
  assert.equal(value('Preheat Temp. Maintenance: 10', wording), '')
})

test('a next label is no value', () => {
  assert.equal(value('Stamp No.   Date   12/05/2021', ['stamp no']), '')
  assert.equal(value('Name   Jane Roe   Stamp No.:   K207', ['stamp no']), 'K207')
  assert.equal(value('Type: Butt Rev: 2', ['rev']), '2')
  assert.equal(value('Type: Butt Rev: 2', ['type']), 'Butt')
})

test('a value below its label, in its own column', () => {
  const table = 'WPS No.   Rev.   Supporting PQR\nHW-C1   B   HW-2673'
  assert.deepEqual(
    [value(table, ['wps no']), value(table, ['rev']), value(table, ['pqr', 'supporting'])],
    ['HW-C1', 'B', 'HW-2673'],
  )
  assert.equal(value('WPS No.\nWPS-101\nWelding Process\nGTAW', ['process', 'weld']), 'GTAW')
  // A blank cell leaves it open whose the others are.
  assert.equal(value('WPS No.   Rev.   Date\nHW-C1   3/4/2021', ['rev']), '')
  // Two labels over one value cannot be paired off, so only the label right above the date may
  // take it.
  assert.equal(value('WPS No.\nDate\n3/4/2021', ['wps no']), '')
})

test('the groove weld’s value, beside or below', () => {
  const thickness: Wording = ['thk', 'range']
  assert.equal(value('Thickness:   Groove   1/8 - 1   Fillet   All', thickness), '1/8 - 1')
  // The line below has as many cells, and its first is labelled groove, so that label's values
  // answer for the thickness above.
  assert.equal(value('Thickness Range   Progression: Up\nGroove Welds: 1/8 - 1   Fillet: All', thickness), '1/8 - 1')
})

test('headings side by side have their own fields below them', () => {
  const form = readForm(formLines('PREHEAT   PWHT\nTemp. 50 °F   Temp. None'))
  const below = (heading: string) => valueFor(under(form, [[heading]], [['temp']]), [['temp']], Boolean)
  // Columns are told apart only as first or later: PWHT stands in cell 1, so the temperature in
  // cell 0 is skipped and "None" is found.
  assert.deepEqual([below('pre heat'), below('pwht')], ['50 °F', 'None'])
})

test('a row keeps the unit that its label names', () => {
  const row = (line: string, wording: Wording) => cellsOf(readForm(formLines(line)), [wording], () => true)
  assert.deepEqual(row('Deposit thickness (mm)   6   12', ['deposit thk']), ['6 mm', '12 mm'])
  assert.deepEqual(row('F-No.: 6   A-No.: 1', ['f-no']), ['6'])
})

test('pipe diameters as the form writes them', () => {
  const cases = [
    ['Pipe diameter range: Groove: 2 7/8 in. and over   Fillet: All', '2 7/8 in. and over'],
    ['Outside diameter qualified   6.625   2.875 and over', '2.875 and over'],
    ['Diameter range   6   6   6   2.875 and over   All   All', '2.875 and over'],
    ['Outside diameter of test coupon   6.625', ''],
    ['Pipe diameter   n/a', ''],
    ['Pipe diameter:   Thickness: 0.5', ''],
    [
      'Pipe Diameter Range   Metal Thickness - Groove: 8   8\nGroove Welds: 1 in. O.D. and over   - Fillet: All   All',
      '1 in. O.D. and over',
    ],
    ['Pipe Diameters Qualified: 2 3/8 in. and over', '2 3/8 in. and over'],
    ['Electrode   Diameter   3/32 in.', ''],
  ]
  // A cell that states a limit wins over plain sizes before it; a coupon's size alone or an
  // electrode's diameter gives nothing.
  for (const [line, diameter] of cases) assert.equal(diameterOf(formLines(line)), diameter, line)
})

test('a limit behind a label is understood by every kind of form', () => {
  const short = vocabulary({ temp: 'temperature' }, { small: '', noSubject: '' })
  // "Minimum" is recognised by its own pattern, not through the vocabulary, so it never counts as
  // the value and 125 °C follows.
  assert.deepEqual(readForm(['Temperature: Minimum   125 °C'], short).fields[0]?.values, ['125 °C'])
})
