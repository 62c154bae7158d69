/*
 * Checks which logged weld each row of a sample report or workbook is matched to. Known welds are
 * built from short ids, and a report goes through the parser both as text and as a printed page
 * made of that same text. The rows come back as ids, compared as a whole and in order, so a weld
 * that must stay unmatched shows by its absence. The workbook test calls its own parser and
 * compares ids only.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { printed } from '../testing/printed-page.ts'
import { parseNDEReport } from './report.ts'
import { parseNDESheet } from './sheet.ts'

/** Welds of a project as "DRAWING/NUMBER", or "DRAWING/NUMBER/SPOOL". */
const log = (...ids: string[]) =>
  ids.map(id => {
    // A missing third part leaves the spool empty. The uncut id is kept too, since the expected
    // rows are written with it.
    const [drawing = '', weldNo = '', spool = ''] = id.split('/')
    return { id, drawing, weldNo, spool }
  })

/** Each weld that was found, with the first letter of its result. */
function found(report: string, known: ReturnType<typeof log>): string[] {
  const text = `UT REPORT   Report No. UT-9\n${report}`
  // One letter is enough to tell A from R, however the rest of a result is worded.
  return parseNDEReport(text, known, printed(text)).rows.map(({ weldId, result }) => `${weldId} ${result[0]}`)
}

test('a line with its sheet stands once above its welds, and the numbers of defects below them are no welds', () => {
  const report = `LINE – SHEET   WELD   #1   #2   A   R   COMMENTS
5513 – 1       3      ✓    ✓    ●
               4      ✓    7    ●
5513 – 2       1      ✓    2         ●
               4      ✓    ✓    ●
✓ no defect    1 incomplete penetration   2 porosity   3 slag   R repair`
  // Both sheets have welds 1, 3 and 4, so the number alone settles nothing. "5513 – 1" fits
  // P-5513-4-001 because 001 without its zeros is 1, while the 4 is in both names.
  const known = log(...['1', '3', '4'].flatMap(weld => [`P-5513-4-001/${weld}`, `P-5513-4-002/${weld}`]))
  assert.deepEqual(found(report, known), [
    'P-5513-4-001/3 A',
    'P-5513-4-001/4 A',
    'P-5513-4-002/1 R',
    'P-5513-4-002/4 A',
  ])
})

test('spool B of a drawing is the one that ends so, and no other spool has its welds', () => {
  const report = `Drawing: MS-1002 Spool B + Spool A
Weld    Spool   Evaluation
FW-01   B       Acceptable
FW-02   B       Rejectable
FW-03   A       Acceptable`
  const welds = ['A/FW-01', 'A/FW-02', 'A/FW-03', 'B/FW-01', 'B/FW-02']
  const expected = ['B/FW-01 A', 'B/FW-02 R', 'A/FW-03 A']
  const prefixed = (ids: string[]) => ids.map(id => `MS-1002-SPL-${id}`)
  assert.deepEqual(found(report, log(...prefixed(welds))), prefixed(expected))
  // Of sheets that are numbered the report tells nothing.
  const onSheets = log(...welds.map(id => id.replace('A/', 'MS-1002-1/').replace('B/', 'MS-1002-2/')))
  // FW-01 and FW-02 are on both sheets and so match neither, but FW-03 is on one alone.
  assert.deepEqual(found(report, onSheets), ['MS-1002-1/FW-03 A'])
})

