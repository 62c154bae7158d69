/*
 * Checks which kind of paper classify answers with, or '' where no kind fits, from the text, the
 * file name, the sheets of a workbook and the printed page. The fixtures take their expected kind
 * from their folder; the other tests hold small made-up papers that often differ in one title,
 * column or word, so that this difference must tip the answer. Where columns matter in a text, the
 * same string is also passed through printed. The cases pull against each other: a rule loosened
 * to let one paper in can turn another into the wrong kind.
 */
import assert from 'node:assert/strict'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { printed } from '../testing/printed-page.ts'
import { classify, type DocumentKind } from './document-kind.ts'

/** Where the folder's name is not the kind itself. Qualification records of procedures are read on their own screen. */
const FOLDERS: Record<string, DocumentKind | ''> = {
  certificate: 'cert',
  isometric: 'iso',
  'mill-test': 'mtr',
  pqr: '',
}

test('every paper in fixtures/ goes to the reader of its folder', () => {
  const folder = join(import.meta.dirname, '../fixtures')
  // The names come back relative to fixtures/, with the folder in front and the separator of the
  // platform, hence the split on both slashes below. Papers in deeper folders count for the
  // outermost one.
  const wrong = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(name => name.endsWith('.txt'))
    .map(name => {
      const text = readFileSync(join(folder, name), 'utf8')
      const kind = name.split(/[\\/]/, 1)[0]!
      // The ?? matters: pqr maps to '', which must stand as the expected answer, while || would
      // put the folder's name back. A folder that FOLDERS does not list must bear the name of the
      // kind itself. The file name is the same for each paper and tells nothing, so text and page
      // have to decide.
      return { name, expected: FOLDERS[kind] ?? kind, is: classify(text, 'scan0042.pdf', null, printed(text)) }
    })
    .filter(({ expected, is }) => is !== expected)
  // Comparing the list of misfits with an empty one shows them together, with expected and actual
  // kind, instead of stopping at the first.
  assert.deepEqual(wrong, [])
})

