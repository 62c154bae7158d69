/*
 * Runs small logs, written as records keyed by their header texts, through parseNDESheet and
 * compares what comes back with the entries expected. The records are built inline or by a helper
 * local to the case, and often only the few fields that the case is about are picked for the
 * comparison. That comparison is strict: the order of the entries counts, and so does an empty
 * text in place of a missing field. The cases share nothing but the list `known`, which none of
 * them writes to.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { parseNDESheet } from './sheet.ts'

/**
 * The id is the weld number itself, so a `weldId` expected below reads like a weld. W-9 is left
 * out on purpose: it has to turn up among the unmatched.
 */
const known = ['W-1', 'W-2', 'W-3'].map(weldNo => ({ id: weldNo, weldNo, drawing: 'ISO-1' }))

test('reads an NDE log, with each row its own method, report and date', () => {
  const headers = [
    'Joint Type',
    'Date Welded',
    'Weld No',
    'Iso',
    'NDE',
    'Exam Date',
    'Result',
    'Report',
    'Technique',
    'Tech',
  ]
  // Missing cells are filled with '' so that each record keeps all ten keys. tablesOf groups
  // records by their list of keys, and a shorter record would land in a table of its own.
  const row = (...cells: string[]) => Object.fromEntries(headers.map((header, index) => [header, cells[index] ?? '']))
  const { rows, unmatched } = parseNDESheet(
    [
      row('BW', '2026-03-01', 'W-1', 'iso-1', 'Radiography', '04/08/2026', 'Reject', 'RT-1', 'DWSI', 'O. Lind'),
      row('BW', '2026-03-01', 'W-1', 'iso-1', 'RT', '04/08/2026', 'Accept', 'RT-1'),
      row('BW', '2026-03-01', 'W-1-R1', 'iso-1', 'RT', '04/12/2026', 'Accept', 'RT-2'),
      row('SW', '2026-03-01', 'W 2', 'iso-1', 'PT', '', ''),
      row('SW', '2026-03-01', 'W-9', 'iso-1', 'PT', '', 'Accept'),
    ],
    known,
  )
  const rt = { weldId: 'W-1', weldNo: 'W-1', drawing: 'ISO-1', method: 'RT', pending: false }
  // Five rows leave three entries. The two of W-1 in report RT-1 become one Reject, W-1-R1 in RT-2
  // stays apart as the repair of W-1, and W-2 without a result is pending. No date here shows
  // which part is the day, so the month is read first: 04/08/2026 is 8 April. The welding date
  // never stands in for the empty date of W-2.
  assert.deepEqual(rows, [
    { ...rt, result: 'Reject', reportNo: 'RT-1', date: '2026-04-08', technician: 'O. Lind' },
    { ...rt, result: 'Repaired - Accept', reportNo: 'RT-2', date: '2026-04-12', technician: '' },
    {
      ...{ weldId: 'W-2', weldNo: 'W-2', drawing: 'ISO-1', method: 'PT', pending: true },
      ...{ result: '', reportNo: '', date: '', technician: '' },
    },
  ])
  // entryOf gets only the token and the result of an unmatched weld, so its `weldNo` is the token
  // as it was read.
  assert.deepEqual(
    unmatched.map(entry => [entry.weldNo, entry.result]),
    [['W-9', 'Accept']],
  )
})

test('each method has its columns, and a lone one names its method', () => {
  // Empty fields drop out of the joined text, so "W-1 RT" means an entry with no result, no report
  // number and no date.
  const read = (...records: Record<string, string>[]) =>
    parseNDESheet(records, known).rows.map(row =>
      [row.weldNo, row.method, row.result, row.reportNo, row.date].filter(Boolean).join(' '),
    )
  const iso = { 'Iso No': 'ISO-1' }
  // W-2 has empty RT cells beside a filled MT result, and so gets no RT entry at all.
  assert.deepEqual(
    read(
      { 'Weld No': 'W-1', ...iso, 'RT Result': 'Acc', 'RT Report': 'RT-7', 'MT Result': 'Rej', 'MT Report': 'MT-2' },
      { 'Weld No': 'W-2', ...iso, 'RT Result': '', 'RT Report': '', 'MT Result': 'Acc', 'MT Report': 'MT-2' },
    ),
    ['W-1 RT Accept RT-7', 'W-1 MT Reject MT-2', 'W-2 MT Accept MT-2'],
  )
  assert.deepEqual(read({ 'Weld No': 'W-1', 'Penetrant result': 'Acc', Date: '2026-06-02' }), [
    'W-1 PT Accept 2026-06-02',
  ])
  // Neither report column names a method: each belongs to the result column before it, so PT-2
  // goes with PT.
  assert.deepEqual(
    read({ 'Weld No': 'W-1', 'RT Result': 'Acc', 'Report No': 'RT-7', 'PT Result': 'Rej', 'Report No (2)': 'PT-2' }),
    ['W-1 RT Accept RT-7', 'W-1 PT Reject PT-2'],
  )
  // "Pass" under the hydro test must not slip into RT, the one method left, whose own cell is
  // empty.
  assert.deepEqual(read({ 'Weld No': 'W-1', 'Hydro Result': 'Pass', 'RT Result': '' }), ['W-1 RT'])
})

