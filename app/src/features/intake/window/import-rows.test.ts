/*
 * Checks how tables of many layouts and languages become rows with named fields. Cells or printed
 * text go to importTables, which picks a table and matches its columns; rowsOf then turns that
 * table into rows, and atOnce runs its steps to the end. Expected values are mostly the cells as
 * rowsOf leaves them; where the wording of a result does not matter, normResult brings it to one
 * form first. One test replaces the clock, and one stores a matching of columns through
 * keepMatched.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { atOnce } from '../../../base/kernel/common/steps.ts'
import { printed } from '../../../papers/readers/testing/printed-page.ts'
import { normResult } from '../../../trade/result-words.ts'
import { IMPORT_KINDS, type ImportKind } from './import-kinds.ts'
import { rowsOf } from './import-rows.ts'
import { importTables } from './import-tables.ts'
import { keepMatched } from './matched-columns.ts'

/**
 * The spacing in the text is part of the data, because it places each word under its heading. `as
 * never` lets a document through that has a layout and nothing else.
 */
const printedLog = async (text: string) => {
  const { best } = await importTables(IMPORT_KINDS.welds, { layout: printed(text) } as never)
  return atOnce(rowsOf(IMPORT_KINDS.welds, best!))
}

const read = (...aoa: string[][]) => readAs(IMPORT_KINDS.welds, aoa)

/**
 * Every table comes from a sheet named "Log", which tells nothing of a year or a kind. Tests in
 * which the sheet's name matters call importTables themselves.
 */
async function readAs(kind: ImportKind, aoa: string[][]): Promise<readonly Record<string, string>[]> {
  const sheets = [{ name: 'Log', aoa }]
  const { best } = await importTables(kind, { sheets } as never)
  return atOnce(rowsOf(kind, best!))
}

// A bare 5 under "FM" becomes "FM5", so that it cannot be mistaken for F-Number 5. "FM1" has its
// letters already and does not get them twice.
test('the filler groups of ISO 9606 are no F-Numbers', async () => {
  const tests = [
    ['W1', '141', '5'],
    ['W1', '141', 'FM1'],
  ]
  const rows = await readAs(IMPORT_KINDS.wpq, [['Stamp', 'Process', 'FM'], ...tests])
  assert.deepEqual(
    rows.map(({ fNo }) => fNo),
    ['FM5', 'FM1'],
  )
})

test('a tube is as good as the worst of its visual inspections', async () => {
  // "i.O." is German for in order, "n.i.O." for not in order. Weld 2 passes from outside and fails
  // in the endoscope, so it is rejected; weld 3 has one result, and that counts. "REP-22" in the
  // last line is no result at all.
  const rows = await read(
    ['Lp.', 'Naht', 'Iso', 'VT außen', 'VT innen', 'Endoskopie'],
    ...[
      ['1', 'S1', 'A', 'i.O.', 'i.O.', ''],
      ['2', 'S2', 'A', 'i.O.', '', 'n.i.O.'],
      ['3', 'S3', 'A', '', 'i.O.', ''],
      ['4', 'S4', 'A', '', '', 'REP-22'],
    ],
  )
  // x_PT is checked as well, so that none of the three columns is taken for a penetrant test.
  assert.deepEqual(
    rows.map(({ visual, x_PT }) => [normResult(visual), x_PT]),
    ['Accept', 'Reject', 'Accept', ''].map(result => [result, undefined]),
  )
})

test('a report on fit-ups, with the drawing among the fields of its form and signatures below the welds', async () => {
  // The drawing is cut out of "P-140-05 Rev 0", a field of the form. Three things could go wrong
  // here: the revision staying with the drawing, the signature lines turning into welds, and the
  // result landing in ndeResult.
  const rows = await printedLog(`
FIT-UP INSPECTION REPORT
Drawing No.    P-140-05 Rev 0    ITP / Activity    4 / 2
Location       Bay 3             RFI No.           RFI-442
Joint No.   Size   Thk (mm)   Root gap (mm)   Result
S01         6"     7.11       3.0             ACC
S02         6"     7.11       5.5             REJ
            Contractor QC   Client   TPI
Name        A. Thomas       F. Anwar   R. Menon
Date        12/12/2026      12/12/2026   12/12/2026`)
  assert.deepEqual(
    rows.map(({ weldNo, drawing, fitUp, ndeResult }) => [weldNo, drawing, fitUp, ndeResult]),
    [
      ['S01', 'P-140-05', 'ACC', undefined],
      ['S02', 'P-140-05', 'REJ', undefined],
    ],
  )
})

test('a log of visual inspections alone makes no radiograph of its result', async () => {
  // The cells stay the same, "ok" and then "nok", and just the headings change. A different
  // outcome can therefore come from nothing but the headings.
  const result = async (...headings: string[]) => {
    const [row] = await read(['Weld No', 'Iso', ...headings], ['1', 'A', 'ok', 'nok'])
    return [normResult(row?.visual), normResult(row?.ndeResult)]
  }
  // A plain "Result" beside a borescope is that of the same inspection, so the worse "nok"
  // decides. In the lines below, the second heading names an examination of its own and the two
  // stay apart.
  assert.deepEqual(await result('Borescope', 'Result'), ['Reject', ''])
  assert.deepEqual(await result('VT', 'RT Result'), ['Accept', 'Reject'])
  assert.deepEqual(await result('VT', 'ZfP Ergebnis'), ['Accept', 'Reject'])
  assert.deepEqual(await result('VT_RESULT', 'RT_RESULT'), ['Accept', 'Reject'])
})

test('the result in a report on the welding is that of a look at the weld, and no radiograph', async () => {
  // Rows always have three cells after the welder; where fewer headings are given, the last cells
  // stand under none.
  const result = async (...headings: string[]) => {
    const [row] = await read(['Joint No', 'Iso', 'Welder', ...headings], ['1', 'A', 'W1', 'ok', 'ok', 'R-7'])
    return [normResult(row?.visual), normResult(row?.ndeResult), normResult(row?.fitUp)]
  }
  // With nothing but a welder beside it, "Result" is visual. A column for RT or a film number
  // turns the log into one of radiographs, and the visual result stays empty.
  assert.deepEqual(await result('Result'), ['Accept', '', ''])
  assert.deepEqual(await result('Result', 'RT'), ['', 'Accept', ''])
  assert.deepEqual(await result('Result', 'Remarks', 'Film no'), ['', 'Accept', ''])
  // "R-7" under the RFI number must not become the result of the fit-up; the status beside it is
  // that.
  assert.deepEqual(await result('Visual', 'Fit-up Status', 'Fit-up RFI No.'), ['Accept', '', 'Accept'])
  // A root gap is measured before welding, so the status beside it belongs to the fit-up.
  const [joint] = await read(['Joint No', 'Iso', 'Root gap', 'Status'], ['1', 'A', '6', 'Rejected'])
  assert.equal(normResult(joint?.fitUp), 'Reject')
})