test('papers that speak of other papers, and texts that say little', () => {
  // The heading takes 16 characters and the sentence 40, so the whole is 4016 long and counts as a
  // specification. Its first 3000 characters, with the same heading and some 74 of the sentences,
  // must still be a wps. Changing the sentence or the repeat count moves both cases.
  const specification = `WELDING WPS PQR\n${'The contractor shall examine each weld. '.repeat(100)}`
  // Kind, text and, where it matters, file name. Several cases come in pairs. A notice of
  // nonconformance is an ncr even with a greeting and a signature, but a letter whose "Re:" names
  // such a notice is a letter. "LOM-ISO-1001" beside FW-1 makes an isometric, while "ISO 9606-1"
  // beside FW-1 is a standard and gives ''. With no text at all, "WPQ K207.pdf" is enough for a
  // wpq, but "WPS_101.pdf" is not enough for a wps.
  const cases: [DocumentKind | '', string, string?][] = [
    ['ncr', 'Non-Conformance Report\nDescription: radiograph report RT-1 shows slag in W-12'],
    ['nde', `RADIOGRAPHIC REPORT\n${'View\n'.repeat(10)}See NCR No. 12, description of nonconformance`],
    ['letter', 'From: J. Roe\nSent: Monday\nTo: QC\nSubject: RT report of W-12'],
    ['letter', 'From: J. Roe <j@roe.example>\nSubject: NCR No. 7, proposed disposition\nWe cut it out.'],
    ['ncr', 'May 6, 2026\nNOTICE OF NONCONFORMANCE No. 7\nRe: Welds\nDear Ann,\nstop welding.\nSincerely,\nJ. Roe'],
    ['letter', 'May 6, 2026\nRe: Notice of nonconformance 7\nDear Ann,\nwe did.\nSincerely,\nJ. Roe'],
    ['nde', 'KETTLE RUN INSPECTION   READER SHEET\nWeld   View   Acceptable   Rejectable\n4   A-B   X'],
    ['nde', 'Werkstoffprüfung   Härteprüfung   Bericht-Nr. 25-H-017\nWPS / DMOS   -\nNaht   GW 1   Ergebnis'],
    ['letter', 'Re: Ultrasonic examination report UT-7\nDear Sir,\nplease find it enclosed.\nRegards'],
    ['spec', specification],
    ['wps', specification.slice(0, 3000)],
    ['nde', 'ULTRASONIC EXAMINATION REPORT\nWelding process: SMAW\nDiscontinuity evaluation'],
    ['mtr', 'MILL TEST REPORT\nHardness HBW 149\nInspection certificate EN 10204 3.1'],
    ['wpq', '', 'WPQ K207.pdf'],
    ['', '', 'WPS_101.pdf'],
    ['iso', '6"-LO-1001-B2   Isometric'],
    ['iso', 'LOM-ISO-1001   FW-1'],
    ['', 'Welders to ISO 9606-1   FW-1'],
    ['letter', 'RE: Radiographs of W-12\nBob,\nthe film is attached.\nThank you,\nW. Roe'],
    ['mtr', 'TEST CERTIFICATE\nMELT   C   MN\nC4417   .17   1.15\nMELT   YIELD PSI X 100\nC4417   543'],
    ['wpqlog', 'LIST OF QUALIFIED WELDERS\nWelder ID   Process   Position\nW-07   GTAW   All'],
    ['', 'HYDROSTATIC TEST REPORT\nResult: Accepted. RT of all welds is complete.'],
    ['', 'RADIOGRAPHY REQUEST\nFW-1   ISO-5   4"'],
    ['', 'CALIBRATION CERTIFICATE\nPressure gauge PG-014\nCertified by M. Joseph, Technician'],
    ['', 'HARDNESS TESTER CALIBRATION REPORT\nTest block   Found HB'],
    ['nde', 'STRESS RELIEF CERTIFICATE\nWeld Nos. W-1, W-2\nSoak 1150 °F'],
    ['nde', 'Wärmebehandlungsprotokoll\nHEAT TREATMENT RECORD\nWeld no. N-014'],
    ['nde', 'INFORME DE ENSAYO DE DUREZA\nN° Junta   ZAC'],
    ['', 'Minutes of meeting'],
    ['', 'INSPECTION AND TEST PLAN\nWPS / PQR approval   ASME IX\nRadiographic examination   RT report'],
    ['', 'PACKING LIST\n10 flanges A105N\nMill test reports are sent by mail.'],
    ['letter', 'MEMORANDUM\nTO: All\nFROM: W. Roe\nDATE: 1 May 2024\nRE: Electrodes\nThe WPQ of each welder counts.'],
    ['mtr', 'MATERIAL CERTIFICATION / TEST REPORT\nHeat No: 7R2218\nC .41 .86 .011 .014\nYield   Hardness HRC'],
  ]
  // The two cases with an empty text are named in a failure by their file instead.
  for (const [kind, text, file] of cases) assert.equal(classify(text, file), kind, text.slice(0, 80) || file)
  // Null and an empty list of sheets must give '' and not throw, since a paper may come without
  // text, name or page.
  assert.equal(classify(null, null, [], null), '')
})

test('a printed weld log is known by its columns, a radiographic report by its title', () => {
  // Blanks set the columns here; keep the values under their headings when editing.
  const table = 'Weld No   Welder   Sch   Result\nW-1       K207     40    Accept\nW-2       K208     40    Accept'
  const kind = (text: string) => classify(text, '', null, printed(text))
  assert.equal(kind(`LOMOND TANK FARM\n${table}`), 'weldlog')
  // The added line is the upper half of a heading in two lines, and must not hide the full row of
  // headings below it.
  assert.equal(kind(`LOMOND TANK FARM\nJoint   Welding   NDE Results\n${table}`), 'weldlog')
  // Cutting at the last line break leaves the headings with a single row, which is too little to
  // be a log.
  assert.equal(kind(`LOMOND TANK FARM\n${table.slice(0, table.lastIndexOf('\n'))}`), '')
  // The table is the one that made a weld log above; the title alone turns it into a report.
  assert.equal(kind(`RADIOGRAPHIC EXAMINATION REPORT\n${table}`), 'nde')
})

