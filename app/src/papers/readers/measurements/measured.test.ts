/*
 * Runs whole reports, written as text, through the report parser and compares what each weld ends
 * up with, so the measurement readers are tested together with the finding of tables, welds and
 * scales. Most cases go through one helper that joins readings, soak and minutes into a line per
 * weld and skips what is empty; a bare weld number therefore means that nothing was measured. The
 * spacing inside the texts matters, as it sets the columns apart. One case feeds a row of a
 * spreadsheet to the sheet parser instead.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { parseNDEReport } from '../nde/report.ts'
import { parseNDESheet } from '../nde/sheet.ts'
import { printed } from '../testing/printed-page.ts'

/**
 * The parser is given these as the welds already on record; the texts refer to them by number and
 * drawing.
 */
const known = ['W-1', 'W-2', 'W-3'].map(weldNo => ({ id: weldNo, weldNo, drawing: 'ISO-1' }))

/** What was measured on each weld, as "readings | soak | minutes". */
const measured = (text: string) =>
  parseNDEReport(text, known, printed(text)).rows.map(({ weldNo, readings, temp, hold }) =>
    [weldNo, readings, temp, hold].filter(Boolean).join(' | '),
  )

test('hardness numbers are read from their columns, and nothing else is taken for one', () => {
  // The tables below name no scale in their headers, or several; the "HB" of the first two results
  // comes from "225 BHN" here. That 225 itself must not turn up among the readings.
  const title = 'HARDNESS TEST REPORT   Report No: HT-7\nMax. hardness: 225 BHN   Tester: TB-4471\n\n'
  // Size and Limit hold numbers that would pass as hardness, 168 and 225, and are kept out by
  // their headers alone. The 248 above the limit is still reported as it was read.
  assert.deepEqual(
    measured(`${title}Weld No   Size   Base   HAZ   Weld   Limit   Result
W-1       168    172    205   214    225     Acc
W-2       168    175    219   248    225     Acc`),
    ['W-1 | 172, 205, 214 HB', 'W-2 | 175, 219, 248 HB'],
  )
  // A row for each zone, and an average that would hide the highest.
  assert.deepEqual(
    measured(`${title}Weld No   Location      Reading 1   Reading 2   Average   Result
W-1       Base metal    160         163         161       Accepted
          HAZ           190         196         193
          Weld          219         231         225
W-2       Base metal    158         161         160       Accepted`),
    ['W-1 | 160, 163, 190, 196, 219, 231 HB', 'W-2 | 158, 161 HB'],
  )
  // What a rebound hammer gave stands beside what it was converted to.
  assert.deepEqual(
    measured(`${title}Weld No   Weld HLD   Weld HB   HAZ HLD   HAZ HB   Result
W-1       462        209       455       202      Acc`),
    ['W-1 | 209, 202 HB'],
  )
})

// Each page is a record of its own, so the readings of one weld must not run over into the next.
test('on the sheet of one weld the readings stand in lines', () => {
  const sheet = (weld: string, haz: string) => `BRINELL HARDNESS TEST RECORD
Record No: HT-8   Weld No.: ${weld}   Drawing No.: ISO-1
Max. hardness: 200 HBW
Weld metal: 187, 191, 185
HAZ (left): ${haz}
Result:  [X] Acceptable   [ ] Not acceptable`
  // The form feed parts the two pages.
  assert.deepEqual(measured([sheet('W-1', '178, 180'), sheet('W-2', '204, 209')].join('\n\f\n')), [
    'W-1 | 187, 191, 185, 178, 180 HB',
    'W-2 | 187, 191, 185, 204, 209 HB',
  ])
})

test('a sheet with the places around the pipe, in two languages', () => {
  const text = `HARDNESS TEST RECORD
Report No. 报告编号   HB-118   Weld No.: W-1   Drawing No.: ISO-1
Position   BM 1   HAZ 1   WM    HAZ 2
12:00      165    201     210   199
6:00       167    232     219   208

Tested by 检测       Reviewed by 审核
Li Wei              Zhang Min`
  // The rows for 12:00 and 6:00 belong to one weld and are joined in order. No scale is expected:
  // the "HB" of the report number must not be taken for one.
  assert.deepEqual(measured(text), ['W-1 | 165, 201, 210, 199, 167, 232, 219, 208'])
  const { reportNo, technician } = parseNDEReport(text, known, printed(text))
  assert.deepEqual([reportNo, technician], ['HB-118', 'Li Wei'])
})

