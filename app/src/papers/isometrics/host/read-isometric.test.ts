/*
 * Checks the reading of isometric PDFs at three levels: the bytes of one file, a package of files
 * on background threads, and the `iso:read` handler over a documents folder. Sheets are drawn or
 * assembled in memory; the package and handler tests write them to fresh temporary folders first,
 * because those readers take paths. Unreadable input is expected to give a record with a warning
 * or null, while its neighbours are still read.
 */
import assert from 'node:assert/strict'
import { mkdirSync, mkdtempSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { test } from 'node:test'
import { PDFDocument } from '@cantoo/pdf-lib'
import type { Host } from '../../../base/kernel/host/host.ts'
import type { IsoSheet } from '../common/records.ts'
import { drawnSheet } from '../testing/drawn-sheet.ts'
import { HOUSE_STYLES } from '../testing/house-styles.ts'
import { plotter } from '../testing/plot.ts'
import { isometricHandlers } from './isometrics.ts'
import { readIsoPdf } from './read-isometric.ts'
import { readPackage } from './read-package.ts'

const style = (name: string) => HOUSE_STYLES.find(one => one.name === name)!

test('a sheet is read with its title block, and its welds in their order along the pipe', async () => {
  const { bytes, joints } = await drawnSheet(style('outlines'), 2)
  const [sheet] = await readIsoPdf(bytes)
  const { welds, ...facts } = sheet!
  assert.deepEqual(facts, {
    page: 1,
    iso: true,
    vector: true,
    format: 'solid-fill',
    drawing: 'ISO-74-PW-7869-01',
    revision: '0',
    sheet: '1 of 2',
    line: '1-1/2"-PW-7869-A1A',
    sizes: [0.75, 1, 1.5],
    warnings: [],
  })
  // Compared as lists, so the welds must also come in the order in which the joints were drawn.
  assert.deepEqual(
    welds.map(({ kind, size }) => [kind, size]),
    joints.map(({ kind, size }) => [kind, size]),
  )
})

test('what is no isometric has a warning, and the package goes on', async () => {
  const { bytes } = await drawnSheet(style('plain'), 1)
  const scan = await PDFDocument.create()
  scan.addPage([1191, 842])
  const plan = await plotter({ width: 1191, height: 842 })
  // Enough lines to count as a vector drawing, none of them piping, so the warning must differ
  // from that of the empty scan page.
  for (let at = 0; at < 20_000; at++)
    plan.line([
      [at % 1191, at / 30],
      [(at * 7) % 1191, at / 30],
    ])
  plan.text('PLOT PLAN OF THE TANK FARM, NORTH', [50, 800], 12)
  // The readable sheet stands last, with a pattern that accepts only an empty warning: five
  // failures before it must not stop it.
  const files: [Uint8Array, RegExp][] = [
    [bytes.slice(0, 300), /damaged/],
    [new Uint8Array(), /damaged/],
    [await locked(bytes), /locked with a password/],
    [await scan.save(), /No vector drawing on this page/],
    [await plan.save(), /No piping drawn on this sheet/],
    [bytes, /^$/],
  ]
  const folder = mkdtempSync(join(tmpdir(), 'isometrics-'))
  const names = files.map(([content], at) => {
    const name = join(folder, `${at}.pdf`)
    writeFileSync(name, content)
    return name
  })
  const heard: string[] = []
  const sheets = await readPackage(names, (done, all) => heard.push(`${done} of ${all}`))
  files.forEach(([, warning], at) => {
    assert.match(sheets[at]!.map(({ warnings }) => warnings.join()).join(), warning)
  })
  // Every file here counts as one page, even one that does not open, so the total stays at 6 from
  // the first report to the last.
  assert.deepEqual([heard[0], heard.at(-1)], ['1 of 6', '6 of 6'])
  assert.equal(sheets.at(-1)![0]!.welds.length, 4)
})

test('the pages of one large file are shared out, and come back in their order', async () => {
  const book = await PDFDocument.create()
  // Ten pages are more than the 8 of one share, so the file is read as pages 1 to 8 and then 9 to
  // 10. The seeds give 4, 12 and 2 welds, which shows up shares joined in the wrong order.
  for (const seed of [1, 2, 3, 1, 2, 3, 1, 2, 3, 1]) {
    const sheet = await PDFDocument.load((await drawnSheet(style('plain'), seed)).bytes)
    book.addPage((await book.copyPages(sheet, [0]))[0]!)
  }
  const file = join(mkdtempSync(join(tmpdir(), 'isometrics-')), 'book.pdf')
  writeFileSync(file, await book.save())
  const [sheets] = (await readPackage([file], () => {})) as [IsoSheet[]]
  assert.deepEqual(
    sheets.map(({ page, welds }) => [page, welds.length]),
    [4, 12, 2, 4, 12, 2, 4, 12, 2, 4].map((welds, at) => [at + 1, welds]),
  )
})

test('the window reads stored isometrics, and nothing outside the documents folder', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'isometrics-'))
  const documents = join(folder, 'documents')
  mkdirSync(documents)
  const { bytes, joints } = await drawnSheet(style('plain'), 1)
  // The same sheet lies inside and outside the documents folder, so a null for the outer one comes
  // from its place and not from its content. The capitals in `.PDF` also test that the extension
  // is matched in either case.
  for (const place of [documents, folder]) writeFileSync(join(place, 'sheet.PDF'), bytes)
  writeFileSync(join(documents, 'note.txt'), 'W-1')
  const read = isometricHandlers({
    documents: async () => documents,
    working: (_, work) => work,
  } as Partial<Host> as Host)['iso:read']
  // A path that climbs out, an absolute one, a file that is no PDF and one that does not exist;
  // each must keep its place in the answer as null.
  const others = ['../sheet.PDF', join(folder, 'sheet.PDF'), 'note.txt', 'gone.pdf']
  const [sheets, ...refused] = await read(['sheet.PDF', ...others])
  assert.equal(sheets![0]!.welds.length, joints.length)
  assert.deepEqual(
    refused,
    others.map(() => null),
  )
})

/**
 * Works on a document loaded from the bytes, and the caller still uses those bytes as its readable
 * file. The user password is what keeps the copy from opening.
 */
async function locked(bytes: Uint8Array): Promise<Uint8Array> {
  const document = await PDFDocument.load(bytes)
  document.encrypt({ userPassword: 'secret', ownerPassword: 'secret' })
  return document.save()
}