test('a cell gets the unit or the schedule that its column tells', async () => {
  // Numbers the welds from 1 and gives them one drawing and one day, so that a case needs to state
  // just the size and the wall.
  const log = (size: string, wall: string, ...cells: [string, string][]) =>
    read(['Weld no', 'Iso', size, wall, 'Date'], ...cells.map((cell, at) => [`${at + 1}`, 'A', ...cell, '2026-05-01']))
  const sizes = async (...given: Parameters<typeof log>) => (await log(...given)).map(({ size, thk }) => [size, thk])
  // Where two schedules stand in a cell, the first is taken: "40 x 80" gives SCH 40 and "STD/XS"
  // gives SCH STD. The size "6x2" stays whole.
  assert.deepEqual(await sizes('Size', 'Sch', ['6', '40'], ['6x2', '40 x 80'], ['3/4', 'S160'], ['4', 'STD/XS']), [
    ...[
      ['6', 'SCH 40'],
      ['6x2', 'SCH 40'],
      ['3/4', 'SCH 160'],
    ],
    ['4', 'SCH STD'],
  ])
  // Clad pipe has a wall, and no schedule.
  const [clad] = await read(
    ['Weld no', 'Iso', 'Size', 'Thk. (mm)', 'Sch.', 'Date'],
    ['1', 'A', '8', '15.9', '', '2026-05-01'],
  )
  // The empty schedule must not displace the wall from the column before it.
  assert.equal(clad?.thk, '15.9 mm')
  // 2 inch pipe is 60.3 mm across, so 40 cannot be its wall in millimetres; under "Wall" it must
  // be a schedule.
  assert.deepEqual(await sizes('Size', 'Wall', ['2', '40'], ['4', '80']), [
    ['2', 'SCH 40'],
    ['4', 'SCH 80'],
  ])
  // Units are decided cell by cell: 3,91 and 9.53 are millimetres, while 0.237 is a wall in inches
  // and stays bare. The decimal comma is kept.
  assert.deepEqual(await sizes('Size', 'Wall', ['2', '3,91'], ['16', '9.53'], ['4', '0.237']), [
    ...[
      ['2', '3,91 mm'],
      ['16', '9.53 mm'],
    ],
    ['4', '0.237'],
  ])
  // Above 1 and still in inches, so a simple limit of 1 between inches and millimetres would not
  // do.
  assert.deepEqual(await sizes('Size', 'Wall', ['12', '1.312']), [['12', '1.312']])
  // A round metric size is nominal: 20 becomes DN 20, not a diameter of 20 mm. A reducing size
  // gets DN once, in front.
  assert.deepEqual(await sizes('Size (mm)', 'Wall', ['20', '2.9'], ['80x50', '5.5']), [
    ['DN 20', '2.9 mm'],
    ['DN 80x50', '5.5 mm'],
  ])
  // One cell with DN does not make the whole column metric. 100 becomes DN 100, but 4 is still 4
  // inches, although its wall is in millimetres.
  assert.deepEqual(await sizes('Size', 'Wall', ['DN50', '5.5'], ['4', '6'], ['100', '6']), [
    ['DN50', '5.5 mm'],
    ['4', '6 mm'],
    ['DN 100', '6 mm'],
  ])
  // 57 and 219 are outside diameters in millimetres and no nominal sizes, so they get "mm" and not
  // "DN".
  assert.deepEqual(await sizes('Size', 'Wall', ['57', '3'], ['219', '8']), [
    ['57 mm', '3 mm'],
    ['219 mm', '8 mm'],
  ])
  assert.deepEqual(await sizes('Size', 'Wall', ['53', '1.5'], ['104', '2']), [
    ['53 mm', '1.5 mm'],
    ['104 mm', '2 mm'],
  ])
  // "12 x 1" could be read as two sizes in inches, so it gets its unit; "29 x 1,5" is left as it
  // is. The wall stays empty, as it stands in the size.
  assert.deepEqual(await sizes('Size', 'Wall', ['29 x 1,5', ''], ['12 x 1', '']), [
    ['29 x 1,5', ''],
    ['12 x 1 mm', ''],
  ])
  // Where pipe of two walls meets.
  assert.deepEqual(await sizes('Dia', 'WT', ['24"', '12.7'], ['24"', '12.7/15.9']), [
    ['24"', '12.7 mm'],
    ['24"', '12.7 mm/15.9 mm'],
  ])
  // Half an inch is usual on large pipe, so 0.5 must not become half a millimetre.
  assert.deepEqual(await sizes('Size', 'Wall', ['16', '0.5'], ['24', '0.5']), [
    ['16', '0.5'],
    ['24', '0.5'],
  ])
  // The heading means nominal bore, yet what is plainly in inches stays so: the fraction 1.1/2 and
  // the size with an inch mark.
  assert.deepEqual(await sizes('N.B.', 'Thk', ['50', '3.91'], ['1.1/2', '5.08'], ['2"', '3.91']), [
    ...[
      ['DN 50', '3.91 mm'],
      ['1.1/2', '5.08 mm'],
    ],
    ['2"', '3.91 mm'],
  ])
})

test('the tally of a pipeline keeps its stations, and what automated ultrasonic testing found', async () => {
  // The whole row is compared, so a field too many fails as well. "122+80" must stay text, not a
  // sum or a size, and automated ultrasonic testing is recorded as method UT.
  const rows = await read(
    ['Weld #', 'Station', 'Dia', 'Date', 'AUT Result', 'AUT Report'],
    ['ML-7', '122+80', '16', '2026-12-03', 'Cut out', 'AUT-1'],
  )
  assert.deepEqual(rows, [
    {
      ...{ weldNo: 'ML-7', station: '122+80', size: '16', weldDate: '2026-12-03' },
      ...{ ndeResult: 'Cut out', ndeReport: 'AUT-1', x_method: 'UT' },
    },
  ])
})

test('two weld each pass of large pipe: in columns of their own, or in a second line', async () => {
  const wanted = 'W01/W02/W03/W04'
  // Welders are joined in the order of the columns, the root before the cap.
  const [columns] = await read(
    ['Joint No', 'KP', 'Date', 'Root 1', 'Root 2', 'Cap (L)', 'Cap (R)'],
    ['J-17', '3+100', '2026-11-14', 'W01', 'W02', 'W03', 'W04'],
  )
  assert.equal(columns?.welders, wanted)
  // The second line of J-17 either leaves its name blank or repeats it; both must end in one row.
  // W01 stands under two passes but is listed once. J-18 follows to show that a line with a new
  // name is not drawn into the weld above.
  for (const again of [
    ['', '', ''],
    ['J-17', '3+100', '2026-11-14'],
  ]) {
    const lines = await read(
      ['Joint No', 'KP', 'Date', 'R', 'H', 'C', 'RT Result'],
      ['J-17', '3+100', '2026-11-14', 'W01', 'W01', 'W02', 'Acc'],
      [...again, 'W03', 'W03', 'W04', ''],
      ['J-18', '3+112', '2026-11-14', 'W01', 'W01', 'W02', 'Rej'],
    )
    assert.deepEqual(
      lines.map(({ weldNo, welders }) => [weldNo, welders]),
      [
        ['J-17', 'W01/W02/W03/W04'],
        ['J-18', 'W01/W02'],
      ],
    )
  }
})

test('logs of German and Polish offices: both welders, the wall behind the diameter, heat treatment, hardness', async () => {
  // One weld serves both languages, so the headings alone make the difference. "AB/2" has a slash
  // within the stamp, the same sign that parts two welders.
  const weld = ['4', '0815-01', '100', '114,3 x 8,8', 'Ż3', 'AB/2', '02.02.2026', 'i.O.', '190']
  // The size is taken from the DN column. "114,3 x 8,8" goes to the wall as a whole, with the unit
  // of its heading put behind both numbers.
  const wanted = {
    ...{ weldNo: '4', drawing: '0815-01', size: 'DN 100', thk: '114,3 mm x 8,8 mm', welders: 'Ż3/AB/2' },
    ...{ weldDate: '02.02.2026', x_PWHT: 'i.O.', x_HT: '190 HV' },
  }
  const german = ['Naht-Nr.', 'Zeichnungs-Nr.', 'DN', 'Da x s [mm]', 'Schweißer Wurzel', 'Schweißer Decklage']
  // The hardness scale comes from the heading: 190 under "HV10" becomes "190 HV".
  assert.deepEqual(await read([...german, 'Schweißdatum', 'WBH', 'Härte HV10'], weld), [wanted])
  const polish = ['Nr spoiny', 'Nr rysunku', 'DN', 'D x t [mm]', 'Spawacz grań', 'Spawacz lico', 'Data spawania']
  assert.deepEqual(await read([...polish, 'Obróbka cieplna', 'Twardość HV10'], weld), [wanted])
  // German and Polish headings stand in one row here, so the language is not settled once for the
  // whole table.
  const [other] = await read(
    ['Isometrie', 'Naht', 'Nennweite', 'Chargen-Nr.', 'geschweißt am', 'Nr protokołu RT'],
    ['0815-01', '1', '80', 'A1', '12.05.26', 'RT-9'],
  )
  assert.deepEqual([other?.size, other?.heat1, other?.weldDate, other?.ndeReport], ['DN 80', 'A1', '12.05.26', 'RT-9'])
})