test('a row without a weld number is a further view; ticks count as results', () => {
  // The second row has no joint and so counts for W-1, where its reject outweighs the accept of
  // the first view. "N/A" under Rej is no tick, or W-2 would be rejected.
  const { rows } = parseNDESheet(
    [
      { Joint: 'W-1', View: '0-20', Acc: 'x', Rej: '' },
      { Joint: '', View: '20-40', Acc: '', Rej: 'x' },
      { Joint: 'W-2', View: '0-20', Acc: 'x', Rej: 'N/A' },
    ],
    known,
  )
  assert.deepEqual(
    rows.map(row => [row.weldNo, row.result]),
    [
      ['W-1', 'Reject'],
      ['W-2', 'Accept'],
    ],
  )
  assert.deepEqual(parseNDESheet(null, known), { rows: [], unmatched: [], otherDrawing: '' })
})

test('each sheet of a workbook has its own headers, and a cell may name several welds', () => {
  // Two sets of headers make two tables in tablesOf. "W-2, W-3" gives two entries with the same
  // result, and "Total" is neither an entry nor an unmatched weld.
  const { rows, unmatched } = parseNDESheet(
    [
      { 'Weld No': 'W-1', 'RT Report': 'RT-1', Result: 'Rej' },
      { 'Weld No': 'W-1R1', 'RT Report': 'RT-2', Result: 'Acc' },
      { Drawing: 'ISO-1', 'Joint #': 'W-2, W-3', Status: 'REJ' },
      { Drawing: '', 'Joint #': 'Total', Status: '' },
    ],
    known,
  )
  assert.deepEqual(
    rows.map(row => [row.weldNo, row.reportNo, row.result]),
    [
      ['W-1', 'RT-1', 'Reject'],
      ['W-1', 'RT-2', 'Repaired - Accept'],
      ['W-2', '', 'Reject'],
      ['W-3', '', 'Reject'],
    ],
  )
  assert.deepEqual(
    unmatched.map(entry => entry.weldNo),
    [],
  )
})

test('a date that can only begin with its day tells how the others are written', () => {
  const daysOf = (...dates: string[]) =>
    parseNDESheet(
      dates.map((date, at) => ({ 'Weld No': `W-${at + 1}`, 'RT Date': date, Result: 'Accept' })),
      known,
    ).rows.map(({ date }) => date)
  // 25/03 has no month 25, so 05/03 in the same log is 5 March. In the next log 05/25 turns the
  // same 05/03 into 3 May.
  assert.deepEqual(daysOf('05/03/2026', '25/03/2026'), ['2026-03-05', '2026-03-25'])
  assert.deepEqual(daysOf('05/03/2026', '05/25/2026'), ['2026-05-03', '2026-05-25'])
})

test('headings in German; a remark on something else accepts no weld', () => {
  const results = (...records: Record<string, string>[]) =>
    parseNDESheet(records, known).rows.map(row => `${row.method} ${row.result}`.trim())
  const german = (weld: string, result: string) => ({ 'Naht-Nr.': weld, Prüfverfahren: 'RT', Bewertung: result })
  assert.deepEqual(results(german('W-1', 'erfüllt'), german('W-2', 'nicht i.O.')), ['RT Accept', 'RT Reject'])
  const remark = (weld: string, text: string) => ({ Weld: weld, Remarks: text })
  // No column names a method, so `method` is empty and the trimmed text is the result alone. The
  // second remark praises the surface but names an undercut, and stays without a result.
  assert.deepEqual(results(remark('W-1', 'OK'), remark('W-2', 'surface OK, undercut')), ['Accept', ''])
})

