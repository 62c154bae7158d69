import assert from 'node:assert/strict'
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import type { Host } from '../../../base/kernel/host/host.ts'
import { isNewer } from '../common/release.ts'
import { offerOf, smallService, TEST_KEY, zipOf } from '../testing/small-service.ts'
import { RELEASE_KEY } from './release-key.ts'
import { type Updates, updates } from './updates.ts'

interface Computer {
  folder: string
  /** What was started, and whether the app ended. */
  started: string[]
  start(version?: string, key?: string): Updates
  refuses?: Error
}

async function withComputer(work: (computer: Computer) => Promise<void>): Promise<void> {
  const folder = mkdtempSync(join(tmpdir(), 'tolvex-updates-'))
  const started: string[] = []
  const computer: Computer = {
    folder,
    started,
    start: (version = '1.0.0', key = TEST_KEY) =>
      updates(
        {
          folder,
          version,
          log() {},
          window: { notify() {} },
          desktop: {
            async startProgram(file: string, options: string[]) {
              if (computer.refuses) throw computer.refuses
              started.push(`${readFileSync(file)} ${options.join(' ')}`)
            },
            quit: () => void started.push('quit'),
          },
        } as unknown as Host,
        key,
      ),
  }
  try {
    await work(computer)
  } finally {
    rmSync(folder, { recursive: true, force: true })
  }
}

test('a signed release is downloaded once and installed when the user says so', async () => {
  await using service = await smallService()
  const zip = zipOf()
  service.files['download/9.0.0.zip'] = zip
  service.update = offerOf(zip)
  await withComputer(async computer => {
    const updater = computer.start()
    // A reply to support checks as well, while a check is on its way.
    const [first, second] = await Promise.all([updater.check(), updater.check()])
    assert.deepEqual([first.phase, first.ready?.version, first.error, second.error], ['ready', '9.0.0', '', ''])
    delete service.files['download/9.0.0.zip']
    assert.equal((await computer.start().check()).phase, 'ready', 'it is here already')

    computer.refuses = new Error('blocked by your administrator')
    await assert.rejects(updater.install(), /^Error: Could not start the update: blocked/)
    assert.deepEqual(computer.started, [], 'the app goes on')
    computer.refuses = undefined
    await updater.install()
    assert.deepEqual(computer.started, ['MZ installer /S --updated --force-run', 'quit'])

    // What was changed on the disk since is no longer what was signed.
    writeFileSync(join(computer.folder, 'updates/Tolvex-ZOD-9.0.0.zip'), zipOf('Other.exe'))
    await assert.rejects(updater.install(), /did not match its checksum/)
    await assert.rejects(updater.install(), /No update ready to install/)
    assert.equal(computer.started.length, 2)

    computer.start('9.0.0')
    assert.deepEqual(readdirSync(join(computer.folder, 'updates')), [], 'an installed release leaves nothing behind')
  })
})

test('whatever goes wrong, nothing is installed, and the user reads why', async () => {
  const zip = zipOf()
  const offer = offerOf(zip)
  const inFolder = zipOf('bin/setup.exe')
  const cases: [error: RegExp, update: object, served: Buffer][] = [
    [/not signed by Tolvex/, { ...offer, signature2: undefined }, zip],
    [/not signed by Tolvex/, { ...offer, size: offer.size + 1 }, zip],
    [/not signed by Tolvex/, { ...offer, version: '9.0.1' }, zip],
    [/did not match its checksum/, offer, zip.subarray(1)],
    [/did not match its checksum/, offer, Buffer.from('<html>Blocked by your company</html>')],
    [/No installer found/, offerOf(inFolder), inFolder],
    [/not a valid zip/, offerOf(Buffer.from('no zip at all, yet signed')), Buffer.from('no zip at all, yet signed')],
  ]
  await using service = await smallService()
  for (const [error, update, served] of cases)
    await withComputer(async computer => {
      Object.assign(service, { update, files: { 'download/9.0.0.zip': served, 'download/9.0.1.zip': served } })
      const updater = computer.start()
      const status = await updater.check()
      assert.equal(status.phase, 'error')
      assert.match(status.error, error)
      await assert.rejects(updater.install(), /No update ready/)
      assert.ok(!existsSync(join(computer.folder, 'updates/Tolvex-ZOD-9.0.0.zip.part')))
    })

  await withComputer(async computer => {
    Object.assign(service, { update: offer, files: { 'download/9.0.0.zip': zip } })
    assert.match((await computer.start('1.0.0', RELEASE_KEY).check()).error, /not signed/, 'another maker’s key')
    assert.equal((await computer.start('9.0.0').check()).phase, 'current')

    const ticket = { ref: 'T-1', status: 'open', createdAt: '', description: '', messages: [] }
    service.tickets = [ticket]
    const updater = computer.start()
    // Every screen reads them.
    Object.assign(service, { tickets: [ticket, null, { ref: 'T-2' }] })
    assert.deepEqual((await updater.check()).tickets[1]?.messages, [])
    service.tickets = [ticket]
    await updater.check()
    service.inBetween = (_, response) => {
      response.end('<html>This page is blocked</html>')
      return true
    }
    const blocked = await updater.check()
    assert.deepEqual([blocked.phase, blocked.error], ['error', 'Server error 200'])
    assert.deepEqual(blocked.tickets, [ticket], 'no answer takes the tickets away')
    process.env.TOLVEX_API = 'http://127.0.0.1:9'
    assert.match((await updater.check()).error, /^No internet connection/)
  })
})

test('versions are compared part by part, as numbers', () => {
  const newer = [
    ['1.10', '1.9'],
    ['2.0.1', '2'],
    ['1.0.0-2', '1.0.0-1'],
  ] as const
  for (const [version, than] of newer) assert.deepEqual([isNewer(version, than), isNewer(than, version)], [true, false])
  assert.equal(isNewer('2.0', '2'), false)
})