test('registers of welders and procedures in German and Polish, also where millimetres go without saying', async () => {
  // Of the range from 2 to 8, the upper end becomes maxThk. Its heading names no unit, yet the
  // wall gets "mm", while the diameter 21,3 stays bare.
  const [german] = await readAs(IMPORT_KINDS.wpq, [
    ['Schweißer', 'Stempel-Nr.', 'Verfahren', 'Dicke von', 'Dicke bis', 'Rohr-Ø min.', 'geprüft am', 'Zeugnis-Nr.'],
    ['Jo Marsh', 'M 12', '141', '2', '8', '21,3', '02.06.2025', '4711'],
  ])
  assert.deepEqual(german, {
    ...{ name: 'Jo Marsh', stamp: 'M 12', process: '141', maxThk: '8 mm', diaQual: '21,3' },
    ...{ qualDate: '02.06.2025', wpqNo: '4711' },
  })
  // A unit in the heading goes to both ends of a range: "3-12,6" becomes "3 mm-12,6 mm". A sign
  // such as ≥ stays in front.
  const [iso] = await readAs(IMPORT_KINDS.wpq, [
    ['Stempel', 'Prozess', 'Geltungsbereich t [mm]', 'Geltungsbereich D [mm]', 'Zertifikat Nr.'],
    ['M 12', '141', '3-12,6', '≥ 57', '4711'],
  ])
  assert.deepEqual([iso?.maxThk, iso?.diaQual, iso?.wpqNo], ['3 mm-12,6 mm', '≥ 57 mm', '4711'])
  const [polish] = await readAs(IMPORT_KINDS.wps, [
    ['Nr WPS', 'Rewizja', 'Proces', 'Grupa materiałowa', 'Zakres grubości [mm]', 'Zakres średnic [mm]', 'Nr WPQR'],
    ['WPS-12', '1', '141/111', '1.2', '3-20', '≥ 57', 'Q-7'],
  ])
  // The range of thickness stays whole in thkMin rather than being split into a lower and an upper
  // end.
  assert.deepEqual(polish, {
    ...{ number: 'WPS-12', revision: '1', process: '141/111', pNos: '1.2', thkMin: '3 mm-20 mm' },
    ...{ diaQual: '≥ 57 mm', pqr: 'Q-7' },
  })
})

test('the months of a continuity log in German and Polish', async () => {
  // Puts one mark under every month, so each heading yields one date.
  const used = async (...months: string[]) => {
    const rows = [
      ['Stempel', 'Prozess', ...months],
      ['M 12', '141', ...months.map(() => 'x')],
    ]
    return (await readAs(IMPORT_KINDS.continuity, rows)).map(({ date }) => date)
  }
  // A mark without a day counts for the last day of its month: "Mrz 24" gives 2024-03-31. The
  // dates follow the order of the columns, which is why December 2023 comes last.
  assert.deepEqual(await used('Mrz 24', 'Mai 24', 'Dez 23'), ['2024-03-31', '2024-05-31', '2023-12-31'])
  assert.deepEqual(await used('sty 24', 'październik 2023'), ['2024-01-31', '2023-10-31'])
})

test('a continuity log without its year tells nothing of months to come', async t => {
  const used = async (today: string) => {
    // The timers are reset first because Node refuses to enable them twice, and `used` runs twice
    // in this test. Noon keeps the day clear of midnight.
    t.mock.timers.reset()
    t.mock.timers.enable({ apis: ['Date'], now: Date.parse(`${today}T12:00`) })
    const log = [
      ['Stamp', 'Process', 'Oct', 'Nov', 'Dec'],
      ['K7', 'GTAW', 'X', '11/14', 'X'],
    ]
    return (await readAs(IMPORT_KINDS.continuity, log)).map(({ date }) => date)
  }
  // December is not over on the 20th, so its mark counts for today and not for the 31st. "11/14"
  // gives the day itself.
  assert.deepEqual(await used('2028-12-20'), ['2028-10-31', '2028-11-14', '2028-12-20'])
  // In January the same months can only be those of the year before, and December now counts to
  // its end.
  assert.deepEqual(await used('2029-01-08'), ['2028-10-31', '2028-11-14', '2028-12-31'])
})

test('units in a row of their own belong to the headings above them', async () => {
  // "Pipe" stands both as a group above OD and as a name below "Heat numbers", so a heading has to
  // be read together with its group. "No." in the row of units is no unit and must not spoil the
  // report.
  const groups = ['', '', 'Pipe', '', 'Heat numbers', '', 'Welding', 'NDE', '']
  const names = ['Weld No', 'Drawing', 'OD', 'Thk', 'Pipe', 'Fitting', 'Welder', 'Report', 'Result']
  const units = ['', '', 'mm', 'mm', '', '', '', 'No.', '']
  const weld = ['W-1', 'ISO-1', '114.3', '8.6', 'A12', 'B13', 'K207', 'RT-9', 'Reject']
  // The same row is expected from three layouts: three rows of headings, names merged upwards, and
  // print.
  const wanted = {
    ...{ weldNo: 'W-1', drawing: 'ISO-1', od: '114.3 mm', thk: '8.6 mm', heat1: 'A12', heat2: 'B13' },
    ...{ welders: 'K207', ndeReport: 'RT-9', ndeResult: 'Reject' },
  }
  assert.deepEqual(await read(groups, names, units, weld), [wanted])
  // The names of single columns may be merged with the row above.
  const merged = names.map((name, at) => groups[at] || (at < 2 ? name : ''))
  // with() returns a copy, so `names` stays as it was. "Weld No" and "Drawing" now stand in the
  // upper row, with blanks beneath them.
  assert.deepEqual(await read(merged, names.with(0, '').with(1, ''), units, weld), [wanted])
  const printedNames = `
                    Pipe            Heat numbers       Welding   NDE
Weld No   Drawing   OD      Thk     Pipe     Fitting   Welder    Report   Result
                    (mm)    (mm)
W-1       ISO-1     114.3   8.6     A12      B13       K207      RT-9     Reject`
  assert.deepEqual(await printedLog(printedNames), [wanted])
  // 60.3 is no size in inches.
  const [bare] = await read(['Weld No', 'OD', 'Thk', 'Date'], ['W-1', '60.3', '3.91', '2026-05-01'])
  assert.equal(bare?.thk, '3.91 mm')
})

test('a day with a result beside it, and the types of joints under "Joint"', async () => {
  // "Joint" would often be the number of the weld; here "Weld no" has that part, and BW and SW are
  // types. A cell with a result and a day is kept whole.
  const [first, second] = await read(
    ['ISO', 'Weld no', 'Joint', 'Weld date', 'VT / Date', 'RT / Date'],
    ['A-1', 'W-1', 'BW', '5/13/24', 'Acc 5/14/24', 'Rej 5/16/24'],
    ['A-1', 'W-2', 'SW', '5/13/24', 'Acc 5/14/24', ''],
  )
  assert.deepEqual([first?.jointType, first?.visual, first?.x_RT], ['BW', 'Acc 5/14/24', 'Rej 5/16/24'])
  // An empty string, not undefined: the column exists and its cell is blank.
  assert.deepEqual([second?.jointType, second?.x_RT], ['SW', ''])
})

