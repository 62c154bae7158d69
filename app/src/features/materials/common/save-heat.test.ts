/*
 * Checks which values updateHeat lets into a heat that the register already has, first from a
 * workbook and then from a PDF.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { updateHeat } from './save-heat.ts'

test('a list of received heats leaves them their certificates', () => {
  const heat = { id: 'm', projectId: 'p', heat: 'A1', certNo: 'C-7', doc: 'c-7.pdf', docName: 'C-7.pdf' }
  // The blank certNo is dropped, and a workbook does not displace a PDF; only the size gets in.
  updateHeat(heat, { heat: 'A1', certNo: '', size: '6', doc: 'list.xlsx', docName: 'List.xlsx' })
  assert.deepEqual(heat, { ...heat, certNo: 'C-7', size: '6', doc: 'c-7.pdf', docName: 'C-7.pdf' })
  // A PDF is no list, so it does replace the earlier document.
  updateHeat(heat, { doc: 'new.pdf', docName: 'C-7 rev 1.pdf' })
  assert.equal(heat.doc, 'new.pdf')
})
