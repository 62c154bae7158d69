/*
 * Drives a running app through its page and compares what the screen shows with what app.saved()
 * returns, from reading a specification to the flags it raises. Each test opens its own app on a
 * fresh database and lets "await using" close it, so the tests don't depend on one another's
 * order. Inside a test the steps build on each other: a file has to be read before its values can
 * be corrected, and undo takes back the step just before it.
 */
import assert from 'node:assert/strict'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { openApp, type TestApp } from '../../../base/desktop/testing/open-app.ts'
import { drop } from '../../intake/testing/papers.ts'
import { database } from '../../welding/testing/records.ts'

/**
 * Resolved from this folder, so the tests run from whatever directory they are started in. It
 * holds Rev 4 of LME-PIP-SP-0031, which the revision test rewrites to get a Rev 5.
 */
const FIXTURE = join(import.meta.dirname, '../fixtures/operator-numbered-clauses.txt')

/**
 * The dialog's answer has to be set before the act that opens it. The wait ends on a proposal to
 * apply or on a failure, whichever comes first. Something left on the page by an earlier upload
 * would end it at once, so use this for the first upload of a test and wait for something specific
 * after that.
 */
async function upload(app: TestApp, ...files: string[]): Promise<string | undefined> {
  app.dialogs.open = files
  await app.act('spec-upload')
  await app.page.waitForSelector('[data-act=spec-apply], .failures p')
  return app.said()
}

test('a specification sets the project up, and inspectors verify it line by line', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await drop(app, { 'piping.txt': readFileSync(FIXTURE) })
  await page.waitForSelector('[data-act=spec-apply]')

  // What is unticked stays as it is.
  await page.click('[data-input=spec-proposal]')
  await page.click('[data-act=spec-apply]')
  assert.match((await app.said())!, /^Applied \d+ change\(s\) to Boiler house/)
  await page.type('[data-input=spec-search]', 'hardness shall not exceed 225')
  // The select below takes the first match on the page, so the search must have narrowed the table
  // to one row; otherwise the status could land on another requirement.
  await page.waitForFunction(() => document.querySelectorAll('.checklist-table tbody tr').length === 1)
  await page.select('[data-input=req-status]', 'Not compliant')
  await page.type('[data-input=req-note]', 'HT-7: 240 HB')
  assert.match((await app.texts('#specCounts'))[0]!, /1 not compliant/)

  const { projects, specs } = await app.saved()
  const { settings, plan, governingCodes } = projects[0] as (typeof projects)[0] & { plan: Record<string, string> }
  assert.ok(governingCodes?.includes('asme-b31.3'))
  // The whole filtered list is compared, so a second rule for D4 would fail here as well as a
  // wrong percentage.
  assert.deepEqual(
    settings.lineClasses?.filter(({ lineClass }) => lineClass === 'D4').map(({ pct, method }) => [pct, method]),
    [[100, 'RT']],
  )
  assert.equal(plan.codes, '')
  assert.match(plan.inspection!, /^--- Client specification LME-PIP-SP-0031 ---/)
  // Filtering by what is no longer "Not verified" also proves that the other requirements were
  // left untouched.
  const checked = specs[0]!.reqs.filter(({ status }) => status !== 'Not verified')
  assert.deepEqual(
    checked.map(({ clause, status, note }) => [clause, status, note]),
    [['6.3', 'Not compliant', 'HT-7: 240 HB']],
  )
  await app.act('go', { v: 'dashboard' })
  const flags = await app.texts('.flag')
  assert.ok(flags.some(text => /Not compliant with LME-PIP-SP-0031 Rev 4 §6\.3: Hardness .* — HT-7: 240 HB/.test(text)))
})

test('what was read wrongly is corrected in place, and where clauses differ a person chooses', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  // Clauses 5.2 and 5.3 contradict each other on purpose, one with its number as a word and one as
  // a digit: the table has to list 6 and 3 months with their clauses and settle on 3 for the time
  // being.
  const text = [
    'Specification for Welding of Process Piping\nDocument No.: XY-7 Rev 1\n5 WELDING AND EXAMINATION',
    '5.1 Butt welds in line class A1 shall be examined 10% by radiography.',
    '5.2 Welders who have not welded with a process for six months shall be requalified.',
    '5.3 Welder continuity ends after 3 months without the process.',
  ]
  const file = join(app.folder, 'piping.txt')
  writeFileSync(file, text.join('\n'))
  await upload(app, file)
  assert.match(
    (await app.texts('.table-box tbody tr'))[0]!,
    /Welder continuity\s*6 months \(§5\.2\), 3 months \(§5\.3\)\s*3 months/,
  )

  // Filling replaces what the field holds, where page.type would add to it: "20" typed after "10"
  // would give 1020.
  const type = async (name: string, value: string) => {
    await page.locator(`[name=${name}]`).fill(value)
    await page.click('[data-act=save-fields]')
  }
  await app.act('spec-correct', { v: 'continuity' })
  // A refused value leaves the form open, which is why the next call can type 6 without opening
  // the correction again.
  await type('continuity', 'three')
  assert.deepEqual(await app.texts('.field-error'), ['Enter a number'])
  await type('continuity', '6')
  await app.act('spec-correct', { v: 'nde:0' })
  await type('pct', '20')
  const { values } = (await app.saved()).specs[0]!
  // The person's 6 months is kept with clause 5.2, the one that says so, and the examination read
  // as 10% is now 20.
  assert.deepEqual([values.continuityMonths, values.at.continuity, values.nde[0]!.pct], [6, '5.2', 20])
  const changes = (await app.texts('tbody tr')).join('\n')
  assert.match(changes, /line class A1.*20% RT/s)
  assert.doesNotMatch(changes, /Change welder continuity period/)

  await app.act('spec-correct', { v: 'nde:0' })
  await page.click('[data-act=spec-no-value]')
  assert.deepEqual((await app.saved()).specs[0]!.values.nde, [])
  // Undo brings back the corrected 20%, not the 10% that was read from the text.
  await page.click('[data-act=undo]')
  assert.equal((await app.saved()).specs[0]!.values.nde[0]?.pct, 20)
})