test('the examination after a repair tells how the weld ended, with its own report and day', async () => {
  // Three ways to name the same second examination: R1, RT2 and "Repair RT". The cells are equal
  // for all three, so the outcome must be, too.
  const logs = [
    ['RT Report', 'RT Date', 'RT Result', 'R1 Report', 'R1 Result'],
    ['RT1 Report', 'RT1 Date', 'RT1 Result', 'RT2 Report', 'RT2 Result'],
    ['RT Report', 'RT Date', 'RT Result', 'Repair RT Report', 'Repair RT Result'],
  ]
  for (const names of logs) {
    const rows = await read(
      ['Iso', 'Weld No', 'WPS', ...names],
      ['V-1', '1', 'Q1', 'RT-1', '2026-01-12', 'Rep', 'RT-4', 'Acc'],
      ['V-1', '2', 'Q1', 'RT-1', '2026-01-12', 'Rep', '', ''],
      ['V-1', '3', 'Q1', 'RT-1', '2026-01-12', 'Acc', 'N/A', 'N/A'],
    )
    // The repaired weld has no day, because the second examination has no column for one and the
    // first day would be wrong beside RT-4. Blank and "N/A" both mean that no second examination
    // took place. The day may stand in either of two fields, depending on the headings.
    assert.deepEqual(
      rows.map(row => [normResult(row.ndeResult), row.ndeReport, row.ndeDate || row.x_RT_date]),
      [
        ['Repaired - Accept', 'RT-4', undefined],
        ['Reject', 'RT-1', '2026-01-12'],
        ['Accept', 'RT-1', '2026-01-12'],
      ],
      names.join(),
    )
  }
})

test('a reject after repair counts without the first result, and a second film alone tells of no repair', async () => {
  // Returns the result for x_PT as well, so that a column about a repair cannot slip into the
  // wrong method.
  const result = async (names: string[], ...cells: string[]) => {
    const [row] = await read(['Iso', 'Weld No', 'WPS', ...names], ['V-1', '1', 'Q1', ...cells])
    return [row?.ndeResult, row?.x_PT].map(normResult)
  }
  assert.deepEqual(await result(['RT Result', 'R1 Result'], '', 'Rej'), ['Reject', ''])
  // Both films are accepted, so nothing was repaired and the result is a plain Accept.
  assert.deepEqual(await result(['RT1 Result', 'RT2 Result'], 'Acc', 'Acc'), ['Accept', ''])
  const both = ['RT Result', 'PT Result', 'Result after repair']
  // "Result after repair" stands right behind PT but continues the rejected RT; the accepted PT
  // keeps its own result.
  assert.deepEqual(await result(both, 'Rej', 'Acc', 'Rej'), ['Reject', 'Accept'])
  // "Done" under PWHT is no result and must not break the link between RT and R1.
  assert.deepEqual(await result(['RT Result', 'PWHT', 'R1 Result'], '', 'Done', 'Rej'), ['Reject', ''])
  const [steel] = await read(
    ['Weld No', 'Welder', 'VT', 'VT after repair', 'UT', 'UT 2'],
    ['1', 'JT', 'Rej', 'Acc', 'Rej', 'Rej'],
  )
  // Each method follows its own repair: the visual inspection ends well, while "UT 2" is rejected
  // again.
  assert.deepEqual([steel?.visual, steel?.x_UT].map(normResult), ['Repaired - Accept', 'Reject'])
})

test('the log of a spool shop: who repaired a weld did not make it, and where it is made stands in a column', async () => {
  const [made, field] = await read(
    [
      'ISO DWG NO',
      'JOINT NO',
      'S/F',
      'ND1',
      'MAT. CLASS',
      'ROOT',
      'CAP',
      'REPAIR WELDER',
      'FIT-UP CLEARANCE NO',
      'STATUS',
    ],
    ['A-1', '1', 'S', '6', 'B2C', 'T07', 'T31', 'T99', 'FU-12', ''],
    ['A-1', '2', 'F', '6', 'B2C', '', '', '', '', 'DELETED BY REV.2'],
  )
  const { weldNo, size, lineClass, welders, fitUp, x_place } = made!
  // T99 made the repair and is missing from the welders. The clearance number FU-12 is no result,
  // so fitUp stays undefined.
  assert.deepEqual([weldNo, size, lineClass, welders, fitUp, x_place], ['1', '6', 'B2C', 'T07/T31', undefined, 'Shop'])
  // "DELETED BY REV.2" under the status marks the weld as deleted.
  assert.deepEqual([field!.x_place, field!.x_deleted], ['Field', 'yes'])
  // The letter is read by its heading: B is for Baustelle, the site, as F is for field in "S/F".
  const [abroad] = await read(['Naht-Nr.', 'Iso', 'Werkstatt/Baustelle', 'Schweißer'], ['1', 'A', 'B', 'W1'])
  assert.equal(abroad!.x_place, 'Field')
})

test('the results of the night shift are those of its fit-ups', async () => {
  // Gap and Hi-Lo are measured at the fit-up, so the plain "Result" and the plain "Date" belong to
  // it.
  const [first] = await read(
    ['Date', 'ISO', 'Joint', 'Gap mm', 'Hi-Lo', 'Result', 'Inspector'],
    ['2026-06-01', 'A-1', '1', '3', '0.5', 'OK', 'J. Roe'],
  )
  // join() turns undefined into nothing, so the commas at the end stand for the day of welding,
  // the visual result and the NDE result, none of which may be filled.
  const told = ({ fitUp, fitUpDate, weldDate, visual, ndeResult }: Record<string, string>) =>
    [fitUp, fitUpDate, weldDate, visual, ndeResult].join()
  assert.equal(told(first!), 'OK,2026-06-01,,,')
  // No gap is given here and a welder is named, which would point to a visual result. The title
  // above the table decides instead.
  const [named] = await read(
    ['FIT-UP LOG'],
    ['Date', 'ISO', 'Joint', 'Welder', 'Result'],
    ['2026-06-01', 'A', '1', 'T1', 'OK'],
  )
  assert.equal(told(named!), 'OK,2026-06-01,,,')
})

test('"F/U DATE" is one column, in which days stand', async () => {
  // A slash parts some headings into two columns, as in "NDE Report / Result". This one must not
  // be parted.
  const [row] = await read(['ISO', 'WELD', 'F/U DATE', 'WELD DATE'], ['L-1', '1', '11/02/26', '11/03/26'])
  assert.deepEqual([row!.fitUpDate, row!.weldDate], ['11/02/26', '11/03/26'])
})

test('the days of visual inspections are not those of the welding', async () => {
  // The table is the same under both titles, so the title alone decides whose day "Date" is.
  const table = [
    ['Date', 'ISO', 'Joint', 'Welder', 'VT Result'],
    ['2026-06-02', 'A', '1', 'T1', 'ACC'],
  ]
  const days = (rows: readonly Record<string, string>[]) =>
    rows.map(({ weldDate, visualDate }) => [weldDate, visualDate])
  assert.deepEqual(days(await read(['VT LOG'], ...table)), [[undefined, '2026-06-02']])
  assert.deepEqual(days(await read(['WELD LOG'], ...table)), [['2026-06-02', undefined]])
})

test('a log of repairs alone tells how they ended', async () => {
  // No first result is given. The heading says that a repair came before, which is enough for
  // "Repaired - Accept".
  const [repaired] = await read(
    ['ISO', 'Weld', 'Defect', 'Welder', 'Repair No', 'RT after repair', 'Report'],
    ['A', 'W06', 'LOF', 'T01', 'R1', 'ACC', 'RT-6R1'],
  )
  assert.deepEqual([normResult(repaired!.ndeResult), repaired!.ndeReport], ['Repaired - Accept', 'RT-6R1'])
})

