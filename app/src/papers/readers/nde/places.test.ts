import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weldFinder } from './known-welds.ts'
import { placeIndex } from './places.ts'

const drawings = [
  ...['CF24-RL-2104-01', 'CF24-RL-2104-02', 'GR-1840-HS-10-0013', 'GR-1840-HS-8-0012'],
  ...['JFB-CWS-12-0601-SHT-001', 'JFB-CWS-12-0601-SHT-002', 'JFB-CWS-12-0602-SHT-001'],
  ...['PRD/U05/IA/0503/S1', 'FWT-BA3-Blatt 04', 'FWT-BA3-Blatt 05', 'R-302 HTRS'],
  ...['BM2-10LAB20-001', 'BM2-10LAB20-003', 'GC27-EW-1304-1', '3210-TL-24"-001-01', '3210-TL-24"-001-02'],
]

test('each office shortens the number of a drawing in its own way', () => {
  const { named, mentions } = placeIndex(drawings.map(drawing => ({ drawing, weldNo: '7' })))
  const onLine = (line: string) => mentions(line).flatMap(({ places }) => Array.from(places, ({ drawing }) => drawing))
  const meant = (text: string, sheet?: string) => Array.from(named(text, sheet).places, ({ drawing }) => drawing)
  const cases: [line: string, ...meant: string[]][] = [
    ['Isometrie:   RL-2104 Blatt 2   Seite 1 / 1', 'CF24-RL-2104-02'],
    ['Line   RL-2104', 'CF24-RL-2104-01', 'CF24-RL-2104-02'],
    ['Drawing / line   10-HS-0013   Rev. 2', 'GR-1840-HS-10-0013'],
    ['6"-CWS-0602 Sht. 1 of 2', 'JFB-CWS-12-0602-SHT-001'],
    ['Iso: CWS-12-0601 Sht 001 & 002', 'JFB-CWS-12-0601-SHT-001', 'JFB-CWS-12-0601-SHT-002'],
    // The size is no sheet.
    ['Line No. 2"-CWS-0601', 'JFB-CWS-12-0601-SHT-001', 'JFB-CWS-12-0601-SHT-002'],
    ['Drawing   BA3 Blatt 04, Blatt 05', 'FWT-BA3-Blatt 04', 'FWT-BA3-Blatt 05'],
    ['U05/IA/0503/S1   FJ-02', 'PRD/U05/IA/0503/S1'],
    // Without the unit of the plant, and beside the number of a weld.
    ['LAB20-001 / 3', 'BM2-10LAB20-001'],
    ['Line No.: 1304-EW', 'GC27-EW-1304-1'],
    ['Drawing   RL-2104   Sheet No.   02', 'CF24-RL-2104-02'],
    // The revision stands in the next column.
    ['Piping   RL-2104-01   2', 'CF24-RL-2104-01'],
    // Its first letters are no word for a sheet, and "2104 Shts" counts none.
    ['ISOMÉTRICA   CF24-RL-2104   Hoja 1', 'CF24-RL-2104-01'],
    ['CF24-RL-2104 Shts 1 & 2', 'CF24-RL-2104-01', 'CF24-RL-2104-02'],
    // Numbers of orders, standards and procedures, sizes and dates are none.
    ['EN ISO 3452-1'],
    ['PO 2104'],
    ['Procedure RT-0601 Rev. 2'],
    ['10" x 12.7 mm'],
    ['2024-10-13'],
    ['Line   304 SS'],
  ]
  for (const [line, ...expected] of cases) assert.deepEqual(onLine(line).sort(), expected, line)
  assert.deepEqual(meant('HTRS'), ['R-302 HTRS'], 'in a column of drawings')
  assert.deepEqual(meant('RL-2104', 'Sheet 1 of 2'), ['CF24-RL-2104-01'])
  assert.deepEqual(meant('RL-2104', '3'), [], 'the log lacks the sheet')
  for (const cell of ['CWS-12-0601 / 2', 'CWS-12-0601 / Sht 002', 'CWS-12-0601 (FW-1 to 9) sht 2'])
    assert.deepEqual(meant(cell), ['JFB-CWS-12-0601-SHT-002'], cell)
  assert.equal(meant('CWS-12-0601 (2 shts)').length, 2)
  for (const both of ['RL-2104-01 y 02', 'RL-2104-01 et RL-2104-02', 'RL-2104 Sh. 1-2'])
    assert.deepEqual(meant(both).sort(), ['CF24-RL-2104-01', 'CF24-RL-2104-02'], both)
})

