/*
 * Checks `parseWPQ` against the text of welders' performance papers, from fixture files and from
 * short strings written into the tests. The parser takes one text and gives one form: fields for
 * the person and the paper, a `quals` list with a row for each process, and a `failure` text.
 * `holds` compares just the form fields a case names, while `rows` flattens `quals` so that a
 * whole list can be compared at once. The tests share no state and can run in any order. Spacing
 * and line breaks in the strings are part of the input, since they stand for the cells and rows of
 * a printed form.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { parseWPQ, type WpqFormResult } from './wpq.ts'

/**
 * The path starts from this module's own directory, so the tests find the fixtures whatever
 * directory they are run from. Each call reads and parses the file anew, and a missing fixture
 * throws before anything is compared.
 */
const paper = (name: string) => parseWPQ(readFileSync(`${import.meta.dirname}/../fixtures/wpq/${name}.txt`, 'utf8'))

/**
 * Compares part of a form. Fields that `wanted` leaves out are not checked, so a case that is
 * about an empty value must say so, as with `stamp: ''`.
 */
function holds(form: WpqFormResult, wanted: Partial<WpqFormResult>) {
  // Laying `wanted` over a copy of the form changes nothing when each named field already agrees,
  // so the two are then equal. With stamp K207 in the form and K208 wanted, the copy differs in
  // that one field and the assertion fails. A key the form does not have fails as well.
  assert.deepEqual({ ...form, ...wanted }, form)
}

/**
 * Turns each qualification into one line in a fixed order: process, greatest thickness, diameter,
 * positions, F-number. An empty field leaves nothing between its bars, as in `GTAW |  |  |  | 6`.
 * `join` also writes null and undefined as nothing, so these lines cannot tell a missing field
 * from an empty one. `minThk` and `found` are not in them and need assertions of their own.
 */
const rows = ({ quals }: WpqFormResult) =>
  quals.map(row => [row.process, row.maxThk, row.diaQual, row.positions, row.fNo].join(' | '))

// One process cell that names two processes must still give two rows, each with its own thickness
// and F-numbers, while diameter and positions are the same in both.
test('the ASME form: both processes in one cell, a deposit line for each', () => {
  const form = paper('asme-qw-484a')
  holds(form, {
    name: 'Tamsin Penrose',
    stamp: 'K207',
    wpqNo: '',
    wpsFollowed: 'WPS-1-1-BA-03',
    qualDate: '2021-03-15',
    empty: false,
  })
  assert.deepEqual(rows(form), [
    'GTAW | 0.308 | 2.875 in. and over | All | 6',
    'SMAW | 0.556 | 2.875 in. and over | All | 1–4',
  ])
  // `found` goes with the values: it is false for the number that came out as '' and true for what
  // was read. With no rows at all, `?.` yields undefined, so the comparison fails with a readable
  // difference instead of a TypeError.
  assert.deepEqual([form.found.wpqNo, form.found.quals, form.quals[0]?.found.maxThk], [false, true, true])
})

// Each row has to take the qualified range and not the value that was tested, which comes first on
// this form.
test('a column for each process, in millimetres: the ranges stand behind the test values', () => {
  const form = paper('process-columns')
  holds(form, { name: 'Oskar Lind', stamp: 'W-31', wpqNo: 'WPQ-0231', wpsFollowed: 'WPS-14', qualDate: '2021-12-05' })
  // Thickness comes out in inches without a unit, to four decimals: 12 mm / 25.4 = 0.4724. A range
  // with no upper end is the word `Unlimited`, so `maxThk` is text and cannot be taken for a
  // number without a check.
  assert.deepEqual(rows(form), [
    'GTAW | 0.4724 | 1.0 and over | All | 6',
    'SMAW | Unlimited | 1.0 and over | All, F,H,V | 1–4',
  ])
})

test('value and range side by side for each process', () => {
  const form = paper('pairs-of-columns')
  holds(form, { name: 'Ingrid Solheim', stamp: 'NS44', wpsFollowed: 'FS-204', qualDate: '2019-03-14' })
  // Only the thickness is converted: 6 mm gives 0.2362 and 18 mm gives 0.7087. The diameter keeps
  // the wording and unit of the paper, here `73 mm and over`.
  assert.deepEqual(rows(form), ['GTAW | 0.2362 | 73 mm and over | All | 6', 'FCAW | 0.7087 | 73 mm and over | All | 6'])
})

// Quotation marks and the full stops in the initials must not end the name early. It ends at the
// next label, `Identification no.`, after the wide gap.
test('a nickname stands within the name', () => {
  const text = `WELDER PERFORMANCE QUALIFICATION\nWelder's name: Terrence "T.J." Landry   Identification no.: BI-2`
  assert.equal(parseWPQ(text).name, 'Terrence "T.J." Landry')
})

