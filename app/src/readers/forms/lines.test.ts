/*
 * Checks how values are read off form lines, beside a label or from a table row, with literal
 * lines as input. Most inputs pass through formLines first, since the readers tell cells apart by
 * the gaps it leaves; joinLabelLines gets its lines as they are. An empty string is expected where
 * a line offers no usable value.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { after, cellAfter, formLines, joinLabelLines, procRow } from './lines.ts'
import { diameterOf } from './pipe-diameter.ts'

const beside = (line: string) => after(formLines(line), /preheat|thickness/)

test('the value beside a label', () => {
  // "Preheat Temp. (F)" gives nothing because "Temp." is neither a remark nor a separator, whereas
  // "95 - 150" takes the label's unit at both numbers.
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
  ]
  for (const [line, value] of cases) assert.equal(beside(line!), value, line)
})

test('a next label is no value', () => {
  const stamp = (line: string) => cellAfter(formLines(line), /stamp no\./)
  assert.equal(stamp('Stamp No.   Date   12/05/2021'), '')
  assert.equal(stamp('Name   Jane Roe   Stamp No.:   K207'), 'K207')
})

test('a label above its value is joined with it', () => {
  const lines = ['WPS No.', 'WPS-101', 'Welding Process', 'GTAW', 'BEND TESTS', 'Root 1: accepted']
  // "WPS-101" has digits and so joins the label above it; "GTAW" looks like a bare label itself,
  // and "BEND TESTS" is held back by the headings pattern.
  assert.deepEqual(joinLabelLines(lines, /^bend/i), ['WPS No.   WPS-101', ...lines.slice(1)])
})

test('a row keeps the last values, in the unit that stands beside them', () => {
  const row = (line: string) => procRow(formLines(line), /^(?:deposit|F-No\.?)/i, 2)
  assert.deepEqual(row('Deposit   (mm)   6   12   12   24'), ['12 mm', '24 mm'])
  // Two cells are asked for but one comes back, as the row is cut before "A-No.".
  assert.deepEqual(row('F-No.: 6   A-No.: 1'), ['6'])
})

test('pipe diameters as the form writes them', () => {
  const cases = [
    ['Pipe diameter range: Groove: 2 7/8 in. and over   Fillet: All', '2 7/8 in. and over'],
    ['Outside diameter qualified   6.625   2.875 and over', '2.875 and over'],
    ['Diameter range   6   6   6   2.875 and over   All   All', '2.875 and over'],
    ['Outside diameter of test coupon   6.625', ''],
    ['Pipe diameter   n/a', ''],
    ['Pipe diameter:   Thickness: 0.5', ''],
  ]
  for (const [line, diameter] of cases) assert.equal(diameterOf(formLines(line)), diameter, line)
})