test('numbers tell which drawing is meant where its letters are those of another office', () => {
  const meant = (text: string, drawings: string[], sheet?: string) => {
    const { places, isOther } = placeIndex(drawings.map(drawing => ({ drawing, weldNo: 'W-1' }))).named(text, sheet)
    return isOther ? 'other' : Array.from(places, ({ drawing }) => drawing.replace(/^.*?-(?=\d{3})/, '')).sort()
  }
  const gas = ['FHD-2-PIP-ISO-0611-001', 'FHD-2-PIP-ISO-0611-002', 'FHD-2-PIP-ISO-0614-001']
  assert.deepEqual(meant('8"-GP-0611-C3, Sht 1', gas), ['0611-001'])
  assert.deepEqual(meant('GP-0611 sht. 2 of 2 rev. 1', gas), ['0611-002'])
  assert.deepEqual(meant('GP-0611-C3', gas), ['0611-001', '0611-002'])
  assert.deepEqual(meant('GP-0611-C3', gas, 'Sheet 2'), ['0611-002'])
  assert.deepEqual(meant('GP-0611 sht 2, GP-0614', gas), ['0611-002', '0614-001'])
  assert.deepEqual(meant('GP-0611-01 & 02', gas), ['0611-001', '0611-002'])
  assert.deepEqual(meant('GP-0611-S2A', gas), ['0611-001', '0611-002'], 'a class is no sheet')
  assert.equal(meant('GP-0612-C3, Sht 1', gas), 'other')
  assert.deepEqual(meant('CV-2205 l.2', ['RF3-CV-2205-01', 'RF3-CV-2205-02']), ['2205-02'])
  // Where letters tell one service from another, SL-1104 is a line that the log lacks.
  assert.equal(meant('SL-1104', ['A-CW-1104', 'A-P-1105']), 'other')
})

test('a drawing of a power plant ends with its own number, whatever the sheet is, and a list names each drawing', () => {
  const plant = placeIndex([
    ...['1', '2', '3'].map(sheet => ({ drawing: '1LBA20BR001', sheet })),
    { drawing: '1LBA20BR002', sheet: '1' },
    ...['K4-PV-1104', 'K4-PV-1105', 'K4-PV-1107', 'K4-PV-1112'].map(drawing => ({ drawing })),
    ...['VB-3320-FG-017', 'VB-3320-FG-018', 'VB-3320-FG-019'].map(drawing => ({ drawing })),
  ])
  const meant = (text: string) =>
    Array.from(plant.named(text).places, ({ drawing, sheet }) => [drawing, sheet].join(' ').trim())
  assert.deepEqual(meant('LBA20 BR001 / 2'), ['1LBA20BR001 2'])
  for (const [line, ...drawings] of [
    ['Drawing K4-PV-1104, 1105, 1107', 'K4-PV-1104', 'K4-PV-1105', 'K4-PV-1107'],
    ['Drawing VB-3320-FG-017, -018', 'VB-3320-FG-017', 'VB-3320-FG-018'],
  ]) {
    const named = plant.mentions(line!).flatMap(({ places }) => Array.from(places, ({ drawing }) => drawing))
    assert.deepEqual(named, drawings, line)
  }
})

test('what is nearest to a weld tells where it is, and the rest only which of several it is', () => {
  const weld = (drawing: string, weldNo: string, spool = '') => ({ id: `${drawing}/${weldNo}`, drawing, weldNo, spool })
  const find = weldFinder([
    ...[
      weld('A-P-101-1', '1', 'S1'),
      weld('A-P-101-1', '2', 'S2'),
      weld('A-P-101-2', '1', 'S1'),
      weld('A-P-102-1', '3'),
    ],
    ...[weld('HG-7-N2-01', 'A', 'HG-07-01'), weld('HG-7-N2-02', 'A', 'HG-07-02')],
  ])
  const cases: [number: string, drawings: string[], spool: string, id: string | undefined][] = [
    ['1', ['P-101-2', 'P-101-1'], '', 'A-P-101-2/1'],
    ['1', ['P-101', 'P-101-1'], '', 'A-P-101-1/1'],
    ['1', ['P-101'], 'S1', undefined],
    ['2', ['P-101'], 'S1', 'A-P-101-1/2'],
    ['3', ['P-101-1, P-102-1'], '', 'A-P-102-1/3'],
    ['3', ['P-101-1'], '', undefined],
    ['A', [], 'HG-07-02', 'HG-7-N2-02/A'],
    ['J-2', ['P-101'], '', 'A-P-101-1/2'],
    ['102-1 / 3', ['P-101-1'], '', 'A-P-102-1/3'],
    // Below the whole names a row has their ends.
    ['1', ['101 sh. 2', 'A-P-101 sheet 1 & 2, A-P-102'], '', 'A-P-101-2/1'],
    ['01 / A', ['HG-7-N2-01 & 02'], '', 'HG-7-N2-01/A'],
  ]
  for (const [number, drawings, spool, id] of cases)
    assert.equal(find(number, { drawings, spool })?.id, id, `${number} on ${drawings}, ${spool}`)
})
