import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { read, utils } from '@e965/xlsx'
import { database, exam, weld, welder } from '../../../features/welding/testing/records.ts'
import { openApp } from '../../desktop/testing/open-app.ts'

test('the QC workbook holds every register as the screens show them', async () => {
  const radiograph = { ndeMethod: 'RT', ndeTier: 1 } as const
  const welds = [
    weld('10', { ...radiograph, welders: 'D900' }),
    weld('9', { ...radiograph, ndeSelected: true, exams: [exam('PT', '', { report: 'PT-1' }), exam('HT', 'Accept')] }),
  ]
  const data = database({ welds, welders: [welder('D101', { process: 'GTAW' })] })
  await using app = await openApp({ data, dialogs: { save: 'all.xlsx' } })
  await app.act('export-all')
  await app.hears('Exported')
  const book = read(readFileSync(join(app.folder, 'all.xlsx')))
  const first = ['QC Flags', 'Weld Log', 'Welder Continuity', 'Continuity Log', 'WPS Register']
  assert.deepEqual(book.SheetNames.slice(0, first.length), first)
  const rows = (name: string) => utils.sheet_to_json<Record<string, string>>(book.Sheets[name]!)

  const headings = utils.sheet_to_json<string[]>(book.Sheets['Weld Log']!, { header: 1 })[0]!
  assert.deepEqual(
    [headings.includes('Heat No 1 (Pipe)'), headings[0], headings.at(-1)],
    [false, 'Weld No', 'QC Flags'],
  )
  const log = rows('Weld Log')
  assert.deepEqual(
    log.map(row => [row['Weld No'], row['NDE Method'], row.Selection, row['Additional NDE']]),
    [
      ['9', 'RT', 'progressive 1', 'PT pending PT-1; HT Accept'],
      ['10', undefined, undefined, undefined],
    ],
  )
  assert.match(log[1]!['QC Flags']!, /D900 is not in the welder register/)
  assert.deepEqual(rows('QC Flags')[0], {
    Severity: 'CRITICAL',
    Category: 'Welder',
    Weld: '10',
    Drawing: 'ISO-1',
    Issue: log[1]!['QC Flags'],
  })
  assert.equal(rows('Welder Continuity')[0]!.Status, 'No test date')
  assert.deepEqual(rows('Continuity Log'), [{ Note: 'No records' }])
})