test('a spreadsheet is known by its headers', () => {
  // Small differences decide. Weld No, Drawing and Result make an nde sheet, and a Welder column
  // added to them makes a weld log. Jan, Feb and Mar beside a welder mean continuity, but not once
  // there is a Weld No, nor when the headings are days such as 5-Mar. RT Date, RT Report No and RT
  // Result beside a joint are nde, until Dia, Sch and a Date of the weld itself join them.
  const cases: [DocumentKind | '', string[]][] = [
    ['continuity', ['Welder', 'Stamp', 'Jan', 'Feb-26', "Mar '26"]],
    ['continuity', ['Stencil', 'GTAW last used', 'Hired']],
    ['weldlog', ['Welder', 'Stamp', 'Weld No', 'Jan', 'Feb', 'Mar']],
    ['wpqlog', ['Welder', 'Process', 'Test Date', 'Max Thk']],
    ['wpslog', ['WPS No', 'Process', 'P-No', 'PQR']],
    ['nde', ['Weld No', 'Drawing', 'Result']],
    ['weldlog', ['Weld No', 'Drawing', 'Welder', 'Result']],
    ['nde', ['ReportNumber', 'ExamDate', 'ClientDrawing', 'WeldNumber', 'Disposition', 'Technician']],
    ['nde', ['Iso No', 'Joint No', 'Welder', 'RT Date', 'RT Report No', 'RT Result']],
    ['weldlog', ['Joint', 'Drawing', 'Dia', 'Sch', 'Welder', 'Date', 'RT Date', 'RT Report', 'RT Result']],
    ['weldlog', ['Weld', 'Iso', 'Welder', 'Welded', 'NDE Date', 'NDE Report', 'NDE Result']],
    ['weldlog', ['Jt #', 'Iso', 'Heat No', 'WPS', 'Root', 'Cap', 'VT', 'RT']],
    ['weldlog', ['No.', 'Iso', 'Heat No', 'WPS', 'Remarks']],
    ['mtr', ['Heat', 'C', 'Mn', 'Yield']],
    ['mtr', ['Item', 'Description', 'Size', 'Heat No', 'MTR']],
    ['', ['Lot / Heat No.', 'AWS Class', 'Size', 'Qty (lbs)', 'CMTR No.', 'Date Received']],
    ['continuity', ['Stamp', 'Welder', 'GTAW', 'SMAW']],
    ['continuity', ['Stamp', 'Welder', 'Joint Type', 'Last Used']],
    ['continuity', ['Date', 'Stamp', 'Process', 'Job / Reference']],
    ['continuity', ['Name', 'Stamp No.', 'Process', 'Initial Qualification', 'Update 1', 'Update 2']],
    ['wpqlog', ['Stamp', 'Name', 'GTAW Max Thk', 'GTAW', 'SMAW']],
    ['continuity', ['EmployeeID', 'WelderStamp', 'WeldProcess', 'LastWeldDate']],
    ['weldlog', ['Date', 'Welder', 'Process', 'ISO No', 'Seam']],
    ['weldlog', ['Iso', 'Weld', 'Welder', '5-Mar', '6-Mar', '7-Mar']],
    ['weldlog', ['ISO Number', 'Weld Number', 'R', 'H', 'F', 'C', 'NDE Acc', 'NDE Rej', 'Report']],
    ['wpqlog', ['Welder ID', 'Name', 'Process', 'F#', 'Qual Thk (in)', 'Qual Date']],
    ['wpqlog', ['Welder Name', 'Stamp', 'Process', 'Position', 'Joint', 'Thk Qualified', 'Test Date']],
    ['wpslog', ['WPS', 'Joint', 'Process', 'Electrode', 'Thickness', 'Position']],
    ['weldlog', ['Date', 'Shift', 'ISO', 'Joint', 'Gap mm', 'Hi-Lo', 'Result', 'Inspector']],
    ['', ['Name', 'Phone']],
  ]
  for (const [kind, heads] of cases) {
    // The headings stand in the second row, below a title that tells nothing of the kind. The
    // values below are the same for each case and need not fit their headings, so the headings
    // have to decide.
    const aoa = [['Lomond Tank Farm 2026'], heads, ['W-1', 'ISO-101', 'K207', 'WPS-14', 'Accept']]
    assert.equal(classify('ignored', '', [{ name: 'Sheet1', aoa }]), kind, heads.join(' | '))
    // The same headings once more as the keys of an object, now without a title and with empty
    // values. A heading given twice in one case would shrink to one key here.
    const rows = [Object.fromEntries(heads.map(head => [head, '']))]
    assert.equal(classify('', '', [{ name: 'Sheet1', rows }]), kind, heads.join(' | '))
  }
})

