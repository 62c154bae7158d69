import assert from 'node:assert/strict'
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import test from 'node:test'
import { documentStore, keepCopy } from './keep-document.ts'

test('documents of one name are kept side by side, under names that every system takes', async t => {
  t.mock.timers.enable({ apis: ['Date'], now: 1_767_225_600_000 })
  const folder = mkdtempSync(join(tmpdir(), 'keep-'))
  const documents = join(folder, 'documents')
  const { find, keep } = documentStore(async () => documents)
  const report = join(folder, 'Report #3 (rev A).pdf')
  writeFileSync(report, 'RT')
  assert.equal(await keepCopy(documents, 'a/b c', report), 'abc/mjuohs00-Report _3 (rev A).pdf')
  assert.equal(await keepCopy(documents, 'abc', report), 'abc/mjuohs01-Report _3 (rev A).pdf')
  const photo = await keep('../..', '../Łódź\\".jpg', Readable.from(['pic', 'ture']))
  assert.equal(photo, 'files/mjuohs00-.._Łódź_.jpg')
  assert.equal(readFileSync((await find(photo))!, 'utf8'), 'picture')

  const long = await keep('mtr', `${'焊接'.repeat(60)}.pdf`, Readable.from(['MTR']))
  assert.equal(readFileSync((await find(long))!, 'utf8'), 'MTR')

  const cutOff = Readable.from(
    (function* () {
      yield 'pic'
      throw new Error('cut off')
    })(),
  )
  await assert.rejects(keep('photos', 'a.jpg', cutOff), /cut off/)
  assert.deepEqual(readdirSync(join(documents, 'photos')), [])
  writeFileSync(join(documents, 'wps'), '')
  await assert.rejects(keepCopy(documents, 'wps', report), /wps: /)
  rmSync(folder, { recursive: true })
})
