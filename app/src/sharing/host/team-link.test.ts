/*
 * Checks where documents are kept: in the app's own folder without a link, and in the team folder
 * once one is written. If that folder cannot be reached, documentsIn has to throw and not fall
 * back.
 */
import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { SNAPSHOT } from './team-files.ts'
import { documentsIn, writeLink } from './team-link.ts'

test('no document is kept elsewhere while the team folder is out of reach', () => {
  const folder = mkdtempSync(join(tmpdir(), 'link-'))
  assert.equal(documentsIn(folder), join(folder, 'documents'))

  const dir = join(folder, 'drive')
  mkdirSync(dir)
  writeFileSync(join(dir, SNAPSHOT), '{}')
  writeLink(folder, { dir, memberId: 'ann', name: 'Ann', computer: 'desk', place: '', seen: 0, sent: 0 })
  assert.equal(documentsIn(folder), join(dir, 'documents'))

  // First the directory is missing, then it exists without the snapshot; its mere existence must
  // not be enough.
  renameSync(dir, `${dir}-away`)
  assert.throws(() => documentsIn(folder), /out of reach/)
  // The empty place of a drive that is not connected.
  mkdirSync(dir)
  assert.throws(() => documentsIn(folder), /out of reach/)
  rmSync(folder, { recursive: true })
})