test('a column named after the only method holds its results', () => {
  // "10 %" tells the extent and no result: its entry keeps the method VT and an empty result.
  const { rows } = parseNDESheet(
    ['ok', 'reject', '10 %'].map((VT, at) => ({ Iso: 'ISO-1', Weld: `W-${at + 1}`, VT, Notes: '' })),
    known,
  )
  assert.deepEqual(
    rows.map(({ result, method }) => [result, method]),
    [
      ['Accept', 'VT'],
      ['Reject', 'VT'],
      ['', 'VT'],
    ],
  )
})

test('a remark on the weld that one method rejects leaves the other method as it is', () => {
  const { rows } = parseNDESheet(
    [{ Iso: 'ISO-1', Weld: 'W-1', 'VT Result': 'ACC', 'RT Result': 'REJ', Remarks: 'Repair' }],
    known,
  )
  assert.deepEqual(
    rows.map(({ method, result }) => [method, result]),
    [
      ['VT', 'Accept'],
      ['RT', 'Reject'],
    ],
  )
})

test('a log on drawings that the project lacks may be of other welds of the same numbers', () => {
  // The welds match by number although their drawings differ. That is needed here, since
  // parseNDESheet leaves `otherDrawing` empty when no weld was found.
  const onDrawings = (...drawings: string[]) =>
    parseNDESheet(
      drawings.map((Drawing, at) => ({ 'Weld No': `W-${at + 1}`, Drawing, RT: 'ACC' })),
      known.map(weld => ({ ...weld, drawing: 'LOM-ISO-001' })),
    ).otherDrawing
  assert.equal(onDrawings('P-1001-A', 'P-1002-A'), 'P-1001-A')
  // Other case, spaces for hyphens, a sheet number behind, fewer zeros or the last number alone
  // still mean LOM-ISO-001. The last argument names the spelling that failed.
  for (const same of ['', 'lom iso 001 sht 1', 'LOM-ISO-1', '001']) assert.equal(onDrawings(same, ''), '', same)
})

test('the method stands under Technique, and the letters are explained below the table', () => {
  // The explanation is a record like the others, with its text in the weld column. It must give
  // the letters their meaning without becoming an entry.
  const row = (Weld: string, Technique: string, Outcome: string) => ({ Weld, Drawing: 'ISO-1', Technique, Outcome })
  const { rows } = parseNDESheet(
    [row('W-1', 'RT', 'C'), row('W-2', 'MT', 'NC'), row('C = conforme; NC = non conforme', '', '')],
    known,
  )
  assert.deepEqual(
    rows.map(({ method, result }) => `${method} ${result}`),
    ['RT Accept', 'MT Reject'],
  )
})

test('a weld whose cell is merged over its methods has a result of each', () => {
  // A merged cell leaves the rows under it empty, so the drawing goes blank together with the
  // weld. The MT row still belongs to W-1, but as another method it leaves the Accept of VT alone.
  const row = (Weld: string, Method: string, Result: string) => ({ Weld, Drawing: Weld && 'ISO-1', Method, Result })
  const { rows } = parseNDESheet([row('W-1', 'VT', 'Acc'), row('', 'MT', 'Rej'), row('W-2', 'VT', 'Acc')], known)
  assert.deepEqual(
    rows.map(({ weldId, method, result }) => `${weldId} ${method} ${result}`),
    ['W-1 VT Accept', 'W-1 MT Reject', 'W-2 VT Accept'],
  )
})

test('a row that begins with its contractor is about its weld', () => {
  const row = (Contractor: string, Weld: string, Result: string) => ({ Contractor, Weld, Drawing: 'ISO-1', Result })
  // parseNDESheet drops the records that isFooterOf takes for a footer before it builds the
  // tables. A contractor in the first cell must not make a row one of them.
  const { rows } = parseNDESheet([row('Contractor A', 'W-1', 'Rej'), row('Orion', 'W-2', 'Acc')], known)
  assert.deepEqual(
    rows.map(({ result }) => result),
    ['Reject', 'Accept'],
  )
})

