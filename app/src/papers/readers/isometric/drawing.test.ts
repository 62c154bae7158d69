/*
 * Feeds parseIso two drawings from fixtures and many short strings, and compares the fields that
 * come back with exact text. The values lean on each other: the size in the line number picks the
 * pipe from the bill of materials, and that pipe gives material, schedule and wall. A change to
 * how line numbers are read can therefore fail tests on the wall too.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { parseIso } from './drawing.ts'

const fixture = (name: string) => readFileSync(join(import.meta.dirname, '../fixtures/isometric', name), 'utf8')
const welds = (text: string) => parseIso(text).welds.map(({ weldNo }) => weldNo)

test('the title block is read apart from the other papers that a drawing names', () => {
  // The rest, without bom, welds and found, is compared whole, so a field added to the result
  // fails here until it is listed.
  const { bom, welds, found, ...values } = parseIso(fixture('lube-oil.txt'), { lineClasses: ['B2'] })
  assert.deepEqual(values, {
    drawing: 'HLD-ISO-1001',
    sheet: '1 of 3',
    revision: '0',
    lineNo: '6"-LO-1001-B2',
    size: '6',
    service: 'LO',
    lineClass: 'B2',
    material: 'A106 Gr B',
    schedule: '40',
    thk: '0.280',
    empty: false,
  })
  assert.deepEqual(
    bom.map(item => [item.desc, item.spec, item.size, item.schedule]),
    [
      ['Elbow', 'A234 WPB', '6', '40'],
      ['Pipe', 'A106 Gr B', '2', '80'],
      ['Pipe', 'A106 Gr B', '6', '40'],
      ['Coupling', 'A105N', '1', ''],
      ['Flange', 'A105', '6', '40'],
      ['Item', 'A193 Gr B7', '3/4', ''],
    ],
  )
  assert.deepEqual(
    welds.map(weld => `${weld.weldNo} ${weld.jointType}${weld.field ? ' field' : ''}`),
    ['FFW-2 BW field', 'FW-3 BW field', 'SW-4 SW', 'W1 BW', 'W2 BW', 'W12 BW'],
  )
})

test('a row of headings gives no values; the line number stands in for the drawing number', () => {
  const drawing = parseIso(fixture('small-bore-scan.txt'))
  assert.deepEqual([drawing.drawing, drawing.size, drawing.thk], ['1-1/2"-P-2107-A1A', '1-1/2', '0.109'])
  assert.deepEqual([drawing.revision, drawing.found.revision, drawing.found.sheet], ['', false, false])
})

test('the wall needs the schedule of the line, not that of another size', () => {
  const wall = (text: string) => parseIso(text).thk
  assert.equal(wall('6"-P-1001-A1A\nPIPE 2" SCH 80 A106 GR B'), '')
  const sizesApart = 'PIPE SCH 80 A106 GR B   1   12"\nPIPE SCH 40 A106 GR B   6   20\'-6"'
  assert.equal(wall(`6"-P-1001-A1A\n1   ${sizesApart}`), '0.280')
  // No pipe is of size 8, so pipeFor blanks the schedule and no wall is worked out from the first
  // pipe's SCH 80.
  assert.equal(wall(`8"-P-1001-A1A\n1   ${sizesApart}`), '')
  assert.equal(wall('PIPE SUPPORT A36\nELBOW 2" SCH 80 A234 GR WPB\nPIPE 2" SCH 40 A106 GR B'), '0.154')
})

test('numbers written like line classes, line numbers and welds', () => {
  const line = (text: string, lineClasses: string[] = []) => {
    const { lineNo, lineClass } = parseIso(text, { lineClasses })
    return [lineNo, lineClass]
  }
  assert.deepEqual(line('12-MAR-2026-A  21-ISO-1001-02  2-FG-204-A1A'), ['2-FG-204-A1A', 'A1A'])
  // SA stands in the place of the service, but the project knows it as a class, so it wins over
  // the last part, CS150, and comes back in the project's spelling.
  assert.deepEqual(line('3"-SA-55-CS150', ['sa']), ['3"-SA-55-CS150', 'sa'])
  assert.deepEqual(line('PIPING CLASS   SERVICE'), ['', ''])
  assert.deepEqual(line('PIPING CLASS: B2'), ['', 'B2'])
  assert.deepEqual(line('10"-N2-5606-S3B-IH', ['S3B']), ['10"-N2-5606-S3B', 'S3B'])
  assert.deepEqual(line('LINE NUMBER\n0P-4-PL-D5N-7848', ['A1A', 'D5N']), ['', 'D5N'])
  assert.deepEqual(line('LINE\nP-7848-1-1/2"-D5N-H', ['A1A', 'D5N']), ['', 'D5N'])

  // W-012 is read as W012, which shares its weldKey with W12 and so adds no second weld.
  assert.deepEqual(welds('W-12  W 12  W12  BW10  W-012'), ['BW-10', 'W12'])
  assert.deepEqual(welds('6"-W-1001-B2  N 1200 W 345  W 12\'-6"  W 8 X 31  SW 3000  SW 6000#'), [])
  // BW 6 holds a blank and its line names an elbow, so it tells of the fitting's ends; SW-7 has a
  // hyphen and stays a weld.
  assert.deepEqual(welds('ELBOW 90 BW 6 A234 GR WPB   SW-7'), ['SW-7'])
})