test('a sheet whose title or second header row tells what it is', () => {
  // Each argument is one row of the sheet. Text and file name stay empty, so nothing but the cells
  // can give the kind.
  const kind = (...aoa: string[][]) => classify('', '', [{ name: 'Sheet1', aoa }])
  // A filler row shared by many sheets below; it is not lined up with their headings.
  const weld = ['W-1', 'K207', 'HW-20', 'Accept']
  assert.equal(kind(['Visual Inspection Report'], ['Weld No', 'Welder', 'WPS', 'Result'], weld), 'nde')
  assert.equal(kind(['Weld Log'], ['No.', 'Iso', 'Heat No', 'Root', 'Cap'], weld), 'weldlog')
  // Heat No, WPS and Fit-up tell how a weld was made. They outweigh "Inspection" in both titles
  // that follow, so both sheets are weld logs.
  const made = ['Weld No', 'Heat No', 'WPS', 'Welder', 'Fit-up', 'Visual', 'Date']
  assert.equal(kind(['Weld Inspection Report'], made, weld), 'weldlog')
  assert.equal(kind(['Weld Traceability & Visual Inspection Log'], made, weld), 'weldlog')
  // Here the title wins although WPS and Weld Date are among the headings: a VT register with a VT
  // Date and a Status is nde.
  assert.equal(kind(['VT Register'], ['Iso', 'Weld', 'Welder', 'WPS', 'Weld Date', 'VT Date', 'Status'], weld), 'nde')
  // A title that names a treatment is not enough when no column holds its outcome.
  assert.equal(kind(['Welds for PWHT'], ['Iso', 'Weld', 'Size', 'Welder', 'Date'], weld), 'weldlog')
  assert.equal(kind(['Visual Inspection Results'], ['Spool', 'Weld', 'Welder', 'Undercut', 'Verdict'], weld), 'nde')
  // The year stands in the first heading row and the months in the second, which is also one cell
  // longer. Read by itself, the first row shows no months.
  assert.equal(kind(['Stamp', 'Welder', 'Process', '2024', ''], ['', '', '', 'Jan', 'Feb', 'Mar']), 'continuity')
  // Date, Welder, Process and a joint number would suit a weld log; the title makes it continuity.
  assert.equal(kind(['Welder Continuity Log'], ['Date', 'Welder', 'Joint No', 'Process']), 'continuity')
  // Labels with their values beside them, as on a form for one welder or one procedure. None of
  // these rows heads a table, so the title of each form below has to tell them apart.
  const variables = [
    ['Process', 'GTAW'],
    ['Position', '6G'],
    ['Pipe size', '2"'],
    ['Thickness', '0.344'],
    ['F-No.', '6'],
  ]
  assert.equal(kind(['WELDER QUALIFICATION RECORD'], ['Welder', 'T. Moran', 'Stamp', 'TM'], ...variables), 'wpq')
  assert.equal(kind(['WELDING PROCEDURE SPECIFICATION'], ['WPS No.', 'PH-1'], ...variables), 'wps')
  // A qualification record of a procedure shares its labels with a WPS but must give '', in line
  // with the pqr folder above.
  assert.equal(kind(['PROCEDURE QUALIFICATION RECORD'], ['PQR No.', 'PH-1'], ...variables), '')
  // Label and value share one cell here, as in "Process: GTAW", so the sheet is a single column.
  assert.equal(kind(['WELDING PROCEDURE SPECIFICATION'], ...variables.map(row => [row.join(': ')])), 'wps')
  // Spreading the string gives seven cells of "C", one for each check, and the row comes to 13
  // cells.
  const checked = ['1', 'ISO-4', 'J-1', 'A-07', ...'CCCCCCC', 'A', 'Spatter removed']
  const checks = ['', '', '', '', 'Cap', 'Undercut', 'Pores', 'Cracks', 'Hi-Lo', 'Profile', 'Cleaning']
  // "Checks (C / NC)" and the six blanks behind it span the seven names in the row of checks, and
  // Result and Remarks follow in columns 12 and 13. Adding a check means changing all three rows
  // together.
  const checklist = ['No.', 'Iso', 'Joint', 'Welder', 'Checks (C / NC)', ...Array(6).fill(''), 'Result', 'Remarks']
  assert.equal(kind(['VISUAL INSPECTION RECORD'], checklist, checks, checked), 'nde')
  const spools = ['Weld', 'Spool', 'Welder', 'Heat', 'Fit-up', 'Root gap', 'Final VT', '', 'Notes']
  // OK and Rework split the heading "Final VT" and the blank beside it, so the "x" of the next row
  // falls under OK.
  const ticks = ['', '', '', '', '', '', 'OK', 'Rework', '']
  const ticked = ['SW-1', '1', 'F12', 'L40771', 'ok', '3/32', 'x', '', '']
  assert.equal(kind(['SPOOL VISUAL INSPECTION'], ['Job', 'J44', 'Report', 'VT-4410'], spools, ticks, ticked), 'nde')
  // Same headings and ticks as in the line before, but "Fit-up" and "Log" in the title make it a
  // weld log.
  assert.equal(kind(['FIT-UP & VISUAL INSPECTION LOG'], ['Report', 'VT-4410'], spools, ticks, ticked), 'weldlog')
  // "Heat" is part of an item's name here, and neither it nor EN 10204 among the values makes a
  // material certificate.
  assert.equal(kind(['MATERIAL LIST'], ['Item', 'Name', 'Papers'], ['1', 'Heat exchanger', 'EN 10204 3.1']), '')
  // A Last weld column could point to continuity, but beside a Test date, and with no dates filled
  // in, the list stays one of qualifications.
  assert.equal(kind(['WELDER LIST'], ['Stamp', 'Process', 'Test date', 'Last weld'], ['W1', 'GTAW', '', '']), 'wpqlog')
  // The next three sheets share words with weld logs, such as ISO No., Welder or Joint, but follow
  // spools, electrodes and bolts, so they must give ''.
  assert.equal(kind(['SPOOL STATUS'], ['Spool', 'ISO No.', 'Fit-up', 'Welded', 'NDE', 'Painted']), '')
  assert.equal(kind(['ROD ISSUE'], ['Date', 'Welder', 'Electrode', 'Lot No.', 'Qty (lb)', 'Returned']), '')
  assert.equal(kind(['BOLT TIGHTENING RECORD'], ['Joint Tag', 'ISO', 'Torque', 'Date'], ['FJ-1', 'A-1', '210', '']), '')
})

