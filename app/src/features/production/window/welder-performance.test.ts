/*
 * Drives the running app through a browser page. Five rejected welds dated today raise an alert
 * for welder D101, a higher minimum takes it off the table, and a suspension entered in the dialog
 * then appears among the decisions and as a flag of its own. Each step needs the state that the
 * step before it left, and the saved data is compared last.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { openApp } from '../../../base/desktop/testing/open-app.ts'
import { today } from '../../../base/kernel/common/days.ts'
import { database, weld, welder } from '../../welding/testing/records.ts'

test('a welder whose latest welds are poor is suspended, and whatever he welds from then on is flagged', async () => {
  const examined = { weldDate: today(), ndeSelected: true, ndeResult: 'Reject' } as const
  const welds = Array.from({ length: 5 }, (_, at) => weld(at + 1, examined))
  await using app = await openApp({ data: database({ welds, welders: [welder('D101')] }) })
  const { page } = app
  await app.act('go', { v: 'dashboard' })
  await page.click('.flag ::-p-text(100.0% repairs over the last 5 examined welds)')
  await page.waitForSelector('#welderFigures tr.alert')
  // What the figures are held against is saved as it is typed; the figures follow when the field is left.
  await page.$eval('[data-k=minExamined]', field => (field as HTMLInputElement).select())
  // Six is one more than the five welds examined, so the alert has to go.
  await page.type('[data-k=minExamined]', '6')
  await page.keyboard.press('Tab')
  await page.waitForFunction(() => !document.querySelector('#welderFigures tr.alert'))
  await page.click('#welderFigures [data-act=perf-action]')
  await page.select('#modal [name=status]', 'Suspended')
  await page.type('#modal [name=note]', 'Porosity')
  await app.act('save-fields')
  await page.waitForSelector('#welderDecisions td ::-p-text(Porosity)')
  await app.act('go', { v: 'dashboard' })
  await page.waitForSelector('.flag ::-p-text(welder D101 is suspended)')
  const { welders, projects } = await app.saved()
  // The setting is stored as the text that was typed, hence '6' and not 6.
  assert.deepEqual([welders[0]?.statusLog?.length, projects[0]?.settings.perf?.minExamined], [1, '6'])
})