test('the report of a day dates the welds that it names a welder for', async () => {
  // The day comes from the title. The second joint has no welder yet, so it gets no day; a date
  // there would claim that it is welded.
  const rows = await read(
    ['DAILY WELDING REPORT', '', 'Date: 11/28/2026', 'Shift: Night'],
    ['ISO', 'Joint', 'Welder', 'WPS'],
    ['A', '1', 'T01', 'W-1'],
    ['A', '2', '', ''],
  )
  assert.deepEqual(
    rows.map(({ weldDate }) => weldDate),
    ['2026-11-28', undefined],
  )
})

test('what a cell says in place of a name is none', async () => {
  const heads = ['Weld No', 'Iso', 'Spool', 'Line Class', 'Heat No. 1', 'Heat No. 2', 'WPS', 'Welder', 'Filler Lot']
  // The second line holds real values that look much like fillers: "NAC" begins with NA, and a
  // single letter is close to a dash. They must survive.
  const rows = await read(
    heads,
    ['1', 'A', 'N/A', '-', 'n/a', 'TBA', '—', 'NA', 'N/A'],
    ['2', 'A', 'SP-1', 'NAC', 'N1', 'A', 'T', 'B', 'L7'],
  )
  const named = rows.map(({ spool, lineClass, heat1, heat2, wps, welders, fillerLots }) =>
    [spool, lineClass, heat1, heat2, wps, welders, fillerLots].join(),
  )
  // Seven empty fields are joined by six commas.
  assert.deepEqual(named, [',,,,,,', 'SP-1,NAC,N1,A,T,B,L7'])
})

test('the legs of fillet welds are no sizes of pipe', async () => {
  const sizes = async (...cells: string[]) =>
    (await read(['Weld No', 'Iso', 'Weld Size'], ...cells.map((cell, at) => [`${at}`, 'A', cell]))).map(row => row.size)
  // 5/16" is no size of pipe, and the 1/4" beside it is not taken for one either. Under the same
  // heading, 3/4" and 1/2" are sizes of pipe and stay.
  assert.deepEqual(await sizes('1/4"', '5/16"'), [undefined, undefined])
  assert.deepEqual(await sizes('3/4"', '1/2"'), ['3/4"', '1/2"'])
})

test('days under the name of an inspection tell when it was made', async () => {
  // The heading would suit a result, but the cells are days. They go to the date fields, and
  // `visual` stays unset.
  const [seen] = await read(['Weld No', 'Welder', 'Fit-Up Insp', 'Visual Insp'], ['1', 'JT', '4/1/26', '4/2/26'])
  assert.deepEqual([seen?.fitUpDate, seen?.visualDate, seen?.visual], ['4/1/26', '4/2/26', undefined])
})

test('a wall of a test that was typed in inches stays one beside others in millimetres', async () => {
  // The unit is decided for each cell: 16 becomes "16 mm", while 0.864 can only be inches and must
  // not become less than a millimetre.
  const rows = await readAs(IMPORT_KINDS.wpq, [
    ['Stamp', 'Name', 'Process', 'Test Date', 'Max Thk'],
    ['S1', 'Ann Moss', 'GTAW', '2024-05-01', '0.864'],
    ['S2', 'Ben Holt', 'GTAW', '2024-05-01', '16'],
  ])
  assert.deepEqual(
    rows.map(({ maxThk }) => maxThk),
    ['0.864', '16 mm'],
  )
})

test('where each piece of steelwork counts its welds from 1, its mark is the drawing', async () => {
  // Numbers alternate between 1 and 2 by position. With B-1, B-1, B-2 the number 1 comes twice, so
  // the weld number alone cannot tell the welds apart.
  const log = (...pieces: string[]) =>
    read(
      ['Piece mark', 'Weld no', 'Joint type', 'Date'],
      ...pieces.map((piece, at) => [piece, `${(at % 2) + 1}`, 'CJP', '']),
    )
  assert.deepEqual(
    (await log('B-1', 'B-1', 'B-2')).map(({ drawing }) => drawing),
    ['B-1', 'B-1', 'B-2'],
  )
  // One piece with welds 1 and 2 has no number twice, so its mark is not needed as a drawing.
  assert.equal((await log('B-1', 'B-1'))[0]?.drawing, undefined)
  // The drawing in the title would give two welds the same name, so the mark goes before it.
  // "5/16" and "Full" describe the weld and not the pipe, so no size is stored.
  const titled = await read(
    ['Dwg: E-104'],
    ['Piece mark', 'Weld no', 'Size', 'Joint type', 'UT'],
    ['B-1', '1', '5/16', 'Fillet', 'Acc'],
    ['B-2', '1', 'Full', 'CJP', 'Rej'],
  )
  assert.deepEqual(
    titled.map(({ drawing, size }) => [drawing, size]),
    [
      ['B-1', undefined],
      ['B-2', undefined],
    ],
  )
  // Short headings lead to the same reading. "UT / MT" stays one column, and its cells keep the
  // method with the result, as in "UT Rej".
  const short = await read(
    ['Pc Mk', 'Weld #', 'Weld type', 'Weld size', 'VT', 'UT / MT', 'Rpt #'],
    ['B-1', '1', 'CJP', '', 'OK', 'UT Rej', 'UT-7'],
    ['B-2', '1', 'Fillet', '5/16"', 'OK', 'MT Acc', 'MT-2'],
  )
  assert.deepEqual(
    short.map(({ drawing, size, ndeResult, ndeReport }) => [drawing, size, ndeResult, ndeReport]),
    [
      ['B-1', undefined, 'UT Rej', 'UT-7'],
      ['B-2', undefined, 'MT Acc', 'MT-2'],
    ],
  )
  // Other names for the piece. The heading is passed to the assertion so that a failure tells
  // which one it was.
  for (const heading of ['Assembly', 'Mark No.', 'Member', 'Vessel No.']) {
    const rows = await read([heading, 'Weld no', 'Welder', 'VT'], ['B-1', '1', 'JT', 'Acc'], ['B-2', '1', 'JT', 'Rej'])
    assert.deepEqual(
      rows.map(({ drawing }) => drawing),
      ['B-1', 'B-2'],
      heading,
    )
  }
})

test('where a log tells of visual inspections alone, theirs are the results', async () => {
  // Who looked and when are both about VT, so "Acc/Rej" is its result. The number of a film in the
  // next case is enough to turn the same heading into an NDE result.
  const [seen] = await read(['Weld no', 'Welder', 'VT by', 'VT Date', 'Acc/Rej'], ['1', 'JT', 'SC', '4/2/26', 'Rej'])
  assert.deepEqual([seen?.visual, seen?.ndeResult], ['Rej', undefined])
  const [shot] = await read(['Weld no', 'VT Date', 'RT No.', 'Acc/Rej'], ['1', '4/2/26', 'RT-1', 'Rej'])
  assert.deepEqual([shot?.visual, shot?.ndeResult], [undefined, 'Rej'])
})

test('what stands once above a printed log is that of all its welds', async () => {
  // The headings take three lines: "Heat Number" spans two items, and RT spans Report and Result.
  // Above them, one line mixes titles with two fields that apply to the weld.
  const [weld] = await printedLog(`
HARTWELL      WELD MAP TABLE                      Isometric 6-PG-40         Line class B3
                       Heat Number                                        RT
Weld No.   NPS                        WPS    Welder ID   Date Welded                       VT
                  Item 1     Item 2                                       Report   Result
W1         6      A482       2311     P1     A7          3/3/25           25-301   REJ     ACC`)
  // x_method comes from the group heading RT; no column gives it.
  assert.deepEqual(weld, {
    ...{ weldNo: 'W1', drawing: '6-PG-40', lineClass: 'B3', size: '6', heat1: 'A482', heat2: '2311', wps: 'P1' },
    ...{ welders: 'A7', weldDate: '3/3/25', ndeReport: '25-301', ndeResult: 'REJ', visual: 'ACC', x_method: 'RT' },
  })
})