// A date that cannot be read for certain becomes '' and is not guessed. The rest of the scan is
// still used, and the diameter that is empty in the row stays empty too.
test('a scan: a date with a misread slash is left out', () => {
  const form = paper('scanned')
  holds(form, { name: 'J. Okafor', stamp: 'JBY', wpsFollowed: 'WPS-7A', qualDate: '' })
  assert.deepEqual(rows(form), ['SMAW | 0.75 |  | F, H, V, O | 1–4'])
})

test('papers of other offices', () => {
  // The keys are the names of fixture files. `rows` is no field of the form; it holds the expected
  // lines from the helper of that name. The blank form expects '' in each field listed and no
  // rows, so printed labels must not be taken for values. The ISO paper shows that `fNo` can also
  // hold a filler group such as `FM5`, and that 8 mm becomes 0.315.
  const papers: Record<string, Partial<WpqFormResult> & { rows: string[] }> = {
    boxes: {
      name: 'Maria Keller',
      stamp: 'AOD',
      wpqNo: 'WQ-25-006',
      wpsFollowed: 'RF-SM-1',
      qualDate: '2025-03-04',
      rows: ['GTAW | 0.436 | 1.0 in. and over | All | 6'],
    },
    'aws-two-dates': {
      name: 'Luis Ortega',
      stamp: 'LO-7',
      wpsFollowed: 'S-FC-12',
      qualDate: '2024-06-04',
      rows: ['FCAW | Unlimited |  | F, H, V | '],
    },
    'row-for-each-process': {
      name: 'Oskar Lind',
      stamp: 'W-31',
      wpqNo: 'B-118',
      wpsFollowed: 'HW-20',
      qualDate: '2023-08-09',
      rows: ['GTAW | 0.25 | 2.875 in. and over | All | 6', 'SMAW | Unlimited | 2.875 in. and over | All | 4'],
    },
    blank: { name: '', stamp: '', wpqNo: '', wpsFollowed: '', qualDate: '', rows: [] },
    'iso-9606': {
      name: 'Jonas Berg',
      stamp: 'JB3',
      wpqNo: 'W-0911',
      wpsFollowed: 'N-141-07',
      qualDate: '2020-06-18',
      rows: ['GTAW | 0.315 | ≥ 30 mm |  | FM5'],
    },
  }
  // `rows` has to be taken out before the rest goes to `holds`: laid over the form it would add a
  // key the form lacks, and every case would fail.
  for (const [name, { rows: quals, ...wanted }] of Object.entries(papers)) {
    holds(paper(name), wanted)
    // The fixture name is the assertion message, which tells the papers apart when one of them
    // fails in this loop.
    assert.deepEqual(rows(paper(name)), quals, name)
  }
})