test('the places of the readings head columns in German, too', () => {
  const text = `Härteprüfung
Protokoll-Nr.: HP 061/2024   Isometrie: ISO-1   Zul. Härte: max. 350 HV10
Naht   GW 1   WEZ 1   SG    WEZ 2   GW 2   Ergebnis
W-1    158    201     214   205     161    i.O.
W-2    160    198     219   207     159    i.O.`
  // The scale comes from the limit above the table, where "HV10" is written as HV.
  assert.deepEqual(measured(text), ['W-1 | 158, 201, 214, 205, 161 HV', 'W-2 | 160, 198, 219, 207, 159 HV'])
})

test('of a heat treatment, the soak as it was and not as it was asked for', () => {
  const load = 'POST WELD HEAT TREATMENT REPORT   Report No: PW-3\nJoint Nos.: W-1, W-2 & W-3   Drawing No.: ISO-1\n\n'
  // One chart covers the whole load, so each of the three welds is expected to have the same soak.
  const all = (soak: string) => ['W-1', 'W-2', 'W-3'].map(weld => `${weld}${soak}`)
  // The heating rate has degrees and hours too, but its label rules it out. 1 hr 10 min makes 70.
  assert.deepEqual(
    measured(`${load}Parameter               Required      Actual
Rate of heating         200°C/hr      165°C/hr
Soaking temperature     600 - 650°C   625°C
Soaking time            60 min.       1 hr 10 min

Result: Satisfactory`),
    all(' | 625 °C | 70'),
  )
  assert.deepEqual(
    measured(`${load}Soak: 1150°F for 1 hour 5 minutes. Heating rate 300°F/hr.

Result: Satisfactory`),
    all(' | 1150 °F | 65'),
  )
  // A range and a bare minimum are demands, not measurements, so the welds stand without a soak.
  assert.deepEqual(
    measured(`${load}Soak temperature: 1100 - 1200 °F
Soak time: 1 hr min.

Result: Satisfactory`),
    all(''),
  )
  // W-3 is named in the heading but has no row, so it gets no values from the others. The 300 of
  // the start is ignored, and 1.5 hours become 90 minutes.
  assert.deepEqual(
    measured(`${load}Weld No   Start temp. (°C)   Holding temp. (°C)   Holding time (Hr)   Result
W-1       300                715                  2.0                 ACC
W-2       300                655                  1.5                 REJ`),
    ['W-1 | 715 °C | 120', 'W-2 | 655 °C | 90', 'W-3'],
  )
})

// No field states the method, so it has to follow from the columns. The readings hold the alloy,
// not the percentages of its elements.
test('an analyzer names the alloy that it found, and chromium is no radiograph', () => {
  const row = { 'Weld No': 'W-1', 'Alloy 1': 'SS-304', Cr: '18.3', Ni: '8.1', Mo: '0.2', 'Pass/Fail': 'PASS' }
  const [found] = parseNDESheet([row], known).rows
  assert.deepEqual([found?.method, found?.readings, found?.result], ['PMI', 'SS-304', 'Accept'])
})

test('a report names the highest hardness that it allows, in many ways', () => {
  const rows = 'Weld No   HAZ    Weld   Result\nW-1       205    214    Acc'
  // The number stands before or after the scale, and the word for the limit before, behind or in
  // the cell to the left. BHN and HBW both come out as HB.
  for (const limit of [
    'Max. Allowable: 241 BHN',
    'Acceptance criteria   MAX. 241 HB',
    'Standard: HB ≤ 241',
    'Required hardness: 241 BHN max.',
    'Limit 241 HBW',
  ]) {
    const text = `HARDNESS TEST REPORT   Report No: HT-7\n${limit}\n\n${rows}`
    // The wording is passed as the message, so a failure shows which one was not understood.
    assert.equal(parseNDEReport(text, known, printed(text)).rows[0]?.specified, '241 HB', limit)
  }
})

test('a report in French alone, and a form with two fields on each line', () => {
  // One cell can hold two readings: "152 / 149" gives both, in the order of the columns.
  assert.deepEqual(
    measured(`RAPPORT DE CONTRÔLE DE DURETÉ   Rapport N° : RD-551   Critère : 250 HV10 max

Repère soudure   Métal de base   ZAT         Métal fondu   Résultat
W-1              152 / 149       249 / 257   210 / 208     Acceptable`),
    ['W-1 | 152, 149, 249, 257, 210, 208 HV'],
  )
  // Required and actual soak share a line here, and only the actual one may be taken.
  const form = `PWHT RECORD SHEET
Record No.              PW-0907            Weld No.             W-1
Soak Temp (Required)    1250 - 1400 °F     Soak Temp (Actual)   1330 °F
Result                  Accepted           Performed by         Wes Tolliver`
  assert.deepEqual(measured(form), ['W-1 | 1330 °F'])
  assert.equal(parseNDEReport(form, known, printed(form)).rows[0]?.result, 'Accept')
})
