import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import test from 'node:test'
import { supportLog } from './support-log.ts'

function newLog() {
  const folder = mkdtempSync(join(tmpdir(), 'log-'))
  return { folder, file: join(folder, 'logs/tolvex.log'), ...supportLog(folder) }
}

test('entries carry their time, and a long message is cut', () => {
  const { file, log, recentLog } = newLog()
  assert.equal(recentLog(), '')
  log('x'.repeat(5_000))
  log(new Error('no disk'))
  const [long, error] = readFileSync(file, 'utf8').split('\n')
  assert.match(long!, /^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z x{2000}$/)
  assert.match(error!, /Z Error: no disk$/)
})

test('past 1 MiB only the newest half stays, and a ticket gets the end of it', () => {
  const { file, log, recentLog } = newLog()
  log('first')
  writeFileSync(file, 'ä'.repeat(524_288 - 10), { flag: 'a' })
  log('last')
  assert.equal(statSync(file).size, 524_288)
  assert.match(readFileSync(file, 'utf8'), /last\n$/)
  assert.match(recentLog(), /ä{1000}.* last\n$/)
  assert.ok(Buffer.byteLength(recentLog()) <= 60_003)
})

test('a log that cannot be written troubles nobody', () => {
  const { file, log, recentLog } = newLog()
  mkdirSync(file, { recursive: true })
  log('lost')
  assert.equal(recentLog(), '')
})