// Several values often compete for one field, and the label decides. The date of the test or weld
// wins over dates of birth, issue or certifying, even when those come first. An ID number gives
// way to a stamp, and when the stamp is unreadable, as in `◊-7`, the result is '' and not the ID.
// A number shaped like 123-45-6789 is not taken as a stamp. Somebody who merely witnessed the test
// gives neither name nor stamp.
test('who was tested, and when', () => {
  // Dates come out as year-month-day. With slashes the month is read first, so 12/05/2021 is
  // 2021-12-05, unless the paper measures in millimetres: then 03/02/2022 is 2022-02-03. A part
  // above 12 can only be the day, so 14/03/2023 is 2023-03-14. With full stops the day comes
  // first, as in 17.02.2023, unless the year leads. 13/13/2021 fits neither order and gives '',
  // and the printing date on the next line does not step in for it.
  const cases: [string, Partial<WpqFormResult>][] = [
    ["Welder's name / Name   Erik Solberg   Stamp no. / Stempel   K21", { name: 'Erik Solberg', stamp: 'K21' }],
    ["Welder's name: Lastname, Firstname   Identification no.: W-12", { name: 'Firstname Lastname', stamp: 'W-12' }],
    ['Stamp No.   OP 12', { stamp: 'OP 12' }],
    ['Welder   Owen Blythe (PF-88)', { name: 'Owen Blythe', stamp: 'PF-88' }],
    [
      'Name:   Sabine Wolter   Schweißer-Nr.:   HB-07\nPrüfdatum:   17.02.2023',
      { stamp: 'HB-07', qualDate: '2023-02-17' },
    ],
    ['Name: DOE, JANE R.   Stencil: T-25', { name: 'JANE R. DOE', stamp: 'T-25' }],
    ['Date of issue: 3/4/2022\nDate of test: 2/4/2022', { qualDate: '2022-02-04' }],
    ['Stamp No.   K207   WPS followed   WPS-14', { stamp: 'K207', wpsFollowed: 'WPS-14' }],
    ['Welder name   Stamp No.   K207', { name: '', stamp: 'K207' }],
    ['Stamp No.   Date   12/05/2021', { stamp: '', qualDate: '2021-12-05' }],
    ['Identification no.: 123-45-6789', { stamp: '' }],
    ['ID Number   50218\nStamp No.   AO’D', { stamp: 'AO’D' }],
    ['ID Number   50218\nStamp   ◊-7', { stamp: '' }],
    ['Identification no.: W-12Date: 2021-01-01', { stamp: 'W-12', qualDate: '2021-01-01' }],
    [
      'Laboratory test no.: 4411   Date coupon was welded: March 14, 2024\nCertified by  Ann Roe   Date   04/02/2024',
      { qualDate: '2024-03-14' },
    ],
    [
      'Date: 04/02/2024\nTest   Process   Date   Result\nRoot   GTAW   03/14/2024   Accept\nCap   SMAW   03/15/2024   Accept',
      { qualDate: '2024-03-14' },
    ],
    ['WPS Record No.: WPS-14', { wpqNo: '', wpsFollowed: 'WPS-14' }],
    ['Procedure Qualification Record No. PQR-12   WPQ No. Q-7', { wpqNo: 'Q-7' }],
    ['Date of birth: 01/02/1984\nDate welded: 03/15/2021', { qualDate: '2021-03-15' }],
    [`Date tested ${'.  '.repeat(16)}12/05/2021`, { qualDate: '2021-12-05' }],
    ['Date welded: 13/13/2021\nPrinted 01/02/2020', { qualDate: '' }],
    ['Date of Test   2023. 04. 11', { qualDate: '2023-04-11' }],
    [
      'Welder / Soudeur   Étienne Gagnon\nStamp / Poinçon   EG7\nWPS / PMS   LP-4\nPipe diameter / Diamètre   60.3 mm',
      { name: 'Étienne Gagnon', stamp: 'EG7', wpsFollowed: 'LP-4' },
    ],
    // Whoever measures in millimetres writes the day first.
    ['Date of welding   03/02/2022\nDeposit thk.   10.97 mm   21.94 mm', { qualDate: '2022-02-03' }],
    ['Oznaczenie / Designation: PN-EN ISO 9606-1 111\nZnak spawacza / ID mark: MR-23', { stamp: 'MR-23' }],
    // A form in French alone, whose numbers stay as they are.
    [
      'N° de certificat : CV-41\nNom du soudeur :   Fabien Lacombe   Référence du DMOS :   DMOS-141-3\nDate de soudage :   14/03/2023',
      { name: 'Fabien Lacombe', wpqNo: 'CV-41', wpsFollowed: 'DMOS-141-3', qualDate: '2023-03-14' },
    ],
    [
      'Certificado No.: MC-112   Nombre del soldador: Jairo Pedraza\nEstampa: MC-27   Fecha de prueba: 22/02/2023\nFecha de nacimiento: 11/05/1990',
      { name: 'Jairo Pedraza', stamp: 'MC-27', wpqNo: 'MC-112', qualDate: '2023-02-22' },
    ],
    ['Nom du soudeur : Fabien Montante\nPoinçon : FM-2\nProgression : Montante', { name: 'Fabien Montante' }],
    // The fields have their names in small print below.
    [
      'Marlon Fitch   MF-8   05/14/2024\nWelder name   Stamp   Test date\nOV-1-3   SMAW\nWPS   Process',
      { name: 'Marlon Fitch', stamp: 'MF-8', qualDate: '2024-05-14', wpsFollowed: 'OV-1-3' },
    ],
    ['WPQ reference   TB/06/3   Welder identification   TB 06', { wpqNo: 'TB/06/3', stamp: 'TB 06' }],
    [
      'WPS-Nr. / N° DMOS   AR-141-2   Stempel / Poinçon   RZ 4\nName des Schweissers / Nom du soudeur   Reto Zgraggen\nDatum der Schweissung / Date de soudage   11.10.2022',
      { name: 'Reto Zgraggen', stamp: 'RZ 4', wpsFollowed: 'AR-141-2', qualDate: '2022-10-11' },
    ],
    // The English names of the fields stand below them.
    [
      'Nr świadectwa   IST/388   Nr WPS   WPS-14\nCertificate No.   WPS No.\nImię i nazwisko   Paweł Górski   Znak spawacza   PG 5\nName   Stamp\n' +
        'Data urodzenia   11.05.1990   Data spawania   19.09.2022\nDate of birth   Date of welding\nWelding position   PF',
      { name: 'Paweł Górski', stamp: 'PG 5', wpqNo: 'IST/388', wpsFollowed: 'WPS-14', qualDate: '2022-09-19' },
    ],
    [
      'WELDER CERTIFICATION\nThis is to certify that Dmitri Volkov, symbol DV2, was tested on March 3, 2024 in accordance with WPS KT-11.',
      { name: 'Dmitri Volkov', stamp: 'DV2', wpsFollowed: 'KT-11', qualDate: '2024-03-03' },
    ],
    [
      'Welder: Ann Moss   Stamp: K7\nI certify that Bob Hall, ID CWI-88, witnessed the test on March 3, 2024.',
      { name: 'Ann Moss', stamp: 'K7' },
    ],
    ['Name of welder: Ann Moss\nI certify that Bob Hall, ID CWI-88, witnessed the test.', { stamp: '' }],
    ['Welder Wade Hollister I.D. WH-6 Test No. DC-118', { name: 'Wade Hollister', stamp: 'WH-6', wpqNo: 'DC-118' }],
    ['Report No. / Date   GE/231 Dt. 22.08.2023\nWelder No.   W-231', { wpqNo: 'GE/231', qualDate: '2023-08-22' }],
    ['Welder No.   W-231\nRadiographic test   Accepted   Report No.   RT-12', { wpqNo: '' }],
    ['Designation: BS EN ISO 9606-1 135 P FW\nIdentification:   LT3', { stamp: 'LT3' }],
    // Narrow cells of a scan.
    ["Welder's name   Curtis   Identification no.   CA-14\nAlmquist", { name: 'Curtis Almquist', stamp: 'CA-14' }],
    ["Welder's name   Curtis   Identification no.   CA-14\nAcceptable", { name: 'Curtis' }],
    ['Name of welder: Mr. Dinesh Yadav   WPS no.: SP/WPS/27 R2', { name: 'Dinesh Yadav', wpsFollowed: 'SP/WPS/27' }],
  ]
  // Each case names just the fields it is about. The one with `Sabine Wolter`, for example, says
  // nothing of the name and so would not notice a change there.
  for (const [text, wanted] of cases) holds(parseWPQ(text), wanted)
})