/**
 * Nine rows such as "FW-1   Accept", enough to show that a paper gives results.
 */
const rowsOf = (mark: string, value: string) =>
  [1, 2, 3, 4, 5, 6, 7, 8, 9].map(number => `${mark}-${number}   ${value}`).join('\n')
/**
 * Nine numbered sentences with "shall", as a specification has them. Five papers at the end of the
 * next test carry them and must keep their own kind: nde, mtr, ncr, iso and letter.
 */
const NOTES = [1, 2, 3, 4, 5, 6, 7, 8, 9]
  .map(note => `${note}. Each weld shall be cleaned before it is shot.`)
  .join('\n')

// Neither file name, sheets nor printed page is passed, so the words and their lines carry the
// answer. Titles in other languages must lead to the same kinds as English ones.
test('papers of other offices', () => {
  // Many cases guard a border. A paper headed "RFI No. 14" is a letter, but a hydrostatic
  // certificate with a field for the RFI number gives ''. A WPS may cite its PQR and stays a wps,
  // while the title of a procedure qualification test gives ''. "COUPON TEST REPORT" is a wpq when
  // it speaks of welder qualification, and '' when Procedure is ticked. Procedures about
  // nonconformance reports or ultrasonic examination, which open with a numbered scope, are
  // neither ncr nor nde.
  const cases: [DocumentKind | '', string][] = [
    [
      'letter',
      'March 4, 2024\nDear Mr. Doe:\nEnclosed is the ultrasonic examination report.\nVery truly yours,\nA. B. Roe',
    ],
    ['letter', 'Gentlemen:\nWelding Procedure Specification HW-20 asks for E8018.\nRespectfully submitted,\nA. B. Roe'],
    ['letter', 'RFI 12 – Station 7\nDate: Nov 20, 2026\nQuestion: PT or MT of socket welds?'],
    ['letter', 'ALPHA FAB   RFI No. 14\nSubject: Missing inspection report\nWhich one is meant?'],
    ['', 'HYDROSTATIC TEST CERTIFICATE\nSystem 130-01   RFI No.   RFI-442'],
    ['letter', 'SUBMITTAL RETURN\nSubmittal No. 15105-004\nWelding procedures'],
    ['ncr', 'NCR FORM QF-12\nNCR   25-077\nDEFECT: RT shows slag.\nDISP: REWORK'],
    ['', 'PROJECT PROCEDURE PP-07\nTECHNICAL QUERY PROCEDURE\n1.0 PURPOSE\n2.0 SCOPE'],
    ['', 'HARTWELL PROCEDURE QP-13 Rev. 2\nNONCONFORMANCE REPORTS\n1.0 SCOPE\nDisposition of items'],
    ['', 'ULTRASONIC EXAMINATION PROCEDURE\n1. SCOPE\nReports are written in ink.'],
    ['wps', 'WPS No.: 615   Rev.: 2\nSupporting PQR No.(s): 20481\nWelding Process: GTAW\nPREHEAT (QW-406)'],
    ['wps', 'WELDING PROCEDURE SPECIFICATION (WPS)\nWPS No. HW-WPS-001\nPQR No. HW-WPQ-001'],
    ['wps', 'Weld Procedure Specification\nWPS No. HW-011   Welders to ISO 9606-1, FW-1'],
    ['', 'WELDING PROCEDURE QUALIFICATION TEST REPORT\nTensile test   Hardness   WPS No. 7   PQR No. 7A'],
    ['wpq', 'WELDER APPROVAL TEST CERTIFICATE\nEN ISO 9606-1   Radiographic examination report: acceptable'],
    [
      'wpq',
      'QUALIFICATION TEST CERTIFICATE\nISO 9606-1 141 T BW FM5 S s3,2 D60,3 H-L045 ss nb\nRadiographic test: passed',
    ],
    ['wps', 'WPS 14 Rev 2\nProcess: SMAW\nP-No. 1 to P-No. 1\nPQR 14A'],
    ['continuity', 'WELDER CONTINUITY RECORD\nISO 9606-1   Process 141   FW-1'],
    ['continuity', 'Welder Qualification Maintenance Record\nProcess   1st six months'],
    ['wps', 'DESCRIPTIF DE MODE OPÉRATOIRE DE SOUDAGE\nDMOS N° AR-17   QMOS N° AR-9'],
    ['wps', 'SVETSDATABLAD (WPS)\nWPS nr   TG-141   WPQR nr   QR-55'],
    ['wps', 'ESPECIFICAÇÃO DE PROCEDIMENTO DE SOLDAGEM\nEPS Nº CSA-15'],
    ['wpq', 'COUPON TEST REPORT\nWelder qualification – API Standard 1104'],
    ['', 'COUPON TEST REPORT\nAPI 1104   [X] Procedure   [ ] Qualifying test'],
    ['wps', 'HAVNES YARD   WPS HY-141-06   Rev. 03\nQualified by WPQR   HY-PQ-031'],
    ['wpq', 'PROCÈS-VERBAL DE QUALIFICATION DE SOUDEUR\nSoudeur   Procédé   Position'],
    ['continuity', 'SIX-MONTH WELDER ACTIVITY LOG\nWelder ID   Process   Jul-23'],
    ['wpq', 'WELDER QUALIFICATION CARD\nProcess   SMAW\nValid only with continuity record.'],
    ['wpqlog', 'WELDERS QUALIFICATION STATUS\nWelder No.   Process   WPS No.'],
    ['wpslog', 'WPS SUMMARY SHEET\nWPS No.   PQR No.'],
    ['wps', 'W.P.S. — BUTT WELDS IN PIPE\nDoc No: 4471-W-12\nPQR ref.   T/33'],
    ['nde', 'REPORT OF UT OF WELDS\nWe certify that this is correct. Inspected by: Level II   AWS D1.1'],
    [
      'ncr',
      `${'LOMOND   Houston\n'.repeat(12)}NOTICE OF NONCONFORMANCE\nDescription: no Weld Procedure Specification was at hand`,
    ],
    [
      'mtr',
      'TEST REPORT\nE7018-1 H4R   SFA 5.1   Lot No. 3F118K\nRadiographic inspection: passed\nC   Mn   Si   P\n0.08   1.45   0.85   0.012',
    ],
    ['nde', 'LOMOND\nFINAL WELD INSPECTION REPORT\nWeld No   Result\nW-1   Accept'],
    ['nde', 'DYE PENETRANT TEST CERTIFICATE\nWeld Ref.   Defects Found   Conforms to Spec.\nA1   None   Yes'],
    ['nde', 'MANUAL UT WELD REPORT - API 1104\nWeld ID   Accept (Y/N)\nTIE-01   Y'],
    ['nde', 'RAPPORT MAGNETISCH ONDERZOEK\nLasnr.   Beoordeling\nL01   Goedgekeurd'],
    ['nde', 'Prüfservice GmbH\nDurchstrahlungsprüfbericht\nIsometrie   WR-ISO-7712'],
    ['nde', 'POSITIVE MATERIAL IDENTIFICATION CERTIFICATE\nWeld No.   FW-031   Isometric   HD-6'],
    ['nde', 'REGISTRO DE INSPECCIÓN VISUAL DE SOLDADURA\nPlano: CH-118'],
    ['nde', 'CASCADE MECHANICAL   RT RESULTS   REPORT 2026-RT-31\nIso   Weld   Sch   Welder   Result'],
    ['nde', 'BULETIN DE EXAMINARE CU PULBERI MAGNETICE\nNr. îmbinare   Rezultat'],
    ['nde', 'Certificate of Magnetic Particle Inspection\nDrawing no.   Weld identification   Findings'],
    ['nde', 'Portable Hardness Survey\nLomond Labs   LL/H/20\nWeld   HAZ A   HAZ B'],
    ['nde', 'LOMOND ENSAYOS   INFORME RADIOGRÁFICO / RT REPORT   Nº RT-774   Hoja 1 de 2\nSoldadura   Soldador   Esp.'],
    ['nde', 'MPI CERTIFICATE\nItem / Weld Ref   Quantity Accepted'],
    ['nde', 'RADYOGRAFİK MUAYENE RAPORU\nKaynak No   Sonuç'],
    ['nde', 'MAGNEETTIJAUHETARKASTUSPÖYTÄKIRJA\nHitsin nro   Tulos'],
    ['nde', 'RADIOGRAPHIC REPORT\nNCR 25-077\nWeld   Result\nW-2   Reject\nDescription: slag'],
    ['nde', 'X-RAY REPORT\nWeld   Welder   A/R\n101   D-F   A'],
    ['nde', 'UT WELD LOG\nReport: CB-UT-17\nWeld   Acc/Rej'],
    ['nde', 'RT REPORT – REPAIRED WELDS\nWeld   Result\n14   ACC'],
    ['nde', 'PROTOKÓŁ BADAŃ PENETRACYJNYCH\nNr złącza   Ocena\nS/1   P'],
    ['nde', 'LPT REPORT\nJoint   Observation   Remark\nN1   No relevant indication   Accepted'],
    ['nde', 'WEEKLY RT SUMMARY\nIsometric   Weld No.   RT Result\nSG-1001   3   ACC'],
    ['nde', 'RT FILM REVIEW SHEET\nReview No. FR-019\nWeld No.   Iso   Result\n7   3-FG-220   Acc'],
    ['nde', 'UT REPORT UT-8   ISO-5   Date: 03/20/2026\nWeld   Rating   Disposition\nW-1   +8   Accept'],
    ['wps', 'SMAW WELDING PROCEDURE DATA SHEET HW-DS-4\nREF. WELDING PROCEDURE No.: HW-WPS-166'],
    ['nde', 'MAGNETIC-PARTICLE EXAMINATION REPORT\nWPS No. HW-20   PQR HW-20A'],
    [
      'spec',
      `WORKS STANDARD WN 40-112\nPIPING, EXAMINATION AND TEST\n${[1, 2, 3, 4, 5, 6, 7, 8].map(clause => `4.${clause} Welders must hold a certificate, Level 2.`).join('\n')}`,
    ],
    [
      'spec',
      'SECTION 40 05 24\nPART 1 - GENERAL\nA. Submit WPS and PQR.\nPART 3 - EXECUTION\nA. Radiograph 10 percent.',
    ],
    // Without a "shall"; no report tells how many of the welds are to be examined.
    [
      'spec',
      'PIPING ERECTION\n1. Scope\n• Gas and oil piping\n2. Welds\n• Certified welders only are used\n• Natural gas: 10% X-ray\n• Fuel oil: 5% X-ray\n3. Tests\n• Gas: air, 24 hours\n4. Documents',
    ],
    // A date is no line number.
    ['', 'Approved: 28-Jan-2026\nDocumentation is delivered: weld log, isometrics'],
    ['', 'The certificates to EN 10204: 2.1, 2.2, 3.1 and 3.2\nInspector of the buyer'],
    // Their notes ask for much, and their standard stands on top.
    ['nde', `RADIOGRAPHIC EXAMINATION REPORT\nStandard: ASME B31.3\n${rowsOf('FW', 'Accept')}\n${NOTES}`],
    ['mtr', `MILL TEST CERTIFICATE\nSpecification ASTM A106   Heat H1   0.2   0.3\n${rowsOf('HT', '0.21')}\n${NOTES}`],
    ['ncr', `NONCONFORMANCE REPORT\nRequirement: Specification 12\n${NOTES}\nDisposition: Repair`],
    ['iso', `ISOMETRIC 4"-CW-2210-A1\nPIPE SPEC A1\nBILL OF MATERIAL\nPIPE SCH 40\nELBOW 90 LR\n${NOTES}`],
    ['letter', `MEMO\nFrom: D. Roe   Date: 3/4/2026   Subject: Welding requirements\n${NOTES}`],
  ]
  for (const [kind, text] of cases) assert.equal(classify(text), kind, text)
})

