/*
 * Drives a register of 900 rows by keyboard, scroll and mouse while only a few of them have cells.
 * The steps build on each other: the row that the arrows reach must outlast the scroll, and have
 * the focus again once the dialog closes, for the hover to find it.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { database, qualified, welder } from '../../features/welding/testing/records.ts'
import { openApp } from '../desktop/testing/open-app.ts'

const focused = (): string => document.activeElement?.textContent.slice(0, 5) ?? ''

test('a long register draws the rows in sight, and the keyboard goes through all of them', async () => {
  const welders = Array.from({ length: 900 }, (_, at) =>
    welder(`D${1000 + at}`, qualified('GTAW', { positions: '2G, 5G, 6G and 6GR with a restriction ring' })),
  )
  await using app = await openApp({ data: database({ welders, wps: [] }) })
  const { page } = app
  await app.act('go', { v: 'welders' })
  const rows = () => page.$$eval('#welders tbody tr:not(.gap)', found => found.length)
  assert.ok((await rows()) < 80)

  await page.focus('#welders')
  // The first press goes from the box to its first row, D1000, so 45 presses end on D1044.
  for (let press = 0; press < 45; press++) await page.keyboard.press('ArrowDown')
  assert.equal(await page.evaluate(focused), 'D1044')
  // A row in use keeps its cells and the keyboard, however far the table is scrolled.
  await page.$eval('#welders', box => box.scrollTo(0, box.scrollHeight))
  await page.waitForSelector('#welders td ::-p-text(D1899)')
  assert.equal(await page.evaluate(focused), 'D1044')
  assert.ok((await rows()) < 80)
  // The neighbours of the focused row keep their cells too, or this press would meet a gap and
  // stay.
  await page.keyboard.press('ArrowUp')
  await page.keyboard.press('Enter')
  assert.equal(await page.$eval('#modal [name=stamp]', field => (field as HTMLInputElement).value), 'D1043')

  await app.act('close-modal')
  await page.hover('#welders tr:focus td:nth-child(7)')
  assert.match(await page.$eval('#welders tr:focus td:nth-child(7)', cell => cell.title), /ring$/)
})