// A row must hold what the welder may do, not what was welded in the test. A deposited thickness
// of 6 mm alone leaves the field empty; with a range of `Max. 12 mm` beside it the result is
// 0.4724. Ranges for groove welds count, and those for fillet welds alone are passed over, since
// they are wider. A sentence that says `not qualified for` gives nothing.
test('what each process qualifies for', () => {
  // Process numbers become letters: 141 is GTAW, 111 SMAW, 135 GMAW and 136 FCAW. Of a range the
  // upper end is kept, so `3,0 – 7,2` in millimetres gives 7.2 / 25.4 = 0.2835, while `≥ 3` has no
  // upper end and gives `Unlimited`. `1 thru 4`, `F1 to F4` and `1 a 4` all become `1–4` with an
  // en dash, but a list stays a list: `1, 2, 3, 4`. Where values cannot be matched to processes,
  // as with three thicknesses under four columns, the field stays empty for both.
  const cases: [string, string[]][] = [
    ['Welding process(es)   GTAW   GTAW/SMAW', ['GTAW |  |  |  | ', 'SMAW |  |  |  | ']],
    [
      'Welding process   GTAW/SMAW\nGTAW   3/16 in.   3/8 in.\nSMAW   0.5 in.   Max. to be welded\n' +
        'F-Number   F6   6 / 3\nPosition qualified (QW-461.9)   6G   All',
      ['GTAW | 0.375 |  | All | 6', 'SMAW | Unlimited |  | All | 3'],
    ],
    ['Welding process: GTAW and SMAW\nF-Number   6', ['GTAW |  |  |  | 6', 'SMAW |  |  |  | ']],
    ['Welding process: GTAW\nGTAW   3 layers minimum', ['GTAW |  |  |  | ']],
    [
      'Welding process   GTAW   SMAW   GTAW   SMAW\nWeld deposit thickness   (in)   0.25   0.5   0.5   Max. to be welded\n' +
        'F-Number   F6   F4   F6   F4\nGroove – pipe   6G   6G   6G   All\nFillet – pipe   -   -   -   All',
      ['GTAW | 0.5 |  | 6G | 6', 'SMAW | Unlimited |  | All | 4'],
    ],
    [
      'Process: GTAW   Positions qualified: All\nThickness qualified with GTAW: 0.56 in. max\n' +
        'Pipe diameter qualified: 1 in. and over   F-No. 6',
      ['GTAW | 0.56 | 1 in. and over | All | 6'],
    ],
    [
      'Process: GTAW   Type: Manual\nPosition: 6G   Qualified: All positions\n' +
        'Pipe Diameter: 2.375" OD   Qualified: 1" OD and over\nThickness Deposited: 0.218"   Qualified: 0.436" max.\n' +
        'Filler Metal F-No.: 4   Range Qualified: 1 thru 4',
      ['GTAW | 0.436 | 1" OD and over | All positions | 1–4'],
    ],
    ['Process: GTAW   Type: Machine\nFiller Metal F-No.: 6', ['GTAW (machine) |  |  |  | 6']],
    ['Process: GTAW   Equipment: orbital head\nFiller Metal F-No.: 6', ['GTAW (machine) |  |  |  | 6']],
    // The range for fillet welds stands behind that for grooves.
    [
      'Process: SMAW\nPlate Thickness   -   -   1/8" min – 0.864" max   1/8" min\nPosition   3G   F, V',
      ['SMAW | 0.864 |  | F, V | '],
    ],
    [
      'Test   WPS   Process   Date Welded   F-No.   Thickness, in.\nDeposit   Qualified\n' +
        '41   UA-1   GTAW   4/22/2025   6   .280   .560 max\n42   UA-2   SMAW   4/23/2025   4   .375   .750 max',
      ['GTAW | 0.56 |  |  | 6', 'SMAW | 0.75 |  |  | 4'],
    ],
    ['Process: GTAW   Position tested: 6G\nFiller: ER308L  F-6', ['GTAW |  |  |  | 6']],
    // All variables once for each process.
    [
      'Welding process(es)   GTAW   GTAW\nPipe (enter diameter if pipe or tube)   2.375 in.   1 in. O.D. and over\n' +
        'F-Number(s)   6   6\nDeposit thickness   0.125 in.   0.250 in. max\nPosition qualified   6G   All\n' +
        'Welding process(es)   SMAW   SMAW\nPipe (enter diameter if pipe or tube)   2.375 in.   1 in. O.D. and over\n' +
        'F-Number(s)   4   1 through 4\nDeposit thickness   0.311 in.   0.622 in. max\nPosition qualified   6G   All',
      ['GTAW | 0.25 | 1 in. O.D. and over | All | 6', 'SMAW | 0.622 | 1 in. O.D. and over | All | 1–4'],
    ],
    [
      'Schweißprozess / Process   141   141, 142\nGeschweißte Dicke (mm) / Deposited thickness   3,6   3,0 – 7,2\n' +
        'Rohraußendurchmesser (mm) / Outside pipe diameter   60,3   ≥ 30,15',
      ['GTAW | 0.2835 | ≥ 30,15 mm |  | '],
    ],
    // A certificate that measures in millimetres need not say so at each number.
    ['Process   111   111\nCoupon   12 mm\nThickness   12   ≥ 3', ['SMAW | Unlimited |  |  | ']],
    ['Process: SMAW\nF. No.   F4   F1, F2, F3 & F4 with backing', ['SMAW |  |  |  | 1, 2, 3, 4']],
    ['Process: GTAW\nPosition   6G   Groove : All, Fillet : All', ['GTAW |  |  | All | ']],
    [
      'Process   GTAW + SMAW\nVariables   GTAW   SMAW\nActual Test   Range Approved   Actual Test   Range Approved\n' +
        'F. No.   F6   F6   F4   F1 to F4\nDeposit thk. (mm)   3   6 max.   8   16 max.\n' +
        'Pipe dia. (mm OD)   168.3   73 & above   168.3   73 & above\nPosition   6G   All   6G   All',
      ['GTAW | 0.2362 | 73 mm & above | All | 6', 'SMAW | 0.6299 | 73 mm & above | All | 1–4'],
    ],
    [
      'Process: GTAW / SMAW\nQualified: GTAW up to .250"   SMAW up to .438"',
      ['GTAW | 0.25 |  |  | ', 'SMAW | 0.438 |  |  | '],
    ],
    ['Process: GTAW+SMAW\nThickness: GTAW 6 mm, SMAW 16 mm', ['GTAW | 0.2362 |  |  | ', 'SMAW | 0.6299 |  |  | ']],
    [
      'Process: GMAW\nVariable   Tested   Min qualified   Max qualified\nPipe outside diameter (mm)   88.9   73   Unlimited\n' +
        'Deposited thickness (mm)   5.5   —   6.0',
      ['GMAW | 0.2362 | 73 mm and over |  | '],
    ],
    ['Process   GMAW   GMAW\nDiameter   Plate   24" min.', ['GMAW |  | 24" min. |  | ']],
    // Fillet welds have wider ranges, in a column of their own.
    [
      'Process: SMAW\nVariable   Actual value   Range qualified\nGroove   Fillet\nBase metal thickness   12.7 mm   25.4 mm max.   Unlimited\n' +
        'Pipe diameter   Plate   610 mm & over   73 mm & over\nPosition   3G   F, V   F, H, V',
      ['SMAW | 1 | 610 mm & over | F, V | '],
    ],
    [
      'Coupon   2" XXS\nGTAW   SMAW\nF-No. used   6   4\nF-No. qualified   6   1 thru 4\nThickness qualified   0.312"   0.560"',
      ['GTAW | 0.312 |  |  | 6', 'SMAW | 0.56 |  |  | 1–4'],
    ],
    // What was welded is not what it qualifies for.
    ['Process: GTAW\nThickness deposited: 6 mm', ['GTAW |  |  |  | ']],
    ['Process: GTAW\nThickness deposited: 6 mm\nThickness range: Max. 12 mm', ['GTAW | 0.4724 |  |  | ']],
    [
      'Process: SMAW\nWall Thickness   0.375"   Outside Diameter   12.75"\n' +
        'Qualified for: Butt welds, 2.375" thru 12.75" O.D., wall 0.188" thru 0.750", all positions, downhill',
      ['SMAW | 0.75 | 2.375" thru 12.75" | All | '],
    ],
    [
      'Process   GMAW   GMAW\nPlate or pipe   Plate   Plate; pipe 24 in. and over',
      ['GMAW |  | Plate; pipe 24 in. and over |  | '],
    ],
    ['Process   FCAW\nThickness: (Pipe/tube)\nGroove   —   24" dia. and over', ['FCAW |  | 24" dia. and over |  | ']],
    [
      'Welding process   GTAW + SMAW\nF No. GTAW   6   F6\nF No. SMAW   4   F1 thru F4',
      ['GTAW |  |  |  | 6', 'SMAW |  |  |  | 1–4'],
    ],
    [
      'Process: SMAW   F-No.: 4\nThe welder is qualified for groove welds in all positions, pipe diameters 2 7/8 in. and over, thickness up to 0.864 in.',
      ['SMAW | 0.864 | 2 7/8 in. and over | All | 4'],
    ],
    [
      'Proceso de soldadura   SMAW   SMAW\nDiámetro del tubo   168.3 mm   73 mm en adelante\nEspesor depositado   10.97 mm   21.94 mm máx.\n' +
        'Número F   4   1 a 4\nPosición   6G   Todas',
      ['SMAW | 0.8638 | 73 mm and over | All | 1–4'],
    ],
    // Metal-cored wire is a part of what others call GMAW.
    [
      'Welding process   136   136, 138\nDeposited thickness (mm)   12   ≥ 3\nPosition   PF   PA, PF',
      ['FCAW | Unlimited |  | PA, PF | '],
    ],
    [
      'Process   GTAW+FCAW   GTAW+FCAW\nDeposit GTAW (mm)   4   ≤8\nDeposit FCAW (mm)   10.3   ≤20.6',
      ['GTAW | 0.315 |  |  | ', 'FCAW | 0.811 |  |  | '],
    ],
    [
      'Process   SMAW\nWall thickness   0.280 in.   Outside diameter   6.625 in.\n' +
        'Outside diameter group   2.375 in. through 12.750 in.\nWall thickness group   0.188 in. through 0.750 in.',
      ['SMAW | 0.75 | 2.375 in. through 12.750 in. |  | '],
    ],
    [
      'Process: SMAW\nPosition tested:   2G + 5G   Qualified:   All\nF-No. tested:   4   Qualified:   1 through 4',
      ['SMAW |  |  | All | 1–4'],
    ],
    [
      'Process   GTAW & SMAW\nGTAW F-No.   6   6\nSMAW F-No.   4   1 thru 4',
      ['GTAW |  |  |  | 6', 'SMAW |  |  |  | 1–4'],
    ],
    ['Welding process   135   135\nMaterial thickness (mm)   10   ≥ 3', ['GMAW | Unlimited |  |  | ']],
    [
      'Process   SMAW\nElectrode E6010   F-No.   3\nElectrode E7018   F-No.   4\nQualified F-Nos.   1 through 4',
      ['SMAW |  |  |  | 1–4'],
    ],
    [
      'Process   SMAW\nRange of qualification: All diameters, all wall thicknesses, all positions, all fittings.',
      ['SMAW | Unlimited | All | All | '],
    ],
    [
      'Position:   6G\nVariable   GTAW Tested   GTAW Qualified   GMAW Tested   GMAW Qualified\n' +
        'Deposit   0.125"   0.250"   0.307"   0.614"\nF-No.   6   6   6   6\nPosition   6G   All   6G   All',
      ['GTAW | 0.25 |  | All | 6', 'GMAW | 0.614 |  | All | 6'],
    ],
    // The range stands before what was tested.
    [
      'Process   GTAW\nVariable   Range Qualified   Test Value\nPipe OD   1.0" and over   2.375"\n' +
        'Deposit thickness   0.436" max.   0.218"\nPosition   All   6G',
      ['GTAW | 0.436 | 1.0" and over | All | '],
    ],
    ['Process   SMAW\nPosition tested   3G   4G\nPosition qualified   F, V, O', ['SMAW |  |  | F, V, O | ']],
    [
      'Process   GTAW/SMAW\nGTAW thickness deposited   0.125"\nSMAW thickness deposited   0.307"\n' +
        'GTAW thickness qualified   0.250"\nSMAW thickness qualified   0.614"',
      ['GTAW | 0.25 |  |  | ', 'SMAW | 0.614 |  |  | '],
    ],
    [
      'Process   GTAW   SMAW\nThickness qualified   0.250   0.614\nPosition   6G   6G\nPosition qualified   All   All',
      ['GTAW | 0.25 |  | All | ', 'SMAW | 0.614 |  | All | '],
    ],
    ['Process   FCAW\nDiameter   Pipe over 600 mm', ['FCAW |  | Pipe over 600 mm |  | ']],
    [
      'Process   GTAW-SMAW combo   GTAW, SMAW\nGTAW thickness   0.188"   0.376"\nSMAW thickness   0.248"   0.496"\nGTAW F#   6   6\nSMAW F#   4   1-4',
      ['GTAW | 0.376 |  |  | 6', 'SMAW | 0.496 |  |  | 1–4'],
    ],
    [
      'Process   SMAW\nPipe OD   10.750"   Wall Thickness   0.365"\nQualification Range\nOD   2.375" to 12.750"\nWT   0.188" to 0.750"',
      ['SMAW | 0.75 | 2.375" to 12.750" |  | '],
    ],
    ['Process   SMAW\nThe welder is not qualified for all positions, pipe over 12 in.', ['SMAW |  |  |  | ']],
    ['Process   SMAW\nQualified for: fillet welds on all pipe diameters, all thicknesses', ['SMAW |  |  |  | ']],
    [
      'Process   SMAW\nQualified for groove and fillet welds, thickness up to 0.75 in., all positions',
      ['SMAW | 0.75 |  | All | '],
    ],
    // A blank cell is missing here: nobody can tell which.
    [
      'Welding process   GTAW   SMAW   GTAW   SMAW\nDeposit thickness   0.2   0.5   0.9\nGroove - pipe   6G   All',
      ['GTAW |  |  | 6G | ', 'SMAW |  |  | All | '],
    ],
    [
      'Welding process   GTAW/SMAW   GTAW/SMAW\nDeposit thickness   0.2 in   0.4 in',
      ['GTAW |  |  |  | ', 'SMAW |  |  |  | '],
    ],
  ]
  // Unlike `holds`, this compares whole lists, so an extra row, another order of processes or a
  // value in a field meant to be empty fails the case. The input text is the message, as the cases
  // have no names.
  for (const [text, wanted] of cases) assert.deepEqual(rows(parseWPQ(text)), wanted, text)
  // A process name alone does not make a form count as filled in, so `empty` stays true although
  // something could be read.
  assert.equal(parseWPQ('Welding process: GTAW').empty, true)
})

