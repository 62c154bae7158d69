/*
 * Checks `parseWPS` against whole forms stored as text and against short strings that each pin
 * down one reading rule. `paper` loads a stored form, and `holds` compares just the fields a test
 * names, so most tests leave the other fields open. The ASME form is the exception: there every
 * value is compared, and some of the marks as well. The short strings include near misses, where
 * an empty field is the wanted answer.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { parseWPS, type WpsFormResult } from './wps.ts'

/**
 * The path starts from this file's own directory, so the tests do not depend on where they are
 * started.
 */
const paper = (name: string) => parseWPS(readFileSync(`${import.meta.dirname}/../fixtures/wps/${name}.txt`, 'utf8'))

/**
 * Lays the wanted fields over the form and expects no change. A wrong value shows up as a
 * difference between two complete forms, which also tells what else was read.
 */
function holds(form: WpsFormResult, wanted: Partial<WpsFormResult>) {
  assert.deepEqual({ ...form, ...wanted }, form)
}

test('the ASME form with its two blocks side by side', () => {
  const form = paper('asme-qw-482')
  // The marks are split off so that the rest can be compared in full; a field added to the result
  // makes this test fail until it is listed here.
  const { found, empty, ...values } = form
  assert.deepEqual(values, {
    number: 'WPS-1-1-BA-03',
    revision: '2',
    process: 'GTAW/SMAW',
    pNos: '1',
    thkMin: '0.0625',
    thkMax: '0.864',
    diaQual: '',
    fNo: '6, 4',
    positions: 'All',
    pqr: 'PQR-011, PQR-014',
    fillers: 'ER70S-2 / E7018',
    preheat: '50',
    pwht: 'None',
    code: 'ASME IX',
  })
  assert.equal(empty, false)
  // The empty diameter must be marked as not found, and `code` must have no mark at all.
  assert.deepEqual([found.number, found.diaQual, 'code' in found], [true, false, false])
})

test('an API 1104 pipeline procedure', () => {
  holds(paper('api-1104'), {
    number: 'PL-07',
    process: 'SMAW',
    pNos: '',
    diaQual: '2.375 in. thru 12.750 in.',
    positions: '5G',
    fillers: 'E6010 / E8010-G',
    code: 'API 1104',
  })
})

test('a metric AWS procedure: units stand with the labels, the form has a revision of its own', () => {
  // Expected values are converted: 5 mm is 0.1969 in., 20 mm is 0.7874 in., and 65 °C is 149 °F.
  holds(paper('aws-d1-1-metric'), {
    number: 'FS-204',
    revision: '1',
    process: 'FCAW',
    pNos: '',
    thkMin: '0.1969',
    thkMax: '0.7874',
    positions: '2G, 3G',
    preheat: '149',
    pwht: 'None',
    code: 'AWS D1.1',
  })
})

test('a Word table, its values below their labels', () => {
  holds(paper('word-table'), {
    number: 'TX-22-A',
    revision: '0',
    process: 'GTAW/SMAW',
    pNos: '8',
    thkMax: '0.375',
    fNo: '6, 5',
    positions: '1G, 2G & 5G',
    pqr: '41, 42',
    preheat: '50',
  })
})

test('single lines', () => {
  // Text and the fields it must give. Neighbouring cases often differ in one detail: "P-No. 4"
  // behind a material counts, the "P11" of the material alone does not.
  const cases: [string, Partial<WpsFormResult>][] = [
    ['WPS No.: WPS-101Date: 2021-01-01', { number: 'WPS-101' }],
    ['WELDING PROCEDURE SPECIFICATION (WPS) No. WPS-7', { number: 'WPS-7' }],
    ['Procedure WPS-12A for shop welds', { number: 'WPS-12A' }],
    ['Doc. No.: FD-WPS-1.1-031   Rev: l', { number: 'FD-WPS-1.1-031', revision: '' }],
    ['WPS No.   Rev.   Date\nWPS-14   3   05/02/2021', { number: 'WPS-14', revision: '3' }],
    ['Rev. No.: 2', { revision: '2' }],
    ['Revision Date: 12/05/2021   Rev B', { revision: 'B' }],
    ['Supporting PQR No.(s)   PQR-101, PQR-102 and PQR-103', { pqr: 'PQR-101, PQR-102, PQR-103' }],
    ['Supporting PQR: PQR-7   Date: May 5, 2021', { pqr: 'PQR-7' }],
    ['PQR-101 supports this procedure', { pqr: '' }],
    ['Welding Process(es): GTAW / SMAW   Type(s): Manual', { process: 'GTAW/SMAW' }],
    ['Welding Process: ☒ GTAW ☐ SMAW ☐ FCAW', { process: 'GTAW' }],
    ['BASE METALS (QW-403)\nP-No. 3 Group No. 1 to P-No. 11 Group No. 2', { pNos: '3, 11' }],
    ['Base metal: SA-335 P11, P-No. 4', { pNos: '4' }],
    ['Base metal: SA-335 P11', { pNos: '' }],
    ['Base Metal: Groove 1/8 in. to 1 in.', { thkMin: '0.125', thkMax: '1' }],
    ['Thickness range (groove welds): 3 mm to 25 mm', { thkMin: '0.1181', thkMax: '0.9843' }],
    ['Thickness Range\nGroove: 3 to 25 mm', { thkMin: '0.1181', thkMax: '0.9843' }],
    ['Thickness range: 5 - 20', { thkMin: '', thkMax: '' }],
    ['Deposited thickness: Groove 0.1 - 0.5 in.', { thkMin: '', thkMax: '' }],
    ['F-No.   6   3', { fNo: '6, 3' }],
    ['Filler metal F-No. 6 and 4', { fNo: '6, 4' }],
    ['F-No.: 6   A-No.: 1', { fNo: '6' }],
    ['F-No.   6   Position: 6G', { fNo: '6', positions: '6G' }],
    ['Position of Groove: F, H   Fillet: All', { positions: 'F, H' }],
    ['Root: F-No. 6. Preheat °F: 50', { fNo: '6' }],
    ['Position(s) of Groove: 6G   Welding Progression: Uphill', { positions: '6G' }],
    ['Position(s) of Groove:\nWelding Progression: Up', { positions: '' }],
    ['Preheat Temp. Min.:  10°C', { preheat: '50' }],
    ['Preheat Temp., Min.:  Per Table 5.8', { preheat: '' }],
    ['PWHT: N/A', { pwht: 'None' }],
    ['POSTWELD HEAT TREATMENT (QW-407)   GAS (QW-408)', { pwht: '' }],
    ['QW-482 and D1.1', { code: 'AWS D1.1' }],
  ]
  for (const [text, wanted] of cases) holds(parseWPS(text), wanted)
  // Null is allowed because the parser takes unknown input; text without any welding data must
  // also come out as empty, not as an error.
  for (const text of ['', null, 'Lunch menu']) assert.equal(parseWPS(text).empty, true)
})
