/*
 * Checks which weld of a project's log is found for a number as a report writes it. Each test
 * makes a small log, passes it to `weldFinder`, and calls the function it gets back with a token
 * and, mostly, a drawing. The ids in a log are chosen to tell apart the welds that a case could
 * mix up. An expected `undefined` counts as much as a match: where several welds fit, or none
 * does, nothing may be returned.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { weldFinder } from './known-welds.ts'

test('finds the weld that is meant, and none when several may be', () => {
  const weld = (drawing: string, weldNo: string) => ({ id: `${drawing}/${weldNo}`, drawing, weldNo })
  // W-012 stands on two drawings, so it needs one to be found; W-4020 stands on one, so its bare
  // digits are enough. W-5 has no drawing in the log and is found even when the report names
  // ISO-200.
  const find = weldFinder([
    ...[weld('ISO-101', 'W-012'), weld('ISO-102', 'W-012'), weld('ISO-102', 'W-4020')],
    ...[weld('ISO-103', '77'), weld('ISO-103', 'W-77'), weld('', 'W-5')],
  ])
  // "Sheet 3" names no drawing, so 4020 is still found, while ISO-101 is a drawing of the log and
  // rules it out.
  const cases: [string, string, string | undefined][] = [
    ['W12', 'iso 102', 'ISO-102/W-012'],
    ['w-12-R1', 'ISO-101', 'ISO-101/W-012'],
    ['W-12', '', undefined],
    ['W-12', 'ISO-999', undefined],
    ['4020', '', 'ISO-102/W-4020'],
    ['4020', 'Sheet 3', 'ISO-102/W-4020'],
    // A weld of this number on another drawing of the project is another weld.
    ['4020', 'ISO-101', undefined],
    ['77', '', 'ISO-103/77'],
    ['W-5', 'ISO-200', '/W-5'],
    ['', 'ISO-101', undefined],
  ]
  // The id is the sheet as logged, so "SHT 02" has to find "2 of 2", and ISO-1 alone fits both.
  const bySheet = weldFinder(['1', '2 of 2'].map(sheet => ({ ...weld('ISO-1', '7'), id: sheet, sheet })))
  const found = ['ISO-1', 'ISO-1 SHT 02', 'ISO-1, Sheet 1 of 2'].map(drawing => bySheet('7', drawing)?.id)
  assert.deepEqual(found, [undefined, '2 of 2', '1'], 'each sheet counts its welds from 1')
  assert.equal(bySheet('7', 'ISO-1-02')?.id, '2 of 2')
  // Here the sheet is only the end of the drawing's name. Sheet 3 must give nothing, not a
  // neighbour.
  const byName = weldFinder(['P-204-1', 'P-204-2'].map(drawing => weld(drawing, '7')))
  assert.equal(byName('7', 'P-204 Sht 2 of 2')?.drawing, 'P-204-2')
  assert.equal(byName('7', 'P-204 Sht 3'), undefined)
  for (const [token, drawing, id] of cases) assert.equal(find(token, drawing)?.id, id, `${token} on ${drawing}`)
})

test('a report may leave out the station that stands before the number of a pipeline joint, or add it', () => {
  const joint = (weldNo: string) => ({ id: weldNo, drawing: 'AS-4', weldNo })
  // All are on one drawing and no case names it, so number and station alone decide. J-1 stands at
  // two stations and is found only with its own.
  const find = weldFinder(['KP12+350 J-0412', 'KP12+362 J-0413', 'J-0414', 'KP12+350 J-1', 'KP20+100 J-1'].map(joint))
  const cases: [string, string | undefined][] = [
    ['J-412', 'KP12+350 J-0412'],
    ['J-0412 R1', 'KP12+350 J-0412'],
    ['12+362/J-0413', 'KP12+362 J-0413'],
    ['KP 12+374 J-0414', 'J-0414'],
    ['KP20+100 J-1', 'KP20+100 J-1'],
    ['J-1', undefined],
  ]
  for (const [token, id] of cases) assert.equal(find(token)?.id, id, token)
})

test('a drawing is found whether letters and digits run together or not, and never a neighbour of it', () => {
  const drawings = [
    'PL0045-01',
    'PL0045-02',
    'P-1001-A1-01',
    'P-1001-A1-02',
    'FW-100-004A',
    'FW-100-004B',
    'FW-100-005',
  ]
  const find = weldFinder([
    ...drawings.map(drawing => ({ id: drawing, drawing, weldNo: '1' })),
    ...['10LAB20BR001', '20LAB20BR001'].map(drawing => ({ id: drawing, drawing, weldNo: '1' })),
  ])
  // A case without a second entry expects no weld: FW-100-004 could be A or B, and LAB20 BR001
  // lacks the digits that tell 10 from 20.
  const cases: [named: string, drawing?: string][] = [
    ['PL-0045-02', 'PL0045-02'],
    ['PL 0045 Sht. 2', 'PL0045-02'],
    ['P1001-A1-02', 'P-1001-A1-02'],
    ['FW-100-004-B', 'FW-100-004B'],
    ['FW-100-004'],
    ['FW-100-006'],
    ['10 LAB 20 BR 001', '10LAB20BR001'],
    ['LAB20 BR001'],
  ]
  for (const [named, drawing] of cases) assert.equal(find('1', named)?.id, drawing, named)
  // The sheet, given apart from the drawing, settles what FW-100-004 alone left open above.
  const onSheet = find('1', { drawings: ['FW-100-004'], sheet: 'B' })
  assert.equal(onSheet?.id, 'FW-100-004B')
})

test('letters tell what kind of weld it is, before or behind its number, and none is taken for another', () => {
  // W-12 finds F12 beside S13, but not FW-12 in a log that also has W-13.
  const cases: [log: string, token: string, weldNo?: string][] = [
    ['F12 S13', 'FW-12', 'F12'],
    ['F12 S13', '13S', 'S13'],
    ['F12 S13', 'W-12', 'F12'],
    ['F12 S13', 'S12'],
    ['12F 13S', 'FW12', '12F'],
    ['12F 13S', '12', '12F'],
    ['FW-12 SW-12', '12'],
    ['FW-12 W-13', 'W-12'],
  ]
  for (const [log, token, weldNo] of cases) {
    // This inner `weldNo` is one of the log; the one expected is compared below.
    const known = log.split(' ').map(weldNo => ({ id: weldNo, drawing: 'P-1', weldNo }))
    assert.equal(weldFinder(known)(token, 'P-1')?.weldNo, weldNo, `${token} of ${log}`)
  }
})

test('a spool, a revision or the number of sheets may stand behind the drawing', () => {
  const weld = (drawing: string, weldNo: string, spool = '') => ({
    id: `${drawing} ${spool}`.trim(),
    drawing,
    weldNo,
    spool,
  })
  const find = weldFinder([
    ...[weld('ISO-50', 'W1', 'SP-1'), weld('ISO-50', 'W1', 'SP-2'), weld('L-88-SP01', 'W1'), weld('L-88-SP02', 'W1')],
    ...[weld('P-9-01', 'W1'), weld('P-9-02', 'W1')],
  ])
  // The 2 of "Rev. 2" must not pass for a sheet: with "Sheet 1" behind it the answer is P-9-01,
  // and alone it leaves both open.
  const cases: [token: string, named: string, id?: string][] = [
    ['W1', 'ISO-50 Spool 2', 'ISO-50 SP-2'],
    ['SP2/W1', 'ISO-50', 'ISO-50 SP-2'],
    ['W1', 'L-88 Spool No. 2', 'L-88-SP02'],
    ['W1', 'P-9 Rev. 2 Sheet 1', 'P-9-01'],
    ['W1', 'P-9 (2/2)', 'P-9-02'],
    ['W1', 'P-9 Rev. 2'],
    ['SH2-W1', 'P-9', 'P-9-02'],
  ]
  for (const [token, named, id] of cases) assert.equal(find(token, named)?.id, id, `${token} on ${named}`)
  const withSheets = weldFinder([weld('P-7-01', '01-1'), weld('P-7-02', '02-1')])
  assert.equal(withSheets('1', 'P-7 Sheet 2')?.id, 'P-7-02', 'the log has the sheet in the number')
})

test('letters of the line before the number of its weld', () => {
  // The MS of the token stands in the drawing's name, not in the weld's number, and 209 has lost
  // its zero.
  const known = ['W0209', 'W0210'].map(weldNo => ({ id: weldNo, weldNo, drawing: 'BLR3-MS-0101-SHT 2' }))
  const find = weldFinder(known)
  assert.equal(find('MS209', '0101 sht 2')?.id, 'W0209')
})

test('a number may leave out its letters, or what a tie-in has in common with the weld before it', () => {
  const find = weldFinder(
    [
      ['CL-11873', 'C14-J1'],
      ['CL-11873', 'C15-J1'],
      ['IS-061', '1396/1397'],
    ].map(([drawing, weldNo]) => ({ id: weldNo!, drawing: drawing!, weldNo: weldNo! })),
  )
  assert.deepEqual(
    ['14/1', '15/1', '16/1', '1396/97'].map(token => find(token)?.id),
    ['C14-J1', 'C15-J1', undefined, '1396/1397'],
  )
})

test('the sheet behind the number of a drawing is no spool of the same number', () => {
  // Both welds are on sheet 01. Were that 01 taken for spool 1, it would speak for S-1, which
  // holds weld 3, and against weld 4.
  const find = weldFinder(
    [
      ['S-1', '3'],
      ['S-2', '4'],
    ].map(([spool, weldNo]) => ({ id: weldNo!, drawing: 'FG-1182', sheet: '01', spool: spool!, weldNo: weldNo! })),
  )
  assert.equal(find('4', { drawings: ['FG-1182 / 01'], spool: 'S-2' })?.id, '4')
})