test('a test that was not passed is known, in whatever words the form says so', () => {
  // Puts the text under a filled-in name, stamp and process, so that the only thing that varies
  // between cases is how the result is worded. `failure` is '' when no failed test was found.
  const failureOf = (text: string) => parseWPQ(`Welder   Ann Moss   Stamp   K7\nProcess   SMAW\n${text}`).failure
  // The mark decides, not the words printed beside it, and boxes may stand before their label or
  // behind it: `☐ Qualified ☒ Disqualified` and `Qualified ☐ Not Qualified ☒` both fail. One bad
  // result is enough, even next to a good one, as in `Visual   Sat   RT   Unsat`. A result that is
  // still open, such as `Testing` or `Re-test required`, is reported here as well.
  const failed = [
    ...['☐ Qualified ☒ Disqualified', 'Qualified ___   Disqualified _X_', 'Qualified [ ] Yes [X] No'],
    ...['Test result: Rejected', 'Result: Not qualified', 'The above named person is not qualified', 'Result: Testing'],
    ...['Visual examination of completed weld (QW-302.4)   Unacceptable', 'RT Result: Reject', 'Side bend   Failed'],
    ...['Test result: Did not qualify', '☐ Qualified ☒ Not Qualified', 'Qualified ☐ Not Qualified ☒', 'RT Result: REJ'],
    'Status: Re-test required',
    ...['Wynik: Negatywny', 'Resultado: Rechazado', 'Face bend   Nicht bestanden', 'Test result: Not OK'],
    ...['Visual   Sat   RT   Unsat', 'RT 不合格', 'Bend test   NG', 'Result   Did not meet requirements'],
    ...['Résultat: non conforme', 'Esito: Non conforme', 'Sichtprüfung: nicht erfüllt'],
    ...[
      'Visual: Acceptable   RT: Unacceptable',
      'Visual Acceptable   RT Unacceptable',
      'Final result: Failed to qualify',
    ],
    ...['Face bend 1   Accept   Root bend 1   Reject', 'Type   Result\nSide 1   Acceptable\nSide 2   Rejected'],
  ]
  // Any text other than '' will do. The wording of `failure` is left open, so it can change
  // without touching these cases.
  for (const text of failed) assert.notEqual(failureOf(text), '', text)
  // Here a word of rejection is present but says nothing against the welder: both choices are
  // printed and none is marked, the good one is marked, the word is a column heading, or it
  // belongs to a general rule. A retest that was accepted outweighs the earlier reject, and a
  // defect noted as acceptable is no failure.
  const others = [
    ...[
      '☒ Qualified ☐ Not Qualified',
      'Qualified ☒ Not Qualified ☐',
      'Result: Pass   Fail',
      'Visual: Acc   Rej',
      'Test passed   Test failed',
    ],
    ...['☒ Qualified ☐ Disqualified', 'Qualified   Disqualified', 'Visual (accept/reject)   Accept', '☐ Pass ☐ Fail'],
    ...['Type   Accept   Reject   Remarks', 'Rejected welders may be tested again after further training.'],
    ...['Root bend   Reject\nRetest of root bend   Accept', 'Side bend 1   1/32" open defect, acceptable'],
  ]
  for (const text of others) assert.equal(failureOf(text), '', text)
  // Whole papers carry much more printed text than the short cases, and none of it may be taken
  // for a failure. The blank form is among them because a result not filled in is not a failed
  // one.
  for (const name of ['asme-qw-484a', 'aws-two-dates', 'blank', 'boxes', 'iso-9606'])
    assert.equal(paper(name).failure, '')
})