test('a new revision takes over what was verified, and gives way again when it is deleted', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await upload(app, FIXTURE)
  await app.act('spec-tab', { v: 'checklist' })
  await page.select('[data-input=req-status]', 'Compliant')
  const next = join(app.folder, 'rev-5.txt')
  // The fixture writes its revision in two ways, and both have to change for the copy to pass as
  // Rev 5.
  writeFileSync(
    next,
    readFileSync(FIXTURE, 'utf8').replaceAll('Revision: 4', 'Revision: 5').replaceAll('Rev. 4', 'Rev. 5'),
  )
  writeFileSync(join(app.folder, 'scan.txt'), 'Page 1')
  app.dialogs.open = [next, 'scan.txt']
  await app.act('spec-upload')
  await page.waitForSelector('.failures p')
  assert.deepEqual(await app.texts('.failures p span'), ['scan.txt: almost no text found — it may be a scanned image'])
  // Reads the saved data anew at each call. A specification without requirements, such as the
  // scan, gives undefined as its status.
  const states = async () =>
    (await app.saved()).specs.map(({ meta, superseded, reqs }) => [meta.rev, Boolean(superseded), reqs[0]?.status])
  // Rev 5 starts with the tick given to Rev 4, which stays stored but superseded. The scan is
  // stored too, despite its failure message.
  assert.deepEqual(await states(), [
    ['4', true, 'Compliant'],
    ['5', false, 'Compliant'],
    ['', false, undefined],
  ])

  // The revision before comes again under another name.
  writeFileSync(join(app.folder, 'piping copy.txt'), readFileSync(FIXTURE))
  app.dialogs.open = ['piping copy.txt']
  await app.act('spec-upload')
  await app.hears('LME-PIP-SP-0031 Rev 4 is already loaded')
  assert.equal((await states()).length, 3)

  // Records stand in the order of upload, so index 1 is Rev 5. Deleting it makes Rev 4 current
  // again, and one undo reverses both.
  await app.act('spec-open', { id: (await app.saved()).specs[1]!.id })
  await app.act('spec-edit')
  await page.click('[data-act=spec-delete]')
  assert.deepEqual(await states(), [
    ['4', false, 'Compliant'],
    ['', false, undefined],
  ])
  await page.click('[data-act=undo]')
  assert.deepEqual(
    (await states()).map(([rev, past]) => [rev, past]),
    [
      ['4', true],
      ['5', false],
      ['', false],
    ],
  )
})

test('a code that the user adds is found, checked and shared; a foreign file changes nothing', async () => {
  await using app = await openApp({ data: database({}) })
  const { page } = app
  await app.act('go', { v: 'codes' })
  await app.act('codes-tab', { v: 'library' })
  await app.act('lib-add-code')
  await page.click('[data-act=save-fields]')
  assert.deepEqual(await app.texts('.field-error'), ['Name is required'])
  await page.type('[name=name]', 'OWN (draft) 12')
  await page.keyboard.press('Enter')
  // The id is made up when the code is added, so it has to be read back from the saved data.
  await app.act('lib-add-prov', { id: (await app.saved()).codeLibEdits!.added!.codes![0]!.id })
  await page.type('[name=clause]', '4.2')
  await page.type('[name=summary]', 'Welds are numbered')
  await page.type('[name=value]', '10 %')
  await page.click('[data-act=save-fields]')
  await page.click('.chip ::-p-text(OWN)')
  await app.act('codes-tab', { v: 'check' })
  await page.select('[data-input=code-status]', 'Compliant')
  const { codeLibEdits, projects } = await app.saved()
  const { id, value } = codeLibEdits!.added!.provisions![0]!
  assert.equal(value, 10)
  assert.equal(projects[0]!.codeChecks?.[id]?.status, 'Compliant')

  app.dialogs.save = 'library.json'
  await app.act('lib-export')
  await app.hears('exported')
  const file = JSON.parse(readFileSync(join(app.folder, 'library.json'), 'utf8'))
  assert.deepEqual([file.type, file.added.codes.length], ['tolvex-qms-code-library', 1])
  writeFileSync(join(app.folder, 'other.json'), '{"type":"something else"}')
  app.dialogs.open = ['other.json']
  await app.act('lib-import')
  // Without waiting for the failure, the comparison below could pass before the import had even
  // run.
  await page.waitForSelector('.failures p')
  assert.deepEqual((await app.saved()).codeLibEdits, codeLibEdits)
})
