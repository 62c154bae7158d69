/*
 * Pins down how records and documents are numbered and how a project is recognised in a subject
 * line. The numbering cases cover a fresh number, one already taken on saving, and one built on a
 * project's letters. The cases for names set matches beside near misses.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { freeRef, namesProject, nextNumber, nextRef, projectCode } from './references.ts'

test('a new record gets one more than the highest number', () => {
  // The highest number counts whatever its prefix: IR-999 leads to NCR-1000, which outgrows three
  // digits. Of AUD-2024-003 only the 003 counts, so 15 is the highest and 016 follows.
  for (const [refs, next] of [
    [[], 'NCR-001'],
    // What follows the digits makes no number.
    [['NCR-007', 'NCR-012A'], 'NCR-008'],
    [['IR-999'], 'NCR-1000'],
    [['15', undefined, '', 'AUD-2024-003'], 'NCR-016'],
  ] as const) {
    assert.equal(
      nextRef(
        'NCR',
        refs.map(ref => ({ ref })),
      ),
      next,
    )
  }
})

test('who saves second gets the next number of the same series', () => {
  const taken = ['CI-001', 'CI-002', 'RFI-009'].map(ref => ({ ref }))
  // CI-004 is free and stays, though CI-003 is free as well. CI-002 is taken and moves on to
  // CI-003.
  assert.deepEqual(
    ['CI-002', 'CI-004', 'RFI-009'].map(ref => freeRef(ref, taken)),
    ['CI-003', 'CI-004', 'RFI-010'],
  )
})

test('a document gets the next number that is free, after the letters of its project', () => {
  assert.equal(nextNumber('PQR', []), 'PQR-001')
  // Small letters and a leading space do not hide a number that is in use.
  assert.equal(nextNumber('PQR', ['PQR-002', ' pqr-003']), 'PQR-004')
  // Numbers in the second list count as taken, too, and the 2600 belongs to the prefix.
  assert.equal(nextNumber('ITP-2600', [], ['ITP-2600-001']), 'ITP-2600-002')
  assert.deepEqual(
    ['Powerhouse piping', 'Ölhafen 3', 'U-5'].map(name => projectCode({ name })),
    ['POWE', 'ÖLHA', 'U5'],
  )
})

test('a subject names a project by its name or its number', () => {
  // A number must match whole: 26-0231 is not 26-023, nor Unit 51 Unit 5. A shared year, month,
  // material or everyday word such as repair is not enough.
  const cases: [subject: string, name: string, isNamed: boolean][] = [
    ['NCR-001 Projekt 26-023 Brewery', '26-023 Brewery', true],
    ['NCR-001 / 26-023', '26-023 Brewery', true],
    ['NCR-001 of the north  yard', 'North Yard', true],
    ['NCR-001 repair of weld 7', 'Repair', false],
    ['NCR-001 of 26-0231', '26-023 Brewery', false],
    ['NCR-001 of Unit 51', 'Unit 5', false],
    ['Outage 2027: NCR-001', 'Turnaround 2027', false],
    ['Weld log 2027-05', 'Turnaround 2027-05', false],
    ['NCR-001 of a P91 weld', 'Boiler P91 repair', false],
  ]
  for (const [subject, name, isNamed] of cases) assert.equal(namesProject(subject, name), isNamed, subject)
})