test('a heading that stands on the lower line only has a column of its own', async () => {
  // "Report" has nothing above it in its own place. It must neither merge with "Result" nor be
  // lost.
  const [weld] = await printedLog(`
Weld                       RT
No.      Size     Welder   Result
                                      Report
W1       6        P1       Reject     RT-9`)
  assert.deepEqual([weld?.ndeResult, weld?.ndeReport], ['Reject', 'RT-9'])
})

test('a continuity log with a sheet for each year is one, each mark in its own year', async () => {
  // The year may stand in the title or in the name of the sheet, so both are given.
  const sheet = (name: string, title: string, ...marks: string[]) => ({
    name,
    aoa: [[title], ['Stamp', 'Welder', 'Process', 'Jan', 'Feb', 'Mar'], ['K7', 'Ann Moss', 'GTAW', ...marks]],
  })
  // The first sheet has its year in the title, the second in its name.
  const sheets = [sheet('A', 'Continuity 2023', 'X', '', 'X'), sheet('2024', 'Continuity', '', 'X', '')]
  const { best } = await importTables(IMPORT_KINDS.continuity, { sheets } as never)
  const rows = atOnce(rowsOf(IMPORT_KINDS.continuity, best!))
  // Both sheets end up in one table. February 2024 ends on the 29th, which shows that the year is
  // used in finding the last day. Blank months give no row.
  assert.deepEqual(
    rows.map(({ stamp, date }) => [stamp, date]),
    [
      ['K7', '2023-01-31'],
      ['K7', '2023-03-31'],
      ['K7', '2024-02-29'],
    ],
  )
})

test('an export of another program names a welder in two columns', async () => {
  // The headings are words run together, told apart by capitals alone. The last name comes first
  // in the table, but the given name first in the result.
  const aoa = [
    ['WelderID', 'LastName', 'FirstName', 'WeldProcess', 'TestDate'],
    ['T11', 'Okafor', 'Ben', 'GTAW', '2023-08-14'],
  ]
  const { best } = await importTables(IMPORT_KINDS.wpq, { sheets: [{ name: 'tblWelders', aoa }] } as never)
  const [row] = atOnce(rowsOf(IMPORT_KINDS.wpq, best!))
  assert.deepEqual([row?.stamp, row?.name, row?.process], ['T11', 'Ben Okafor', 'GTAW'])
})

test('two values in one column are two columns, but a heading in two languages is one', async () => {
  // A slash or a line break can part a column: "C90\nD20" gives two heats just as "C88 / D14"
  // does. "Soudeur / Welder" says one thing twice, so "K7 / K9" stays in one field.
  const rows = await read(
    ['Weld', 'Iso', 'Size / Sch.', 'Heat Nos.\nPipe / Ftg.', 'NDE Report / Result', 'Soudeur / Welder'],
    ['1', 'A', '4 / 40', 'C88 / D14', '2401 / Rej', 'K7 / K9'],
    ['2', 'A', '1 / 80', 'C90\nD20', '', 'K7'],
  )
  assert.deepEqual(
    rows.map(({ size, thk, heat1, heat2, ndeReport, ndeResult, welders }) =>
      [size, thk, heat1, heat2, ndeReport, ndeResult, welders].join('|'),
    ),
    ['4|SCH 40|C88|D14|2401|Rej|K7 / K9', '1|SCH 80|C90|D20|||K7'],
  )
})

test('a weld with a line for each examination, below a line that names its drawing, and nobody who signed', async () => {
  // The line with the isometric is no weld; it gives drawing and sheet to the welds below. The
  // line for RT has no number or welder and takes both from above. It stays a row of its own, as
  // it has its own method, report and result.
  const rows = await read(
    ['Weld No.', 'Welder', 'NDT Method', 'Report', 'Result'],
    ['Isometric: CW-22', 'Sheet 3', 'Rev 1', '', ''],
    ['1', 'K7', 'VT', 'V-1', 'ACC'],
    ['', '', 'RT', 'R-5', 'REJ'],
    ['Prepared by: V. Iyer', '', 'Checked by: S. Menon', 'Client:', ''],
  )
  const weld = { weldNo: '1', drawing: 'CW-22', sheet: '3', welders: 'K7' }
  assert.deepEqual(rows, [
    { ...weld, ndeMethod: 'VT', ndeReport: 'V-1', ndeResult: 'ACC' },
    { ...weld, ndeMethod: 'RT', ndeReport: 'R-5', ndeResult: 'REJ' },
  ])
})

test('sizes as other countries write them, and outside diameters under "Dia"', async () => {
  const sizes = async (...cells: string[]) =>
    (await read(['Weld no', 'Iso', 'Dia', 'Date'], ...cells.map((cell, at) => [`${at}`, 'A', cell, '']))).map(
      ({ size }) => size,
    )
  // Sizes with an A are nominal in millimetres, so 100A is DN 100.
  assert.deepEqual(await sizes('100A', '50A'), ['DN 100', 'DN 50'])
  // The Greek letter becomes the diameter sign, and the Cyrillic letter between 108 and 4 becomes
  // a Latin x. The two look alike, but a comparison would fail.
  assert.deepEqual(await sizes('φ89×5.5', '108х4'), ['Ø89×5.5', '108x4'])
  assert.deepEqual(await sizes('6.625', '3.5'), ['6.625 OD', '3.5 OD'])
  assert.deepEqual(await sizes('3.5', '2'), ['3.5', '2'])
})

test('a log in two languages, whose letters for the results stand below it', async () => {
  // Just a space parts the two languages in a heading. The last line explains the letters: P
  // becomes Accept and N becomes Reject, and the line itself is no weld. 18 can be no month, so
  // the date is written with the day first.
  const rows = await read(
    ['ISOMÉTRICO ISOMETRIC', 'SOLD. WELD', 'FECHA DATE', 'SOLDADOR WELDER', 'Et Kal. / Thk. (mm)', 'VISUAL', 'RT'],
    ['L-7', 'S-1', '18/03/2024', 'M8', '6.02', 'P', 'N'],
    ['P - wynik pozytywny / acceptable', 'N - wynik negatywny / not acceptable', '', '', '', '', ''],
  )
  assert.deepEqual(rows, [
    {
      ...{ drawing: 'L-7', weldNo: 'S-1', weldDate: '18.03.2024', welders: 'M8', thk: '6.02 mm' },
      ...{ visual: 'Accept', x_RT: 'Reject' },
    },
  ])
})

test('headings of other trades and programs: pipe under "Spec.", dots between words, a second row that ends the names', async () => {
  // "Spec." often means a line class, but "219.1×8.18" is a diameter with its wall. The cell goes
  // to both size and wall, and the line class stays unset.
  const [chinese] = await read(
    ['Drawing No.', 'Weld Joint No.', 'Spec. (mm)', 'Appearance Quality', 'RT Result'],
    ['S-1', '2', '219.1×8.18', 'Qualified', 'Unqualified'],
  )
  assert.deepEqual(
    [chinese?.size, chinese?.thk, chinese?.lineClass, ...[chinese?.visual, chinese?.ndeResult].map(normResult)],
    ['219.1 mm×8.18 mm', '219.1 mm×8.18 mm', undefined, 'Accept', 'Reject'],
  )
  // "material.heat1" is a heat and must not fill the material because of its first word.
  const [exported] = await read(
    ['drawing.number', 'weld.number', 'material.heat1', 'welder.root.stamp', 'weldedAt'],
    ['S-1', '2', 'H7', 'K1', '2024-05-20'],
  )
  assert.deepEqual([exported?.heat1, exported?.welders, exported?.material], ['H7', 'K1', undefined])
  // "Joint" stands twice in the upper row, and only the lower row tells the number from the size.
  const [wrapped] = await read(
    ['Drawing Number', 'Joint', 'Joint', 'Heat / Cast', 'Welder ID', 'RT'],
    ['', 'No.', 'Size (Inch)', 'No. Part-1', '', 'Result'],
    ['S-1', '2', '10', 'H7', 'K1', 'Rej'],
  )
  assert.deepEqual([wrapped?.weldNo, wrapped?.size, wrapped?.heat1], ['2', '10', 'H7'])
})

