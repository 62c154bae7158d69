/*
 * Checks how file dialogs call zenity and read its answer, without opening one. A fake zenity,
 * placed first in `PATH`, echoes its arguments or plays a given outcome.
 */
import assert from 'node:assert/strict'
import { chmodSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { chooseFiles, chooseSavePlace } from './file-dialogs.ts'
import { systemDesktop } from './system-desktop.ts'

const BACKUP = { name: 'QC backup', extensions: ['json'] }

/** In place of zenity a program that says how it was called, or does what `script` says. */
function dialogProgram(script = `printf '%s\\n' "$@"`): void {
  // Built on the original `PATH`, so each fake replaces the one before.
  const folder = mkdtempSync(join(tmpdir(), 'dialog-'))
  writeFileSync(join(folder, 'zenity'), `#!/bin/sh\n${script}\n`)
  chmodSync(join(folder, 'zenity'), 0o755)
  process.env.PATH = `${folder}:${PATH}`
}
const { PATH } = process.env

test('the dialogs on Linux', { skip: process.platform !== 'linux' }, async () => {
  dialogProgram()
  // The fake prints one argument per line. The awkward name must arrive whole, as no shell reads
  // it.
  const asked = (await chooseSavePlace('Save backup', '-a "b"; $(c).json', BACKUP))!.split('\n')
  for (const part of ['--save', '--title=Save backup', '--file-filter=QC backup | *.json *.JSON'])
    assert.ok(asked.includes(part), part)
  assert.ok(asked.some(part => part.startsWith('--filename=/') && part.endsWith('/-a "b"; $(c).json')))

  // A slash would make `Audit AUD-26` a folder, so it arrives as a hyphen.
  const proposed = await systemDesktop.saveFile({ title: '', name: 'Audit AUD-26/04.json', type: BACKUP })
  assert.match(proposed!, /^--filename=.*\/Audit AUD-26-04\.json$/m)

  dialogProgram(`printf '/a/Ü 1.json\\n/b.json\\n'`)
  assert.deepEqual(await chooseFiles('Restore backup', BACKUP, true), ['/a/Ü 1.json', '/b.json'])

  // Code 1 means Cancel: an empty list for opening, null for saving.
  dialogProgram('exit 1')
  assert.deepEqual(await chooseFiles('Restore backup', BACKUP), [])
  assert.equal(await chooseSavePlace('Save backup', 'a.json', BACKUP), null)

  // Any other code is a failure, told with the program's own error text.
  dialogProgram('echo "cannot open display" >&2; exit 255')
  await assert.rejects(chooseFiles('Restore backup', BACKUP), /did not open: cannot open display/)
  process.env.PATH = '/nowhere'
  await assert.rejects(chooseFiles('Restore backup', BACKUP), /needs the program zenity/)
  process.env.PATH = PATH
})