test('the letters that a report puts before bare numbers name no other weld', () => {
  const on = (weld: string, other: string) =>
    `Drawing   Joint   Result\nP-3010    ${weld}    Acc\nP-3010    ${other}    Rej`
  const bare = log('P-3010/301', 'P-3010/302')
  for (const letters of ['M', 'FW-', 'S'])
    assert.deepEqual(found(on(`${letters}301`, `${letters}302`), bare), ['P-3010/301 A', 'P-3010/302 R'], letters)
  assert.deepEqual(found(on('W-301', 'W-302'), log('P-3010/J301', 'P-3010/J302')), ['P-3010/J301 A', 'P-3010/J302 R'])
  // Both rows come down to 301, with opposite results, so neither may claim the weld.
  assert.deepEqual(found(on('FW-301', 'SW-301'), bare), [], 'two welds of one number')
  assert.deepEqual(found(on('FW-301', 'FW-302'), log('P-3010/S301', 'P-3010/S302')), [], 'made in the shop')
})

test('in a workbook, too, what stands in a column tells that it has the drawings', () => {
  // W1 is in all three places, and only the spool in "Probes Part" tells them apart.
  const known = log('HPS-201-1/W1/201-A', 'HPS-201-2/W1/201-B', 'HPS-202-1/W1/202-A')
  const records = ['201-B', '202-A'].map(part => ({ 'Probes Part': part, Weld: 'W1', Assessment: 'Complies' }))
  const { rows } = parseNDESheet(records, known, { method: 'UT', text: 'HP steam 201-B, 202-A' })
  assert.deepEqual(
    rows.map(({ weldId }) => weldId),
    ['HPS-201-2/W1/201-B', 'HPS-202-1/W1/202-A'],
  )
})

test('a ditto mark repeats the drawing over the films between two welds', () => {
  // The padding keeps J-6 in the column of the other joints, whatever the length of the mark.
  const report = (mark: string) => `Isometric No.   Joint No.   Film   Observation   Decision
DG-012          J-5         0-1    NSD           Accepted
                            1-2    NSD           Accepted
${mark.padEnd(15)} J-6         0-1    POR           Accepted
                            1-2    NSD           Accepted
DG-013          J-2 y J-3   0-1    NSD           Accepted`
  // J-6 is on both drawings, so only the ditto mark can decide for DG-012.
  const known = log('DG-012/J-5', 'DG-012/J-6', 'DG-013/J-2', 'DG-013/J-3', 'DG-013/J-6')
  for (const mark of ['-do-', '〃', 'Idem'])
    assert.deepEqual(found(report(mark), known), ['DG-012/J-5 A', 'DG-012/J-6 A', 'DG-013/J-2 A', 'DG-013/J-3 A'], mark)
})

test('a line over its welds names their drawing, whatever it says of them', () => {
  const report = `Weld   Film   Welder   Result
ISO P-1042 SHT 2 — 6" SCH 80 (.432)
FW-1   0-1    KT-14    Acc
ISO P-1043 SHT 1 — 4" / FW-2 IS 2" SCH 160
FW-1   0-1    KT-14    Rej
FW-2   0-1    KT-14    Acc`
  // In the first heading .432 has three digits, and would pass for the line instead of 1042 if
  // NO_NUMBERS did not take it out.
  const known = log(...['1042-01', '1042-02', '1043-01'].flatMap(sheet => [`27-P-${sheet}/FW-1`, `27-P-${sheet}/FW-2`]))
  assert.deepEqual(found(report, known), ['27-P-1042-02/FW-1 A', '27-P-1043-01/FW-1 R', '27-P-1043-01/FW-2 A'])
})

test('a cell may describe its welds before it numbers them', () => {
  const report = `Item   Weld identification                     Status
1      ISO 0033, 8" butt welds J2, J3 & J7     Acceptable
2      ISO 0035, 6" flange weld J2             Acceptable`
  // J2 is on both drawings, and 8840 is in both names, so 33 or 35 must decide.
  const known = log(...['J2', 'J3', 'J7'].flatMap(weld => [`TW-8840-ISO-0033/${weld}`, `TW-8840-ISO-0035/${weld}`]))
  const on = (weld: string) => `TW-8840-ISO-${weld} A`
  assert.deepEqual(found(report, known), ['0033/J2', '0033/J3', '0033/J7', '0035/J2'].map(on))
})
