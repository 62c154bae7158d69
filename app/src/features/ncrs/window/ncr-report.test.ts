/*
 * Prints NCRs to PDF and reads them back, to prove that the printed page and the reader of
 * incoming NCRs agree on the fields. Each record goes through ncrHtml and renderPdf into a file,
 * then through readDocument and parseNCR, and the result must equal the record it came from. The
 * database is filled first, with a signature for one of the records.
 */
import assert from 'node:assert/strict'
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { renderPdf } from '../../../base/desktop/printing.ts'
import { replaceDb } from '../../../base/kernel/window/database.ts'
import { readDocument } from '../../../papers/documents/host/read-document.ts'
import { parseNCR } from '../../../papers/readers/correspondence/ncr.ts'
import { classify } from '../../../papers/readers/kinds/document-kind.ts'
import { database } from '../../welding/testing/records.ts'
import { type NcrRecord, newNcr } from '../common/ncrs.ts'
import { ncrHtml } from './ncr-report.ts'

const NCR: NcrRecord = newNcr({
  id: 'a',
  projectId: 'p',
  ref: 'Q-014',
  date: '2026-05-14',
  title: 'Undercut',
  weldNo: 'W-12',
  location: 'ISO-1042 / SP-3',
  requirement: 'B31.3 Table 341.3.2',
  description: 'Undercut 1/16 in. deep over 2 in. at the cap.\nFound at visual examination.',
  raisedBy: 'Dana Reyes',
  cause: 'Travel too fast: amps above the WPS.',
  disposition: 'Repair',
  dispositionNote: 'Grind out and weld again by WPS-012.',
  action: 'Toolbox talk on travel speed.\nCheck amps daily.',
  due: '2026-05-28',
})

/**
 * Most of its details are left out, and the page prints a dash for an empty one. The reader must
 * not take such dashes for values.
 */
const OPEN = newNcr({
  id: 'b',
  projectId: 'p',
  ref: 'NCR-015',
  date: '2026-05-14',
  title: 'Wrong filler',
  raisedBy: 'Ann Moss',
})

const CLOSED: NcrRecord = {
  ...NCR,
  ...{ status: 'Closed', closedDate: '2026-05-28', verification: 'Repaired weld accepted by MT.' },
  // It goes on over a page.
  action: Array.from({ length: 40 }, (_, at) => `Step ${at + 1} of the repair is shown to the foreman.`).join('\n'),
}

test('a printed NCR is read whole: just raised, signed, or closed on its second page', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'ncr-'))
  const signature = { id: 's', recType: 'ncr', recId: 'a', name: 'Ann Moss', role: 'QC Manager', hash: '', scope: '' }
  // It belongs to id "a", which NCR and CLOSED share, so OPEN is printed unsigned. The signer's
  // name, role and note must not leak into the fields that are read.
  const signatures = [
    { ...signature, at: '2026-05-20T10:30:00.000Z', meaning: 'Disposition approved', note: 'As agreed on site' },
  ]
  replaceDb({ ...database({}), signatures } as Parameters<typeof replaceDb>[0], 'start')
  try {
    for (const ncr of [OPEN, NCR, CLOSED]) {
      const file = join(folder, 'ncr.pdf')
      writeFileSync(file, await renderPdf(ncrHtml(ncr)))
      const { text } = await readDocument(file)
      const { found: _, empty: _empty, ...read } = parseNCR(text)
      // Neither id is a field of the form, and the verification is left out of the comparison. The
      // strict comparison also fails on a surplus key on either side.
      const { id: _id, projectId: _project, verification: _verification, ...shown } = ncr
      assert.deepEqual(read, shown)
      assert.equal(classify(text), 'ncr')
    }
  } finally {
    rmSync(folder, { recursive: true })
  }
})