test('what stands in the columns tells which of them holds the results', () => {
  const resultsOf = (...records: Record<string, string>[]) =>
    parseNDESheet(records, known).rows.map(({ weldId, result }) => `${weldId} ${result}`)
  const film = (Weld: string, Segment: string, Observation: string, Remarks: string) => {
    return { Weld, Segment, Observation, Remarks }
  }
  // The observations are codes, and the verdict stands under Remarks. "REPAIR" on the second film
  // of W-1 rejects the whole weld despite the "ACC" on its first.
  assert.deepEqual(
    resultsOf(film('W-1', 'A', 'NSI', 'ACC'), film('', 'B', 'LOP', 'REPAIR'), film('W-2', 'A', 'CP', 'ACC')),
    ['W-1 Reject', 'W-2 Accept'],
  )
  const shot = (Weld: string, Status: string, Result: string) => ({ Weld, Status, Result })
  // Here "Repair" under Status is no reject: beside an accepted result it says that the weld was
  // repaired before.
  assert.deepEqual(resultsOf(shot('W-1', 'Repair', 'Accept'), shot('W-2', 'Fresh', 'Accept')), [
    'W-1 Repaired - Accept',
    'W-2 Accept',
  ])
  const seen = (Weld: string, Visual: string) => ({ Weld, 'Date Welded': '5/20/2026', Visual, Comments: '' })
  assert.deepEqual(resultsOf(seen('W-1', 'OK'), seen('W-2', 'Not OK')), ['W-1 Accept', 'W-2 Reject'])
  const visual = (Weld: string, Result: string, again: string) => ({ Weld, 'Acc/Rej': Result, 'Re-insp.': again })
  // A good second inspection behind a reject makes a repaired weld, while an empty one leaves the
  // first result as it is.
  assert.deepEqual(resultsOf(visual('W-1', 'Rej', 'OK 4/18'), visual('W-2', 'Acc', '')), [
    'W-1 Repaired - Accept',
    'W-2 Accept',
  ])
})

test('initials tell who looked at a weld, an alloy what it is made of, and neither of them the result', () => {
  const resultsOf = (records: Record<string, string>[], legend = '') =>
    parseNDESheet(records, known, { method: '', text: legend }).rows.map(({ result }) => result)
  const looked = (Weld: string, root: string, Final: string, Status: string) => {
    return { Weld, 'Root pass': root, Final, Status }
  }
  assert.deepEqual(resultsOf([looked('W-1', 'LB', 'LB', 'OK'), looked('W-2', 'LB', 'LB', 'Reject')]), [
    'Accept',
    'Reject',
  ])
  // What they write in place of their initials still counts.
  const last = looked('W-3', 'not seen', 'LB', 'OK')
  // "Reject" in place of the initials outweighs the "OK" under Status, but "not seen" for the root
  // pass takes nothing from W-3.
  assert.deepEqual(resultsOf([looked('W-1', 'LB', 'LB', 'OK'), looked('W-2', 'LB', 'Reject', 'OK'), last]), [
    ...['Accept', 'Reject', 'Accept'],
  ])
  const shot = (Weld: string, Match: string, result: string) => ({ Weld, 'Cr %': '1.2', Match, 'P/F': result })
  // Titles are split at two or more spaces, so this line becomes four cells and "Cr %" stays
  // whole.
  const heading = 'Weld   Cr %   Match   P/F'
  assert.deepEqual(resultsOf([shot('W-1', 'P11', 'P'), shot('W-2', 'C/S', 'F')], heading), ['Accept', 'Reject'])
})

test('the name of a group of columns tells of none of them that it holds the result', () => {
  const seen = (Weld: string, undercut: string, Acc: string, Rej: string) => ({
    Weld,
    'FIT-UP OK': 'LB',
    'FINAL VISUAL Cap ht': '1/16',
    'FINAL VISUAL Undercut': undercut,
    'FINAL VISUAL Acc': Acc,
    'FINAL VISUAL Rej': Rej,
  })
  // Initials serve as ticks under Acc and Rej. W-3 has them only under "FIT-UP OK", and that must
  // not accept it.
  const records = [seen('W-1', 'none', 'LB', ''), seen('W-2', '1/16', '', 'LB'), seen('W-3', '', '', '')]
  assert.deepEqual(
    parseNDESheet(records, known).rows.map(({ result }) => result),
    ['Accept', 'Reject', ''],
  )
})

