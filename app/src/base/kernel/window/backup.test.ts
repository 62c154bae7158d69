import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { database, weld, welds } from '../../../features/welding/testing/records.ts'
import { openApp } from '../../desktop/testing/open-app.ts'

test('only a backup is restored, only after a yes, and Undo brings back what it replaced', async () => {
  await using app = await openApp({ data: database({ welds: welds(2) }) })
  const { page } = app
  const offer = async (content: unknown) => {
    writeFileSync(join(app.folder, 'offered.json'), typeof content === 'string' ? content : JSON.stringify(content))
    app.dialogs.open = ['offered.json']
    await app.act('restore')
  }
  const projects = [{ id: 'b', name: 'From the backup' }]
  const noBackups = [
    {},
    [],
    { projects },
    { projects: [], welds: [] },
    { projects, welds: {} },
    { projects, welds: [0] },
    { projects: [{ title: 'Roof' }], welds: [{ at: 'eaves' }] },
  ]
  for (const content of noBackups) {
    await offer(content)
    await page.locator('#failures ::-p-text(That file is not a QC backup) + button').click()
  }
  await offer('PK not JSON')
  await page.waitForSelector('#failures ::-p-text(offered.json is no backup of Tolvex ZOD.)')

  await app.act('go', { v: 'welds' })
  await app.act('open-weld', { id: '1' })
  await app.act('del-weld')
  const entry = { id: 'e', at: '2020-01-01T08:00:00Z', by: 'Ann', coll: 'welds', label: '7', action: 'added' }
  const signature = { id: 's', at: '2020-01-01T08:00:00Z', recType: 'weld', recId: '7', hash: '' }
  const backup = {
    projects,
    welds: [weld('7', { projectId: 'b' })],
    currentProjectId: 'gone',
    auditLog: [entry],
    signatures: [signature],
  }
  for (const decline of ['Escape', 'Enter'] as const) {
    await offer(backup)
    await page.waitForSelector('.question')
    if (decline === 'Enter') await page.focus('.question [value=no]')
    await page.keyboard.press(decline)
    await page.waitForFunction(() => !document.querySelector('.question'))
    assert.equal((await app.saved()).welds.length, 1)
  }
  await offer(backup)
  await page.waitForSelector('.question')
  const asked = (await app.texts('.question p')).join(' ')
  assert.match(asked, /backup\? offered\.json: 1 weld in 1 project, saved .*\. Now: 1 weld in 1 project\.$/)
  await page.keyboard.press('Enter')
  await app.hears('Backup restored')
  const kept = readdirSync(app.folder).filter(name => name.startsWith('qc-data-replaced-'))
  assert.deepEqual(
    kept.map(name => JSON.parse(readFileSync(join(app.folder, name), 'utf8')).welds[0].id),
    ['2'],
  )
  const after = await app.saved()
  assert.deepEqual([after.projects[0]!.name, after.welds.length, after.welders], ['From the backup', 1, []])
  assert.deepEqual(await app.texts('#weldTable tbody b'), ['7'])
  // An auditor sees what happened before the backup was made, since, and that it took the place of the data.
  const told = ({ auditLog }: typeof after) => auditLog.map(({ action, label }) => `${action} ${label}`).join('\n')
  const trail =
    /^added 7\n.*deleted 1 · ISO-1\nbulk Backup restored: offered.json: 1 weld in 1 project, .*\nadded 7 · ISO-1/s
  assert.match(told(after), trail)
  await app.act('undo')
  const before = await app.saved()
  assert.match(told(before), trail)
  assert.equal(before.signatures.length, 1)
  assert.deepEqual([before.projects[0]!.name, before.welds.map(({ id }) => id)], ['Boiler house', ['2']])
})

test('who saves a backup learns that the documents are not in it, and where they lie', async () => {
  await using app = await openApp({ data: database({}), dialogs: { save: 'backup.json' } })
  await app.act('backup')
  await app.hears('Backup saved')
  assert.equal(await app.said(), 'Backup saved')
  const documents = join(app.folder, 'documents')
  mkdirSync(join(documents, 'nde'), { recursive: true })
  await app.act('backup')
  await app.hears('drawings are not in it')
  assert.ok((await app.said())?.includes(`copy ${documents} as well`))
})

test('a damaged data file is left as it is until a backup is restored', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'tolvex-'))
  const file = join(folder, 'qc-data.json')
  writeFileSync(file, '{"projects": [{"na')
  writeFileSync(join(folder, 'backup.json'), JSON.stringify(database({ welds: welds(3) })))
  {
    await using app = await openApp({ folder, dialogs: { open: ['backup.json'] } })
    const { page } = app
    const isAsking = () => page.evaluate(() => document.querySelector<HTMLDialogElement>('#modal')!.open)
    await page.waitForSelector(`#modal ::-p-text(${file})`)
    for (let times = 0; times < 5; times++) await page.keyboard.press('Escape')
    assert.ok(await isAsking())
    await page.click('#modal [data-act=reveal]')
    await app.act('add-wps')
    await app.act('backup')
    await assert.rejects(app.saved(), SyntaxError)
    assert.equal(readFileSync(file, 'utf8'), '{"projects": [{"na')
    assert.deepEqual(app.shown, [file])

    await page.click('#modal [data-act=restore-damaged]')
    await page.waitForSelector('.question')
    await page.keyboard.press('Enter')
    await app.hears('Backup restored')
    assert.equal(await isAsking(), false)
    assert.equal((await app.saved()).welds.length, 3)
  }
  rmSync(folder, { recursive: true })
})
