// Three long specifications, each with traps of its own: numbered clauses with tables between running headers, an
// agency's orders without "shall", and numbers that stand alone on their lines.
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { parseSpec } from './parse-spec.ts'
import type { ParsedSpec, SpecMeta } from './records.ts'

/**
 * Runs the parser over whole specification texts and compares the result with what a reader should
 * find in them. Each entry of SPECIFICATIONS is keyed by the name of its file in the fixtures
 * folder and becomes one test. The test parses the file once and then checks the document's data,
 * chosen requirements, the full list of extents and chosen values, in that order. The first failed
 * check ends that test, so later differences show only after it passes.
 */
const read = (name: string) => parseSpec(readFileSync(join(import.meta.dirname, '../fixtures', name), 'utf8'))

interface Expected {
  /**
   * Compared as a whole, so a field that the document lacks is expected as an empty string, like
   * the date of the city's orders.
   */
  meta: SpecMeta
  /** Clause and some words of what a quality manager must not miss. */
  asked: [clause: string, words: RegExp][]
  /**
   * One line for each extent: percentage, method, joints, line class and clause, with absent parts
   * left out. "10% RT butt 7.3.2" thus has no line class, and "100% RT 7.3.2" has no joints
   * either.
   */
  nde: string[]
  /**
   * Only the values named here are compared; others that the parser reads go unchecked.
   */
  values: Partial<ParsedSpec['values']>
}

/**
 * To add a case, put the text in the fixtures folder and use its file name as the key.
 */
const SPECIFICATIONS: Record<string, Expected> = {
  'operator-numbered-clauses.txt': {
    meta: {
      docNo: 'LME-PIP-SP-0031',
      rev: '4',
      title: 'SHOP AND FIELD WELDING OF PROCESS PIPING',
      date: '2025-03-17',
    },
    asked: [
      ['4.1', /inspection and test plan shall be submitted for approval/],
      ['4.6', /notice of hold and witness points: for hold .* in the field, 48 hours/],
      ['5.1.1', /Each WPS shall be supported by a PQR/],
      ['5.1.2', /Hardness shall not exceed 200 HB/],
      ['5.3.3', /Low hydrogen electrodes/],
      ['7.1.3', /All welds shall be visually examined over their full length before/],
      ['7.2.3', /requires the written consent/],
      ['7.3.1', /Line class: D4 · Service: Hydrogen · Butt welds: 100% RT/],
      ['7.3.5', /two further welds by the same welder/],
      ['8.2', /Not more than two repairs/],
      ['9.3', /The pressure test is a hold point/],
      ['12.1', /It shall contain: the weld map and the weld log; .* material test reports$/],
    ],
    nde: [
      '5% RT butt A1 7.3.1',
      '10% RT butt B2 7.3.1',
      '10% MT/PT socket, fillet B2 7.3.1',
      '10% MT/PT branch B2 7.3.1',
      '20% RT butt C3 7.3.1',
      '20% MT/PT socket, fillet C3 7.3.1',
      '20% MT/PT branch C3 7.3.1',
      '100% RT butt D4 7.3.1',
      '100% MT/PT socket, fillet D4 7.3.1',
      '100% UT branch D4 7.3.1',
      '10% RT butt 7.3.2',
      '100% RT 7.3.2',
      '100% MT 7.3.2',
    ],
    values: {
      continuityMonths: 6,
      repairLimit: 3.5,
      findingCloseDays: 21,
      hydro: { factor: 1.5, holdMinutes: 30 },
      calibrationMonths: 6,
      turnoverDays: 30,
      retentionYears: 10,
    },
  },
  'city-orders-without-shall.txt': {
    meta: { docNo: '15105', rev: '', title: 'WELDED STEEL PIPING FOR STEAM AND WATER', date: '' },
    asked: [
      ['1.03.A', /Submit the following .*: Welding procedure specifications .*; Resumes/],
      ['1.04.A', /^Welders: Qualified to ASME Section IX/],
      ['1.04.B', /technicians hold ASNT Level II/],
      ['1.04.D', /Notify the Engineer 48 hours before/],
      ['3.01.C', /Do not weld when the pipe is wet/],
      ['3.02.B', /After the root pass, allow the Engineer to inspect/],
      ['3.03.A', /Inspect every weld over its full length/],
      ['3.03.E', /Repair defective welds/],
      ['3.04.A', /Test steam and condensate lines with water/],
    ],
    nde: ['100% RT butt 3.03.B.1', '10% RT butt 3.03.B.2', '5% RT butt 3.03.B.3', '100% MT socket 3.03.C'],
    // Steam lines are tested for four hours, water lines for two.
    values: { repairLimit: 5, hydro: { factor: 1.5, holdMinutes: 120 }, retentionYears: 3 },
  },
  'pipeline-numbers-alone.txt': {
    meta: { docNo: 'NGT-4100-LN-CO-SPE-017', rev: 'C2', title: 'Construction of steel pipelines', date: '' },
    asked: [
      ['2.1', /presented for approval four weeks before/],
      ['2.2', /welding inspectors are to hold certificates/],
      ['3.2', /Continuity of qualification ends after six months/],
      ['3.3', /Line-up clamps are not to be removed/],
      ['4.4', /testing is to be increased to 100 per cent/],
      ['4.5', /Cracks are not acceptable/],
      ['6.1', /1\.3 times the maximum operating pressure/],
      ['7.1', /^For each weld the weld book is to give/],
    ],
    nde: ['10% RT/UT butt 4.2', '100% RT/UT butt 4.2', '100% RT/UT butt 4.2', '100% RT/UT butt 4.2'],
    values: { continuityMonths: 6, hydro: { factor: 1.3, holdMinutes: 480 }, calibrationMonths: 12 },
  },
}

for (const [name, expected] of Object.entries(SPECIFICATIONS)) {
  test(name, () => {
    const { meta, reqs, values } = read(name)
    assert.deepEqual(meta, expected.meta)
    // Clause and words must meet in the same requirement, though several may share a clause. A
    // pattern with ^ or $ also fixes where the requirement's text begins or ends, as in 12.1,
    // which must close with the material test reports.
    for (const [clause, words] of expected.asked)
      assert.ok(
        reqs.some(req => req.clause === clause && words.test(req.text)),
        `${clause} ${words}`,
      )
    const extents = values.nde.map(({ pct, method, joints, lineClass, clause }) =>
      [`${pct}%`, method, joints, lineClass, clause].filter(Boolean).join(' '),
    )
    // Order and repeats count: clause 4.2 of the pipeline text must give its 10% extent first and
    // then three equal ones at 100%. A missed or additional extent fails as well.
    assert.deepEqual(extents, expected.nde)
    // Each value is compared in full, so hydro must have exactly the expected factor and hold
    // time, in minutes: 480 for the pipeline.
    for (const [value, wanted] of Object.entries(expected.values))
      assert.deepEqual(values[value as keyof typeof values], wanted, value)
  })
}
