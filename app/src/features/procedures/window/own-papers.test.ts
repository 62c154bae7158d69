/*
 * Prints the procedure builder's own papers to real PDFs and checks that the program's readers get
 * the same data back. Each test builds a record, sends its page through rendering and text
 * extraction, parses the text and compares the result with the record or with the register rows
 * made from it. A change to a printed form or to its reader can therefore fail here although each
 * still works alone. The accepted PQRs in PROCEDURES are shared by three of the tests, which only
 * read them.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { renderPdf } from '../../../base/desktop/printing.ts'
import { readDocument } from '../../../papers/documents/host/read-document.ts'
import { parsePQR } from '../../../papers/readers/forms/pqr.ts'
import { parseWPQ } from '../../../papers/readers/forms/wpq.ts'
import { parseWPS } from '../../../papers/readers/forms/wps.ts'
import { classify } from '../../../papers/readers/kinds/document-kind.ts'
import { steelOf } from '../../../trade/steels.ts'
import { r3 } from '../../../trade/typed-values.ts'
import { wbUts } from '../common/coupon-tests.ts'
import { qualificationRows, registerRow } from '../common/filing.ts'
import { newPqr, newWpq, newWps, preapprovedWps } from '../common/new-papers.ts'
import type { PqrRecord, WpqRecord, WpsDocRecord } from '../common/records.ts'
import { metalBlock, type TemplateKey } from '../common/templates.ts'
import { printedPqr } from './print/pqr.ts'
import { printedWpq } from './print/wpq.ts'
import { printedWps } from './print/wps.ts'

/** What whoever gets the PDF can read of it. */
async function sent(page: string): Promise<string> {
  // Each call has a folder of its own, so papers never overwrite one another.
  const folder = mkdtempSync(join(tmpdir(), 'own-papers-'))
  try {
    const file = join(folder, 'paper.pdf')
    writeFileSync(file, await renderPdf(page))
    // The await has to stay inside the try: returning the bare promise would let finally delete
    // the folder while the file is still being read.
    return (await readDocument(file)).text ?? ''
  } finally {
    rmSync(folder, { recursive: true })
  }
}

/**
 * The date and company are fixed, so the result does not depend on the day of the run or on stored
 * papers.
 */
const started = (number: string) => ({ id: number, number, date: '2026-05-03', company: 'Harlow Pipe Works' })

/**
 * The template gives the procedure, and the values here add what a tested coupon has. What is
 * passed in fields comes last and replaces either, as the heat treatment of the first procedure
 * does.
 */
function testedPqr(key: TemplateKey, fields: Partial<PqrRecord> = {}): PqrRecord {
  return {
    ...newPqr(started('HPW-21'), key),
    wpsPrelim: 'pWPS-7',
    welder: 'D101',
    witness: 'K. Holm',
    lab: 'Calder Testing Laboratory, Newport',
    labReport: 'CT-4471',
    result: 'Accepted',
    tension: [
      { width: '0.752', thk: '0.43', load: '24,100', breakIn: 'Base metal' },
      { width: '0.749', thk: '0.431', load: '23,800', breakIn: 'Weld' },
    ],
    bends: [
      { type: 'Face', result: 'Accept', remarks: '' },
      { type: 'Root', result: 'Accept', remarks: '1/16 in. opening' },
    ],
    ...fields,
  }
}

/** Those of the record that the form shows, as the reader names them. */
function asRead(pqr: PqrRecord): Partial<ReturnType<typeof parsePQR>> {
  // The strict comparison tells a missing field from an empty one, so whatever the record lacks
  // becomes '' here, as the reader gives it.
  const { number, date = '', wpsPrelim = '', company = '', welder = '', lab = '', labReport = '' } = pqr
  const { form = 'pipe', od = '', thk = '' } = pqr.coupon
  const { position = '', preheat = '', interpass = '', pwht = '', backingGas = '' } = pqr
  const metal = ({ spec = '', p = '', g = '' }) => ({ spec, p, g })
  // The area is written out because both specimens round to it: 0.752 × 0.43 = 0.32336 and 0.749 ×
  // 0.431 = 0.322819, each 0.323. Changing their sizes in testedPqr means changing it here too.
  // The load loses its comma, so 24,100 is expected as 24100.
  return {
    ...{ number, date, wpsPrelim, company, welder, lab, labReport, code: pqr.code ?? 'asme' },
    ...{ position, preheat, interpass, pwht, backingGas, progression: pqr.progression as 'Uphill' },
    coupon: { form, od, thk },
    base1: metal(pqr.base1),
    base2: metal(pqr.base2),
    processes: pqr.processes.map(({ process, type, filler = '', fNo = '', size = '', deposit = '' }) => ({
      ...{ process, type: type as 'Manual', filler, fNo, size, deposit },
    })),
    tension: (pqr.tension ?? []).map(specimen => ({
      ...{ width: specimen.width!, thk: specimen.thk!, area: '0.323', load: specimen.load!.replace(',', '') },
      ...{ uts: String(wbUts(specimen)), breakIn: specimen.breakIn as 'Weld' },
    })),
    bends: pqr.bends as ReturnType<typeof parsePQR>['bends'],
    result: pqr.result,
  }
}

/**
 * The second procedure joins two different base metals and has a further test, so that a reader
 * that mixed up base1 and base2 would be caught.
 */
