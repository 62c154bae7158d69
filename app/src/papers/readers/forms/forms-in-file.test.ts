/*
 * Checks how formsIn cuts the text of a file into forms, so that a parser sees no values from a
 * neighbouring form. Papers from fixtures or written inline are joined, cut for one kind, and the
 * parts are parsed, counted or compared. Expected rows pair the page where a form begins with
 * values that would differ had the wrong pages been joined.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { formsIn } from './forms-in-file.ts'
import { parsePQR } from './pqr.ts'
import { parseWPQ } from './wpq.ts'
import { parseWPS } from './wps.ts'

const paper = (name: string) => readFileSync(`${import.meta.dirname}/../fixtures/${name}.txt`, 'utf8')
/**
 * formsIn splits at the form feed, so the nth paper given here is page n.
 */
const file = (...papers: string[]) => papers.join('\n\f\n')

test('each certificate of a file keeps its own welder, ranges and day', () => {
  const backside = 'Laboratory report\nVisual examination   Accept'
  const tests = formsIn(file(paper('wpq/asme-qw-484a'), backside, paper('wpq/boxes'), paper('wps/aws-boxes')), 'wpq')
  assert.deepEqual(
    tests.map(({ text, page }) => {
      const { stamp, qualDate, quals } = parseWPQ(text)
      return [page, stamp, qualDate, ...quals.map(({ maxThk }) => maxThk)]
    }),
    [
      [1, 'K207', '2021-03-15', '0.308', '0.556'],
      [3, 'AOD', '2025-03-04', '0.436'],
    ],
  )
  // Without a form feed both count as page 1; the cut comes from the second title, more than six
  // lines below the first.
  const two = formsIn(`${paper('wpq/asme-qw-484a')}\n${paper('wpq/boxes')}`, 'wpq')
  assert.deepEqual(
    two.map(({ text, page }) => [page, parseWPQ(text).stamp]),
    [
      [1, 'K207'],
      [1, 'AOD'],
    ],
  )
  // Two processes of one welder, each with its certificate.
  const of = (process: string) => `WELDER TEST RECORD\nWelder   Ann Moss   Stamp   K7\nProcess   ${process}`
  assert.equal(formsIn(file(of('GTAW'), of('SMAW')), 'wpq').length, 2)
  assert.equal(formsIn(file(of('GTAW'), of('GTAW')), 'wpq').length, 1)
})

test('a procedure is read without the record that supports it, which names it too', () => {
  const front = 'WELDING PROCEDURE SPECIFICATION\nWPS No.   HW-1\nWelding process   GTAW'
  const back = 'WPS No.   HW-1\nPreheat Temp. Min.   50 °F'
  // Its process, number and preheat all differ from the procedure's, so 300 in place of 50 below
  // would mean that the record was joined to it.
  const record =
    'PROCEDURE QUALIFICATION RECORD\nPQR No.   Q-1   WPS No.   HW-1P\nWelding process   SMAW\nPreheat   300 °F'
  const next = front.replace('HW-1', 'HW-2')
  assert.deepEqual(
    formsIn(file(front, back, record, 'Tensile test   Preheat   300 °F', next), 'wps').map(({ text, page }) => {
      const { number, process, preheat } = parseWPS(text)
      return [page, number, process, preheat]
    }),
    [
      [1, 'HW-1', 'GTAW', '50'],
      [5, 'HW-2', 'GTAW', ''],
    ],
  )
  const records = formsIn(file(front, back, record, 'Tensile test   Preheat   300 °F', next), 'pqr')
  assert.deepEqual(
    records.map(({ text, page }) => [page, parsePQR(text).number, parsePQR(text).preheat]),
    [[3, 'Q-1', '300']],
  )
  // Even null gives one form, with empty text.
  assert.deepEqual(formsIn(null, 'wps'), [{ text: '', page: 1 }])
})