test('ranges that name their process, and variables that stand side by side', () => {
  // Gives the same five fields as `rows`, but as separate strings, so a difference shows up in its
  // own field.
  const ranges = (text: string) =>
    parseWPQ(text).quals.map(({ process, maxThk, diaQual, positions, fNo }) => [
      process,
      maxThk,
      diaQual,
      positions,
      fNo,
    ])
  // The process numbers stand inside the cells here, with one separator between test values and
  // another between ranges. The second line starts at the margin because any indent would become
  // part of the text that is parsed.
  const iso = `Welding process(es)   141 / 111   141, 111
Deposited thickness (mm)   141: 3.0 / 111: 8.0   141: 3.0 to 6.0; 111: 3.0 to 16.0`
  // From `141: 3.0 to 6.0; 111: 3.0 to 16.0` each row must take the part behind its own number: 6
  // / 25.4 = 0.2362 for GTAW and 16 / 25.4 = 0.6299 for SMAW.
  assert.deepEqual(ranges(iso), [
    ['GTAW', '0.2362', '', '', ''],
    ['SMAW', '0.6299', '', '', ''],
  ])
  // This table is turned on its side: the variables are the column heads, and the lines are the
  // test and the range. Values therefore have to be matched by column, and taken from `Qualified`.
  // Reading the `Actual` line would give 3G, 0.500" and Plate.
  const across = `PROCESS 1: SMAW
Position   F-No.   Deposit   Pipe dia.
Actual   3G   4   0.500"   Plate
Qualified   F, H, V   1 - 4   Max. to be welded   24" and over`
  assert.deepEqual(ranges(across), [['SMAW', 'Unlimited', '24" and over', 'F, H, V', '1–4']])
})

