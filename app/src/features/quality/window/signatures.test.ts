/*
 * Checks when the fingerprint of a signed record changes and when it must not. hashOf makes the
 * given record the only weld in the database and has recHash work on it. That needs the weld kind
 * that installSignatures registers; the first test does this for the whole process, and the script
 * in the second does it again for its own.
 */
import assert from 'node:assert/strict'
import { execFileSync } from 'node:child_process'
import { test } from 'node:test'
import type { Database } from '../../../base/kernel/common/records.ts'
import { replaceDb } from '../../../base/kernel/window/database.ts'
import { database, weld } from '../../welding/testing/records.ts'
import { installSignatures, recHash } from './signatures.ts'

const SIGNED = { ...weld('w'), system: 'Lube oil', size: '2', visual: 'Accept' as const }

function hashOf(record: object): string {
  replaceDb({ ...database({}), welds: [record] } as Database, 'start')
  return recHash({ recType: 'weld', recId: 'w', extra: null, scope: '' })
}

test('a fingerprint changes with what people wrote, and with nothing else', () => {
  installSignatures()
  const signed = hashOf(SIGNED)
  const { visual, ...others } = SIGNED
  // The same fields in another order, with volatile and underscored ones added, must give the same
  // result.
  assert.equal(hashOf({ visual, ...others, updated: '2026-05-04', sigIds: ['s'], _by: 'Bob', _at: 7 }), signed)
  // One field missing, one altered and one added: each has to show.
  for (const record of [others, { ...SIGNED, visual: 'Reject' }, { ...SIGNED, notes: 'Undercut' }])
    assert.notEqual(hashOf(record), signed)
})

test('every computer finds the same fingerprint, whatever its language', () => {
  // Lithuanian takes "system" before "size".
  const script = `
    const { installSignatures, recHash } = await import(${JSON.stringify(import.meta.resolve('./signatures.ts'))})
    const { replaceDb } = await import(${JSON.stringify(import.meta.resolve('../../../base/kernel/window/database.ts'))})
    installSignatures()
    replaceDb(${JSON.stringify({ ...database({}), welds: [SIGNED] })}, 'start')
    console.log(recHash({ recType: 'weld', recId: 'w', extra: null, scope: '' }))`
  // The language is set for a separate process, which takes it up at its start.
  const env = { ...process.env, LC_ALL: 'lt_LT.UTF-8' }
  const there = execFileSync(process.execPath, ['--input-type=module', '-e', script], { env, encoding: 'utf8' })
  assert.equal(there.trim(), hashOf(SIGNED))
})