test('a form on which welds are ticked as accepted or rejected is a report, also without that word', () => {
  // The blanks put the first X under Sat and the second under Unsat. That place is what tells
  // accepted from rejected, so reformatting the text would change the case.
  const visual = `KESTREL PIPING   VISUAL WELD INSPECTION   VT-1187-03
Joint   Welder   WPS    Fit-Up   Sat   Unsat   Comments
9       KP4      CS-1   OK       X             ground
10      KP4      CS-1   OK             X       undercut`
  assert.equal(classify(visual, '', null, printed(visual)), 'nde')
  // Same columns and ticks under another title: a log, or a record that also covers fit-up, is a
  // weld log even though its welds are ticked.
  for (const title of ['WELD LOG', 'FIT-UP AND VISUAL INSPECTION RECORD']) {
    const log = visual.replace('VISUAL WELD INSPECTION', title)
    assert.equal(classify(log, '', null, printed(log)), 'weldlog', title)
  }
  // Plus signs serve as ticks, one under Accept and one under Not accept, and the title says
  // "Protocol" where others say report.
  const films = `DEFTEST   Protocol RT 093
Weld   Size         Welder   Film   IQI   Accept   Not accept
Z9     114,3 x 4,5  S12      9/A    W13   +
Z11    114,3 x 4,5  S12      11/A   W13            +`
  assert.equal(classify(films, '', null, printed(films)), 'nde')
  // The headings come twice, in Norwegian and then in English, before the first row. The Heat no.
  // column must not turn the ticked form into a weld log.
  const inTwoLanguages = `BERGSUND KONTROLL   VISUELL KONTROLL AV SVEIS
Sveis nr.   Smelte nr.   Sveiser   Godkjent   Ikke godkjent
Weld no.    Heat no.     Welder    Accepted   Not accepted
W101        481207       K12       x
W102        481207       K12                  x`
  assert.equal(classify(inTwoLanguages, '', null, printed(inTwoLanguages)), 'nde')
})

test('a form to the standard of one examination is its report, whatever became of the letters of its title', () => {
  // The title is torn into loose letters, so its words cannot be found in it. What remains to go
  // by is the line with the standards, which is the one thing that changes between the two calls
  // below.
  const form = (standards: string) => `P R O TO K O L O V I Z U Á L N Í K O N T R O L E S VA R Ů
Norma zkoušení: ${standards}
Svar č.   Svářeč   Kořen   Převýšení   Hodnocení
22        M7       +       0,8         vyhovuje
23        M7       +       1,0         vyhovuje`
  const kindOf = (text: string) => classify(text, '', null, printed(text))
  assert.equal(kindOf(form('ČSN EN ISO 17637')), 'nde')
  // ISO 17637 is for visual testing and ISO 17636-1 for radiography. Naming both no longer singles
  // out one examination, so the columns decide and the form counts as a weld log.
  assert.equal(kindOf(form('ČSN EN ISO 17637, ČSN EN ISO 17636-1')), 'weldlog')
})
