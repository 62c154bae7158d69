/*
 * Checks the rights of the data folder on systems that have POSIX modes.
 */
import assert from 'node:assert/strict'
import { chmodSync, mkdtempSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { makeOwnFolder } from './files.ts'

test('no other user can look into the data folder, old or new', { skip: process.platform === 'win32' }, () => {
  const old = mkdtempSync(join(tmpdir(), 'own-'))
  chmodSync(old, 0o755)
  // Creating a folder that exists leaves its mode alone, so the old one gets from 755 to 700 only
  // by the separate change of rights.
  for (const folder of [old, join(old, 'new')]) {
    makeOwnFolder(folder)
    assert.equal(statSync(folder).mode & 0o777, 0o700)
  }
  rmSync(old, { recursive: true })
})
