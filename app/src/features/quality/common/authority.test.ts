/*
 * Checks who may sign: missingCert compares one certificate with the rules of a project, and
 * staffOf finds the person behind a signer.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { missingCert, staffOf } from './authority.ts'
import type { StaffRecord } from './records.ts'

const DAY = '2026-05-10'

test('one current certification of those that the project names is enough', () => {
  const rules = [
    { kind: 'hold', cert: 'CWI' },
    { kind: 'hold', cert: 'API 570' },
    { kind: 'turnover', cert: 'CWI' },
    { kind: 'itp', cert: ' ' },
  ]
  // Each call stands for a person with just this one certificate.
  const check = (kind: string, type: string, expires: string) =>
    missingCert(kind, [{ type, expires }], { mode: 'warn', rules }, DAY)
  // A certificate still counts on its last day, and neither case nor spaces matter.
  assert.equal(check('hold', ' cwi', DAY), undefined)
  assert.equal(check('hold', 'CWI', '2026-05-09'), 'CWI or API 570')
  assert.equal(check('hold', 'API 570', 'no expiry'), undefined)
  // A completion certificate ("mc") is held against the turnover rule, which asks for CWI alone.
  assert.equal(check('mc', 'API 570', ''), 'CWI')
  // A rule with a blank certification asks for nothing.
  assert.equal(check('itp', '', ''), undefined)
  assert.equal(check('spool', '', ''), undefined)
})

test('a signer is found among the staff by the link, else by the name', () => {
  const staff = [
    { id: 'a', name: 'Ann Lee' },
    { id: 'b', name: 'Bo Ek' },
  ] as StaffRecord[]
  assert.equal(staffOf({ name: ' ann lee ' }, staff)?.id, 'a')
  // The link wins over the name, which here belongs to somebody else.
  assert.equal(staffOf({ name: 'Ann Lee', staffId: 'b' }, staff)?.id, 'b')
  assert.equal(staffOf({ name: 'Cy' }, staff), undefined)
})
