import assert from 'node:assert/strict'
import { test } from 'node:test'
import { read, utils, type WorkBook } from '@e965/xlsx'
import type { SheetRow } from '../../kernel/common/records.ts'
import { sheetNames, workbook } from './workbook.ts'

const HEADER = { project: 'Unit 5 & 6', client: 'Sample Power Co.' }

async function readBack(rows: SheetRow[]) {
  const written = await workbook([{ name: 'Weld Log', rows }], HEADER)
  const sheet = read(written, { cellStyles: true }).Sheets['Weld Log']!
  return { sheet, rows: utils.sheet_to_json<SheetRow>(sheet) }
}

test('a register reads back as it was, whatever its texts hold', async () => {
  const rows = [
    { Weld: 'W-1', Size: 6.625, Hold: false, Heat: '00123', Date: '2026-05-01' },
    { Weld: ' 焊接 Größe \u{1F600} ', Size: -0.5, Notes: 'first line\nsecond & <b>"third"</b>' },
    { Weld: '=1+1', Notes: 'ISO_x0041_B' },
    { Weld: '#N/A' },
  ]
  assert.deepEqual((await readBack(rows)).rows, rows)
  assert.deepEqual((await readBack([{ Weld: 'pasted\u0001\u000b\uffff' }])).rows, [{ Weld: 'pasted' }])
})

test('columns come in the order of their first use, as wide as what stands in them', async () => {
  const { sheet } = await readBack([
    { Rev: '', 'Diameter Qualified': 1, ['x'.repeat(50)]: 1 },
    { Rev: 'B', Late: 2 },
  ])
  assert.deepEqual(utils.sheet_to_json(sheet, { header: 1 })[0], ['Rev', 'Diameter Qualified', 'x'.repeat(50), 'Late'])
  assert.deepEqual(
    sheet['!cols']?.map(column => Math.round(column.wch ?? 0)),
    [10, 22, 42, 10],
  )
  assert.equal(sheet.A2, undefined, 'an empty value leaves its cell empty')
  const { '!rows': heights } = (await readBack([{ Notes: 'Two lines of words. '.repeat(3) }])).sheet
  assert.equal(heights?.[1]?.hpt, 30, 'LibreOffice works out no heights')
})

test('a wide register prints several pages wide, its first column on each, and leaves out what is empty', async () => {
  const wide = Object.fromEntries(Array.from({ length: 30 }, (_, at) => [`Heading ${at + 10}`, at === 3 ? '' : 'x']))
  const printed = async (row: SheetRow) => {
    const written = await workbook([{ name: 'Log', rows: [row], onlyFilled: true }], HEADER)
    const book = read(written, { bookFiles: true }) as WorkBook & { files: Record<string, { content: Buffer }> }
    const sheet = String(book.files['xl/worksheets/sheet1.xml']!.content)
    const titles = book.Workbook!.Names!.find(({ Name }) => Name.endsWith('Print_Titles'))!.Ref
    return [titles, /fitToWidth="(\d+)"/.exec(sheet)?.[1], book.Sheets.Log!['!ref']]
  }
  assert.deepEqual(await printed(wide), ["'Log'!$A:$A,'Log'!$1:$1", '3', 'A1:AC2'])
  assert.deepEqual(await printed({ Weld: 'W-1' }), ["'Log'!$1:$1", undefined, 'A1:A2'])
})

test('a text that Excel cannot hold is cut, and says so', async () => {
  const text = (await readBack([{ Notes: 'n'.repeat(40_000) }])).rows[0]!.Notes as string
  assert.equal(text.length, 32_767)
  assert.match(text, /cut: a cell holds no more\)$/)
})

test('every sheet gets a name that Excel takes', async () => {
  const long = 'Positive material identification'
  const wanted = ['12/34', '12/34', '12-34', 'History', "'Heats'", '', long, `${long} 2`, 'NDE', 'nde']
  const names = sheetNames(wanted)
  assert.deepEqual(names, [
    '12-34',
    '12-34 (2)',
    '12-34 (3)',
    'History (2)',
    '-Heats-',
    'Sheet',
    'Positive material identificatio',
    'Positive material identific (2)',
    'NDE',
    'nde (2)',
  ])
  const sheets = names.map(name => ({ name, rows: [{ Note: 'No records' }] }))
  assert.deepEqual(read(await workbook(sheets, HEADER)).SheetNames, names)
})