const PROCEDURES: PqrRecord[] = [
  testedPqr('cs-pipe', { pwht: '1150 °F, 1 h' }),
  testedPqr('ss-pipe', { base2: metalBlock(steelOf('A106 Gr B')), otherTests: 'Macro of two sections: no defects' }),
  testedPqr('cs-plate-fcaw'),
  testedPqr('pipeline-smaw'),
]

test('a printed PQR is read whole, under each code', async () => {
  for (const pqr of PROCEDURES) {
    const text = await sent(printedPqr(pqr))
    // What remains in read is compared whole, so a field newly returned by the reader fails the
    // test until asRead knows it.
    const { found: _, empty, ...read } = parsePQR(text)
    assert.deepEqual(read, asRead(pqr))
    assert.equal(classify(text), '', 'the procedure builder takes it')
    assert.equal(empty, false)
  }
})

test('a WPS gives the register of a client the same row as that of its author, signed or not', async () => {
  const signed = { preparedBy: 'Ann Moss', approvedBy: 'Paul Adler', approvedDate: '2026-06-01' }
  for (const [at, pqr] of PROCEDURES.entries()) {
    // Spreading false adds nothing: the first and third WPS are signed, the second and fourth are
    // not.
    const wps: WpsDocRecord = { ...newWps(started('CS-12'), pqr), rev: '2', ...(at % 2 === 0 && signed) }
    // Three copies that differ only in their long numbers, such as HPW-PQR-2026-031, check that a
    // list of several PQRs is read back in full.
    const pqrs = [31, 32, 33].map(no => ({ ...pqr, number: `HPW-PQR-2026-0${no}` }))
    const text = await sent(printedWps(wps, pqrs))
    // The id of the builder's record exists only on the author's side and is not printed, so it is
    // left out of the comparison.
    const { builderId: _, ...registered } = registerRow(wps, pqrs)
    const row = { ...registered, basis: '' }
    // Fillers, preheat and heat treatment are taken out of the row and compared with the WPS
    // itself below.
    const { found: _found, empty, fillers, preheat, pwht, thkMax, ...read } = parseWPS(text)
    // The paper prints "Unlimited" where the register row has an empty limit.
    assert.deepEqual({ ...read, thkMax: thkMax.replace('Unlimited', '') }, row)
    assert.equal(fillers, wps.processes.map(({ filler }) => filler).join(' / '))
    assert.deepEqual([preheat, pwht, empty], [wps.preheat, wps.pwht, false])
    assert.equal(classify(text), 'wps')
  }
})

test('a WPS that needs no test of its own says so to its reader', async () => {
  const limits = { thkMin: '0.125', thkMax: '1.5', positions: 'All', diameter: '1" OD and over' }
  for (const [basis, row] of [
    ['swps', { basis: 'SWPS', pqr: 'SWPS B2.1-1-021' }],
    ['prequalified', { basis: 'Prequalified', pqr: '' }],
  ] as const) {
    // The designation is set in both cases, yet the prequalified WPS is expected to name no PQR:
    // it must not be taken from a field that its basis does not use.
    const wps = { ...preapprovedWps(started('CS-12'), basis), ...limits, swps: { designation: 'B2.1-1-021' } }
    const read = parseWPS(await sent(printedWps(wps, [])))
    // Laying the expected values over what was read must change nothing. This checks just the
    // fields named here and leaves the others open.
    assert.deepEqual({ ...read, ...row, ...{ thkMin: '0.125', thkMax: '1.5', number: 'CS-12' } }, read)
  }
})

test('a welder’s test qualifies him at his next employer for what it does here', async () => {
  for (const { code } of PROCEDURES) {
    // One template stands for each code, and a procedure without a code counts as ASME.
    const key = { asme: 'cs-pipe', d11: 'cs-plate-fcaw', api1104: 'pipeline-smaw' } as const
    const wpq: WpqRecord = {
      ...newWpq(started('WPQ-9'), key[code ?? 'asme']),
      ...{ stamp: 'D101', welderName: 'Dana Reyes', wps: 'CS-12', visual: 'Accept', result: 'Accepted' },
      ...{ examiner: 'K. Holm', lab: 'CT-4490', bends: [{ type: 'Face', result: 'Accept' }] },
    }
    const text = await sent(printedWpq(wpq))
    const { name, stamp, wpqNo, wpsFollowed, qualDate, quals } = parseWPQ(text)
    assert.deepEqual([name, stamp, wpqNo], ['Dana Reyes', 'D101', 'WPQ-9'])
    assert.deepEqual([wpsFollowed, qualDate], ['CS-12', '2026-05-03'])
    // Both sides are brought to one form first. The smallest thickness goes through r3 as a
    // number, but an empty one stays empty, since Number('') would make it 0. "Unlimited" becomes
    // the empty limit of the record.
    assert.deepEqual(
      quals.map(({ found: _, minThk = '', maxThk, ...row }) => ({
        ...{ ...row, minThk: minThk && String(r3(Number(minThk))), maxThk: maxThk.replace('Unlimited', '') },
      })),
      qualificationRows(wpq).map(({ process, minThk, maxThk, diaQual, positions, fNo }) => ({
        ...{ process, minThk, maxThk, diaQual, positions, fNo },
      })),
    )
    assert.equal(classify(text), 'wpq')
    // The same test with only its result changed must be reported as a failure, while the accepted
    // one gives none.
    assert.match(parseWPQ(await sent(printedWpq({ ...wpq, result: 'Rejected' }))).failure, /Rejected/)
    assert.equal(parseWPQ(text).failure, '')
  }
})