test('the pipe of a pipeline welder’s test is not what he is qualified for', () => {
  // There is no range anywhere in this text. The position marked on the form is still reported,
  // but the outside diameter of 12.75" describes the test pipe, and passing it on would claim a
  // range the paper does not give.
  const text = `WELDER QUALIFICATION REPORT
Welding Process   SMAW   Weld Position   Roll ☐ Fixed ☒ 6G
Pipe Spec.   API 5L X52   Outside Diameter   12.75"`
  const [qual] = parseWPQ(text).quals
  assert.deepEqual([qual?.positions, qual?.diaQual], ['6G', ''])
})

test('a unit in square brackets holds as one in round ones does', () => {
  // The cells carry no unit, so it has to come from `[mm]` in the label. The designation line also
  // holds sizes, `s2,0` and `D60,3`, but they belong to the test piece and must not displace the
  // range in the last column.
  const { quals } = parseWPQ(`Prüfungsbescheinigung für Schweißer
Bezeichnung: EN ISO 9606-1 141 T BW FM5 S s2,0 D60,3 H-L045 ss gb
                               Prüfstück      Geltungsbereich
Schweißprozess                 141            141
Schweißgutdicke s [mm]         2,0            2,0 - 4,0
Rohraußendurchmesser D [mm]    60,3           >= 30,2`)
  // `minThk` is checked here because neither `rows` nor `ranges` shows it. Decimal commas are read
  // as points for the thickness: 2,0 / 25.4 = 0.0787 and 4,0 / 25.4 = 0.1575. The diameter keeps
  // its comma and its sign, and gains the unit taken from the label.
  assert.deepEqual(
    quals.map(({ minThk, maxThk, diaQual }) => [minThk, maxThk, diaQual]),
    [['0.0787', '0.1575', '>= 30,2 mm']],
  )
})