test('sheets that each have welds of their own are one log, copies of one log are not', async () => {
  // Each sheet has one weld, number 1, so the drawing decides whether two sheets have the same
  // weld. The result is the number of rows in the chosen table.
  const chosen = async (...sheets: [name: string, drawing: string][]) => {
    const aoa = (drawing: string) => [
      ['Isometric:', drawing],
      ['Weld No', 'Welder', 'Weld Date'],
      ['1', 'K1', '2026-05-01'],
    ]
    const given = sheets.map(([name, drawing]) => ({ name, aoa: aoa(drawing) }))
    return (await importTables(IMPORT_KINDS.welds, { sheets: given } as never)).best?.rows.length
  }
  // Different drawings make two welds from two sheets. With the same drawing in both, one sheet is
  // enough, and the weld is not counted twice.
  assert.equal(await chosen(['A', 'CW-1'], ['B', 'CW-2']), 2)
  assert.equal(await chosen(['May', 'CW-1'], ['June', 'CW-1']), 1)
})

test('a log with a column for each weld, one that goes on beside itself, and one in blocks', async () => {
  const welds = async (...aoa: string[][]) =>
    (await read(...aoa)).map(({ drawing, weldNo, size, welders }) => [drawing, weldNo, size, welders].join(' '))
  // Here the names stand in the first column, and every further column is a weld: the table has to
  // be turned before it is read.
  const across = [
    ['Weld Traceability Sheet', '', ''],
    ['Drawing No.', '77-014', ''],
    ['Weld No.', '1', '2'],
    ['Size', '6', '2'],
    ['WPS', 'P1', 'P2'],
    ['Welder', 'Z3', 'Z8'],
    ['Weld Date', '2026-05-01', '2026-05-02'],
  ]
  assert.deepEqual(await welds(...across), ['77-014 1 6 Z3', '77-014 2 2 Z8'])
  // An empty column parts the two halves, which share the drawing from the title.
  const beside = [
    ['WELD MAP – DWG. NO. 77-014'],
    ['Weld', 'Size', 'Welder', '', 'Weld', 'Size', 'Welder'],
    ['1', '6', 'Z3', '', '2', '2', 'Z8'],
  ]
  assert.deepEqual(await welds(...beside), ['77-014 1 6 Z3', '77-014 2 2 Z8'])
  const heading = ['Joint', 'Size', 'Welder', 'Date']
  // The heading comes again in each block. Weld 1 stands in both, so a drawing that was carried
  // past its block would make them one.
  const blocks = [
    ...[['Isometric', 'A-1', 'Rev', '1'], heading, ['1', '6', 'Z3', '']],
    ...[['Isometric', 'A-2', 'Rev', '0'], heading, ['1', '2', 'Z8', '']],
  ]
  assert.deepEqual(await welds(...blocks), ['A-1 1 6 Z3', 'A-2 1 2 Z8'])
})

test('P and F are pass and fail, and a day under "RT Reject Date" is a reject', async () => {
  // The radiograph may land in x_RT or ndeResult, depending on the heading, so the first that is
  // set counts.
  const results = async (...aoa: string[][]) =>
    (await read(...aoa)).map(row => [row.visual, row.x_RT ?? row.ndeResult].map(normResult).join('|'))
  const names = ['Weld', 'Iso', 'Welder', 'VT']
  // The F in the column shows that its letters mean pass and fail. The blank below it stays
  // without a result.
  assert.deepEqual(await results([...names, 'RT/UT'], ['1', 'A', 'K1', 'P', 'F'], ['2', 'A', 'K1', 'P', '']), [
    'Accept|Reject',
    'Accept|',
  ])
  // It may stand for pending.
  assert.deepEqual(await results([...names, 'RT'], ['1', 'A', 'K1', 'P', 'P']), ['|'])
  const dated = [...names, 'RT Accept Date', 'RT Reject Date']
  // The day itself says nothing of the result; the column in which it stands does.
  assert.deepEqual(
    await results(dated, ['1', 'A', 'K1', 'OK', '', '2026-05-01'], ['2', 'A', 'K1', 'OK', '2026-05-01', '']),
    ['Accept|Reject', 'Accept|Accept'],
  )
})

test('a log without isometrics counts the welds of each line, with days of the year above it', async () => {
  // FW-1 occurs on both lines, so the line has to serve as the drawing. "9/23" takes its year from
  // above the table, and H12, who made root and cap of the second weld, is named once.
  const rows = await read(
    ['Year: 2024'],
    ['Line', 'Wld #', 'Sz', 'Root Welder', 'Fill/Cap Welder', 'Filler', 'Dt Wlded', 'Vis'],
    ['4-CW-10', 'FW-1', '4', 'H12', 'H15', 'ER70S-2/E7018', '9/23', 'Acc'],
    ['6-CW-11', 'FW-1', '6', 'H12', 'H12', 'ER70S-2/E7018', '9/24', 'Acc'],
  )
  assert.deepEqual(
    rows.map(({ drawing, weldNo, size, welders, weldDate }) => [drawing, weldNo, size, welders, weldDate].join('|')),
    ['4-CW-10|FW-1|4|H12/H15|9/23/2024', '6-CW-11|FW-1|6|H12|9/24/2024'],
  )
})

test('the year above a continuity log is that of the welds, not of the tests', async () => {
  const [used] = await readAs(IMPORT_KINDS.continuity, [
    ['Year: 2024'],
    ['Stamp', 'Process', 'Date tested', 'Date used'],
    ['H12', 'GTAW', '3/19', '9/23'],
    ['H15', 'GTAW', '3/20', '9/24'],
  ])
  // The day of the test may lie in an earlier year, so it is left without one rather than given a
  // wrong one.
  assert.deepEqual([used?.qualDate, used?.date], ['3/19', '9/23/2024'])
})

test('a legend below a log is no weld, and a weld of which only the name is known is one', async () => {
  // "A-Accepted" is built much like the name "FW-AA", and both stand in lines that are nearly
  // empty. The first must go and the second must stay.
  const rows = await read(
    ['Weld no', 'Iso', 'Welder', 'RT Result'],
    ['FW-1', 'A', 'K1', 'A'],
    ['FW-AA', '', '', ''],
    ['A - accepted', 'R = rejected', '', ''],
    ['A-Accepted', 'R-REJECTED', '', ''],
  )
  assert.deepEqual(
    rows.map(({ weldNo }) => weldNo),
    ['FW-1', 'FW-AA'],
  )
})