test('a spool that is written once tells the sheet of all its welds', () => {
  // Both spools have welds 1 and 2, and the rows name no drawing, so only the spool can tell them
  // apart. A row with an empty spool takes the one above it.
  const welds = ['1', '2'].flatMap(weldNo =>
    ['A', 'B'].map(spool => ({
      id: `${spool}-${weldNo}`,
      weldNo,
      drawing: `CHW-10${spool}`,
      spool: `CHW-103-${spool}`,
    })),
  )
  const row = (Spool: string, Weld: string) => ({ Spool, Weld, Result: 'OK' })
  const { rows } = parseNDESheet([row('CHW-103-A', '1'), row('', '2'), row('CHW-103-B', '1'), row('', '2')], welds)
  assert.deepEqual(
    rows.map(({ weldId }) => weldId),
    ['A-1', 'A-2', 'B-1', 'B-2'],
  )
})

test('without a report number the day tells a later examination from a second view', () => {
  const row = (day: string, Result: string) => ({ Weld: 'W-1', Method: 'RT', Date: day, Result })
  const resultsOf = (...records: Record<string, string>[]) =>
    parseNDESheet(records, known).rows.map(({ date, result }) => `${date} ${result}`)
  // The later accept stays a plain one, since nothing in the row speaks of a repair.
  assert.deepEqual(resultsOf(row('2026-04-08', 'Reject'), row('2026-04-12', 'Accept')), [
    '2026-04-08 Reject',
    '2026-04-12 Accept',
  ])
  assert.deepEqual(resultsOf(row('2026-04-08', 'Reject'), row('2026-04-08', 'Accept')), ['2026-04-08 Reject'])
})

test('a workbook on a single drawing names it above its table', () => {
  const welds = ['ISO-1', 'ISO-2'].map(drawing => ({ id: drawing, weldNo: '1', drawing }))
  // Both known welds have the number 1, and the table has no drawing column: only this title
  // decides between them. Its method holds for all rows.
  const titled = { method: 'VT', text: 'Zeichnung / Drawing   ISO-2' } as const
  const { rows } = parseNDESheet([{ 'Weld No': '1', Result: 'Acc' }], welds, titled)
  assert.deepEqual(
    rows.map(({ weldId }) => weldId),
    ['ISO-2'],
  )
})

test('who signs below the columns of ticks rejects no weld, and the letters are explained below the table', () => {
  const row = (No: string, Weld: string, A: string, R: string) => ({ No, Weld, A, R })
  const resultsOf = (rows: Record<string, string>[], legend = '') =>
    parseNDESheet(rows, known, { method: 'RT', text: legend }).rows.map(({ result }) => result)
  // The row of the operator has no weld, like a further view of W-1. Were it read as one, the name
  // under R would count as a tick and reject the weld.
  assert.deepEqual(resultsOf([row('1', 'W-1', 'X', ''), row('Operator', '', 'A. Moss, RT 2', 'J. Ruiz, RT 3')]), [
    'Accept',
  ])
  const polish = [
    { 'Nr spoiny': 'W-1', Ocena: 'P' },
    { 'Nr spoiny': 'W-2', Ocena: 'N' },
  ]
  // The legend goes in as the text of the title, the one way to hand over what stands outside the
  // records.
  assert.deepEqual(resultsOf(polish, 'P - wynik pozytywny, N - wynik negatywny'), ['Accept', 'Reject'])
})

test('a note below the table rejects a weld that its row leaves open, and puts an accept in doubt', () => {
  const row = (weld: string, result: string) => ({ Weld: weld, Peak: '', Result: result, 'Line No.': 'ISO-1' })
  const note = row('W-1 and W-2 rejected, heat treat and test again. All other welds accepted.', '')
  const { rows, unmatched } = parseNDESheet([row('W-1', 'HIGH'), row('W-2', 'OK'), row('W-3', 'OK'), note], known)
  // "HIGH" is no result, so the note decides for W-1. For W-2 the note contradicts "OK", which
  // leaves the result empty instead of choosing one. The sentence on all other welds must not
  // soften the reject of the two named before it.
  assert.deepEqual(
    rows.map(({ weldNo, result }) => `${weldNo} ${result}`),
    ['W-1 Reject', 'W-2 ', 'W-3 Accept'],
  )
  assert.deepEqual(unmatched, [])
})
