import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { IMPORT_KINDS } from './import-kinds.ts'
import { rowsOf } from './import-rows.ts'
import { importTables } from './import-tables.ts'

async function read(...aoa: string[][]): Promise<readonly Record<string, string>[]> {
  const sheets = [{ name: 'Log', aoa }]
  const { best } = await importTables(IMPORT_KINDS.welds, { sheets } as never)
  return atOnce(rowsOf(IMPORT_KINDS.welds, best!))
}

test('a cell gets the unit or the schedule that its column tells', async () => {
  const log = (size: string, wall: string, ...cells: [string, string][]) =>
    read(['Weld no', 'Iso', size, wall, 'Date'], ...cells.map((cell, at) => [`${at + 1}`, 'A', ...cell, '2026-05-01']))
  const sizes = async (...given: Parameters<typeof log>) => (await log(...given)).map(({ size, thk }) => [size, thk])
  assert.deepEqual(await sizes('Size', 'Sch', ['6', '40'], ['6x2', '40/80'], ['3/4', 'S160'], ['4', 'STD/XS']), [
    ...[
      ['6', 'SCH 40'],
      ['6x2', 'SCH 40'],
      ['3/4', 'SCH 160'],
    ],
    ['4', 'SCH STD'],
  ])
  assert.deepEqual(await sizes('Size', 'Wall', ['2', '40'], ['4', '80']), [
    ['2', 'SCH 40'],
    ['4', 'SCH 80'],
  ])
  assert.deepEqual(await sizes('Size', 'Wall', ['2', '3,91'], ['16', '9.53'], ['4', '0.237']), [
    ...[
      ['2', '3,91 mm'],
      ['16', '9.53 mm'],
    ],
    ['4', '0.237'],
  ])
  assert.deepEqual(await sizes('Size', 'Wall', ['12', '1.312']), [['12', '1.312']])
  assert.deepEqual(await sizes('N.B.', 'Thk', ['50', '3.91'], ['1.1/2', '5.08'], ['2"', '3.91']), [
    ...[
      ['DN 50', '3.91 mm'],
      ['1.1/2', '5.08 mm'],
    ],
    ['2"', '3.91 mm'],
  ])
})

test('where each piece of steelwork counts its welds from 1, its mark is the drawing', async () => {
  const log = (...pieces: string[]) =>
    read(
      ['Piece mark', 'Weld no', 'Joint type', 'Date'],
      ...pieces.map((piece, at) => [piece, `${(at % 2) + 1}`, 'CJP', '']),
    )
  assert.deepEqual(
    (await log('B-1', 'B-1', 'B-2')).map(({ drawing }) => drawing),
    ['B-1', 'B-1', 'B-2'],
  )
  assert.equal((await log('B-1', 'B-1'))[0]?.drawing, undefined)
})