test('a log that comes again has its columns as the user matched them', async () => {
  const aoa = [
    ['Weld no', 'Iso', 'VT by', 'VT Date', 'Acc/Rej'],
    ['1', 'A', 'JK', '2026-05-01', 'Acc'],
  ]
  // Reads the table anew on each call, as a second upload would.
  const tableOf = async () =>
    (await importTables(IMPORT_KINDS.welds, { sheets: [{ name: 'Log', aoa }] } as never)).best!
  const first = await tableOf()
  // The matching by itself: with columns for VT alone, the result is visual.
  assert.equal(first.columns.visual, 'Acc/Rej')
  // Copies with spread, so `first` keeps its own columns. The empty string says that no column
  // feeds `visual`, which is more than leaving it out: it must hold against the automatic choice.
  keepMatched(IMPORT_KINDS.welds, { ...first, columns: { ...first.columns, visual: '', ndeResult: 'Acc/Rej' } })
  const { visual, ndeResult } = (await tableOf()).columns
  assert.deepEqual([visual, ndeResult], ['', 'Acc/Rej'])
})

test('a heading on two lines in two languages keeps the columns that need no translation', async () => {
  // WPS, VT and RT have a blank on the second line. Their names come from the first line alone and
  // must not be dropped with the translated ones.
  const [weld] = await printedLog(`
Nr rysunku   Nr spoiny   Spawacz   WPS     Data spawania   VT    RT
Dwg no.      Weld no.    Welder            Weld date
RI-07        1           RI5       WPS-7   06.05.2024      Acc   Rej
RI-07        2           RI5       WPS-7   06.05.2024      Acc   Acc`)
  assert.deepEqual([weld?.drawing, weld?.wps, weld?.visual, weld?.x_RT], ['RI-07', 'WPS-7', 'Acc', 'Rej'])
})

test('one column for the results of two methods, and a line that names the spool of the welds below', async () => {
  // The heading leaves the method open. The number of the report settles it for each weld: RT-7
  // gives RT, and PT-9 gives PT. The line with the spool must not become a weld.
  const rows = await read(
    ['Weld', 'Iso', 'Welder', 'RT/PT Result', 'Report'],
    ['Spool SP-2', '', '', '', ''],
    ['1', 'A', 'K1', 'Rej', 'RT-7'],
    ['2', 'A', 'K1', 'Acc', 'PT-9'],
  )
  assert.deepEqual(
    rows.map(({ weldNo, x_method, ndeResult }) => [weldNo, x_method, ndeResult].join(' ')),
    ['1 RT Rej', '2 PT Acc'],
  )
})

test('headings in short forms, in groups, and the drawing behind two words', async () => {
  // The number stands behind "Isometric Drawing No.", where neither word may be taken for the
  // drawing. "STD" gets its SCH from the heading, and x_method comes from the RT in front of
  // "Rep." and "Res.".
  const [row] = await read(
    ['Isometric Drawing No. 80-CHW-14'],
    ['Weld ID', 'Pipe NPS', 'Pipe Sch.', 'Inspection Visual', 'RT Rep.', 'RT Res.', 'Welder'],
    ['A', '12', 'STD', 'Acc', 'R-51', 'Rej', 'K1'],
  )
  assert.deepEqual(row, {
    ...{ weldNo: 'A', drawing: '80-CHW-14', size: '12', thk: 'SCH STD', visual: 'Acc', welders: 'K1' },
    ...{ ndeReport: 'R-51', ndeResult: 'Rej', x_method: 'RT' },
  })
})

test('P and N are positive and negative in Polish, and a line may be named in two languages', async () => {
  // The same letters as in the English case below; the Polish headings give N its meaning.
  const [polish] = await read(['Nr spoiny', 'Nr rysunku', 'Wynik VT', 'Wynik RT'], ['1', 'A', 'P', 'N'])
  assert.deepEqual([polish?.visual, polish?.ndeResult].map(normResult), ['Accept', 'Reject'])
  // Without Polish headings N is not read as a reject, even though the F below it shows that the
  // column holds results.
  const [english] = await read(['Weld', 'Iso', 'VT', 'RT'], ['1', 'A', 'P', 'N'], ['2', 'A', 'P', 'F'])
  assert.deepEqual([english?.visual, english?.x_RT].map(normResult), ['Accept', ''])
  // "LÍNEA LINE" is one column, and without an isometric it serves as the drawing.
  const [line] = await read(
    ['LÍNEA LINE', 'SOLD. WELD', 'TIPO TYPE', 'SOLDADOR WELDER', 'FECHA DATE'],
    ['P-15', 'S31', 'BW', 'T-3', '15/04/24'],
  )
  assert.deepEqual([line?.drawing, line?.weldNo, line?.welders], ['P-15', 'S31', 'T-3'])
})

test('a register may part the names of its welders', async () => {
  // The surname stands first in the table, and the name is put together the other way round.
  const [welder] = await readAs(IMPORT_KINDS.wpq, [
    ['Welder ID', 'Surname', 'First Name', 'Process', 'Test Date'],
    ['WJ4', 'Whitelaw', 'James', '141', '2023-02-16'],
  ])
  assert.equal(welder?.name, 'James Whitelaw')
})

test('a list of procedures may have its preheat in °C', async () => {
  const preheats = async (heading: string, ...cells: string[]) =>
    (await readAs(IMPORT_KINDS.wps, [['WPS No', 'Process', heading], ...cells.map(cell => ['1', 'GTAW', cell])])).map(
      ({ preheat }) => preheat,
    )
  // 50 °C is 50 × 1.8 + 32 = 122 in °F, and "10 min" gives 10 × 1.8 + 32 = 50 without its word.
  // "None" is no number and passes unchanged.
  assert.deepEqual(await preheats('Preheat (°C)', '50', 'None', '10 min'), ['122', 'None', '50'])
  // Without a unit in the heading the cell decides: 95 °C becomes 203, a bare 50 is left alone,
  // and what is in °F already keeps its unit.
  assert.deepEqual(await preheats('Preheat', '50', '95 °C', '200 °F'), ['50', '203', '200 °F'])
})

test('a traceability matrix names two parts, each with its steel and heat, under headings that say little', async () => {
  // "Spec" is here the steel of a part, and the number in the heading tells which part it belongs
  // to.
  const [row] = await read(
    [
      'Weld #',
      'ISO',
      'Comp. 1 Spec',
      'Comp. 1 Heat #',
      'Comp. 2 Spec',
      'Comp. 2 Heat #',
      'Min. Wall',
      'WPS / Rev',
      'Filler Root Heat',
      'Filler Cap Heat',
      'BHN Avg',
    ],
    [
      'FW-8',
      '1-MS-101',
      'A335 P91',
      '91-40118',
      'A335 P22',
      'HP5551',
      '1.000',
      'KM-15E-5A R1',
      'B3-771',
      'B3-2207',
      '214',
    ],
  )
  // Both lots of filler are kept in one field. The wall 1.000 gets no unit, and the hardness takes
  // HB from the heading.
  assert.deepEqual(row, {
    ...{ weldNo: 'FW-8', drawing: '1-MS-101', material: 'A335 P91', x_material2: 'A335 P22' },
    ...{
      heat1: '91-40118',
      heat2: 'HP5551',
      thk: '1.000',
      wps: 'KM-15E-5A R1',
      fillerLots: 'B3-771, B3-2207',
      x_HT: '214 HB',
    },
  })
})

test('beside diameters in millimetres a bare wall is in millimetres, too', async () => {
  // Neither heading names a unit, so the diameters are the only hint.
  const walls = async (...welds: [diameter: string, wall: string][]) =>
    (
      await read(
        ['Nr spoiny', 'Nr rysunku', 'Średnica', 'Grubość'],
        ...welds.map((weld, at) => [`${at}`, 'A', ...weld]),
      )
    ).map(({ thk }) => thk)
  // 60,3 and 33,7 are diameters in millimetres, so a wall of 2 or 1,6 is, too. In the next line
  // the diameters are in inches, and the walls stay bare.
  assert.deepEqual(await walls(['60,3', '2'], ['33,7', '1,6']), ['2 mm', '1,6 mm'])
  assert.deepEqual(await walls(['12.75', '0.375'], ['10.75', '0.365']), ['0.375', '0.365'])
})
