/*
 * Checks how readMtrSheet turns the rows of a spreadsheet into certificates with their heats. Rows
 * go in as arrays of cell texts, in one test also as records keyed by heading, and a few fields of
 * the result are compared. The sheets range from plain lists of heats to whole certificates with a
 * head above the table. Each test builds its own sheets, so the tests share no state and can run
 * in any order.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { readMtrSheet } from './sheets.ts'

test('a distributor’s list of heats, grouped by certificate', () => {
  // The title above the header and the "TOTAL" row must not become heats. "Yes" under "Cert No" is
  // no number, so the last heat stands in a certificate without one.
  const certificates = readMtrSheet([
    ['Caldren Pipe Supply', 'Heats shipped'],
    ['Heat No.', 'Cert No', 'Mill', 'Grade', 'Size', 'Wall', 'C %', 'Mn', 'Yield (MPa)', 'Tensile'],
    ['5h2207', 'C-881', 'Nordhavel', '106B', '6', '0.280', '0.18', '0.87', '355', '74,100'],
    ['5H2311', 'C-881', 'Nordhavel', 'B/X42', '4"', '40', '0.17', '0.91', 'N/A', ''],
    ['TOTAL', '', '', '', '', '', '', '', '', ''],
    ['K2207A', 'Yes', '', 'X52', '8.625 IN X 0.322 IN', 'std', '', '', '', ''],
  ])
  // The certificate gathers the steels of both its heats, and found.mech is true although only one
  // of them has strengths.
  assert.deepEqual(
    certificates.map(({ certNo, manufacturer, spec, found, fromSheet }) => [
      certNo,
      manufacturer,
      spec,
      found.certNo,
      found.mech,
      fromSheet,
    ]),
    [
      ['C-881', 'Nordhavel', 'A106 Gr B / API 5L X42', true, true, true],
      ['', '', 'API 5L X52', false, false, true],
    ],
  )
  // Strengths come out in ksi: 355 MPa is 51.5, and 74,100 without a unit is taken as psi, giving
  // 74.1. Under "Wall", 40 and "std" are schedules while 0.280 is a thickness. An outside diameter
  // of 8.625 is pipe size 8, and "N/A" leaves the strength empty.
  assert.deepEqual(
    certificates
      .flatMap(certificate => certificate.heats)
      .map(heat => [heat.heat, heat.form, heat.size, heat.schedule, heat.wall, heat.chem, heat.ys, heat.ts]),
    [
      ['5H2207', 'Pipe', '6', '', '0.280', { C: 0.18, Mn: 0.87 }, 51.5, 74.1],
      ['5H2311', 'Pipe', '4', '40', '', { C: 0.17, Mn: 0.91 }, '', ''],
      ['K2207A', 'Pipe', '8', 'STD', '0.322', {}, '', ''],
    ],
  )
})

test('a shop’s own list of heats', () => {
  // Without a column of certificates, both heats come in a single one, and "4 sch 40" is split
  // into size and schedule.
  const [certificate] = readMtrSheet([
    ['Heat', 'Item', 'Size', 'Material'],
    ['A123', 'pipe', '4 sch 40', 'A106 B'],
    ['B77', 'elbow', '1-1/2', 'A234 WPB'],
  ])
  assert.deepEqual(
    certificate!.heats.map(({ heat, size, schedule }) => [heat, size, schedule]),
    [
      ['A123', '4', '40'],
      ['B77', '1-1/2', ''],
    ],
  )
})

test('lists of heats from other countries', () => {
  // Headings in Norwegian, German and English. The first list also has a column for the type of
  // certificate, whose "3.1" must not pass as the number "3.1-2201".
  const lists = [
    [
      ['Dato', 'Beskrivelse', 'Dimensjon', 'Kvalitet', 'Charge nr.', 'Sertifikat nr.', 'Sert. type', 'Produsent'],
      ['01.12.2026', 'Rør sømløs', '60,3x3,91', 'UNS S31803', 'D4411', '3.1-2201', '3.1', 'Nordhavel'],
      ['01.12.2026', 'Bend 90 LR', '88,9x5,49', 'A815 S31803', 'C9921', '3.1-2202', '3.2', 'Tarnwood'],
    ],
    [
      ['Pos', 'Benennung', 'Abmessung', 'Werkstoff', 'Schmelze', 'Zeugnis-Nr.', 'Hersteller'],
      ['1', 'Rohr nahtlos', '114,3 x 6,3', '1.4571', 'S77123', 'Z-2001', 'Nordhavel'],
      ['2', 'Bogen 90°', '114,3 x 6,3', '1.4571', 'B9912', 'Z-2002', 'Tarnwood'],
    ],
    [
      ['NO', 'ITEM', 'MATERIAL', 'SIZE', 'SCH/RATING', 'HEAT NO.', 'MTC NO.', 'MAKER'],
      ['1', 'PIPE', 'A335-P11', '6"', '80', 'P110233', 'MTC-1', 'Nordhavel'],
      ['2', 'FLANGE WN', 'A182-F11 CL.2', '6"', '300#', 'F3301', 'MTC-3', 'Tarnwood'],
    ],
  ]
  // Each certificate is flattened to number, maker, heat, form and size. Outside diameters in
  // millimetres with decimal commas become pipe sizes: 60,3 is 2, 88,9 is 3 and 114,3 is 4.
  assert.deepEqual(
    lists.map(list =>
      readMtrSheet(list).map(({ certNo, manufacturer, heats }) =>
        [certNo, manufacturer, ...heats.flatMap(({ heat, form, size }) => [heat, form, size])].join(' '),
      ),
    ),
    [
      ['3.1-2201 Nordhavel D4411 Pipe 2', '3.1-2202 Tarnwood C9921 Fitting 3'],
      ['Z-2001 Nordhavel S77123 Pipe 4', 'Z-2002 Tarnwood B9912 Fitting 4'],
      ['MTC-1 Nordhavel P110233 Pipe 6', 'MTC-3 Tarnwood F3301 Flange 6'],
    ],
  )
})

test('heats without a certificate keep each its own mill', () => {
  const certificates = readMtrSheet([
    ['Heat No', 'Mfr', 'Material'],
    ['5H2207', 'Tarnwood', 'A106 B'],
    ['K2207A', 'Nordhavel', 'A106 B'],
    ['5H2311', 'Tarnwood', 'A106 B'],
  ])
  // The first and third heats share a mill and are grouped although another stands between them;
  // the groups keep the order of first appearance.
  assert.deepEqual(
    certificates.map(({ manufacturer, heats }) => [manufacturer, ...heats.map(({ heat }) => heat)]),
    [
      ['Tarnwood', '5H2207', '5H2311'],
      ['Nordhavel', 'K2207A'],
    ],
  )
})

test('columns of limits are passed over', () => {
  // "Yield min" stands before the real yield column, so taking the first match would give 35
  // instead of 52.
  const [certificate] = readMtrSheet([
    ['Heat No.', 'Cert. No.', 'C', 'C max', 'Yield min (ksi)', 'Yield (ksi)'],
    ['5H2207', 'C-881', '0.18', '0.30', '35', '52'],
  ])
  const [heat] = certificate!.heats
  assert.deepEqual([certificate!.certNo, heat!.chem, heat!.ys], ['C-881', { C: 0.18 }, 52])
})

test('walls in millimetres become inches, never a schedule', () => {
  // Reads a sheet of one heat and returns its wall and schedule.
  const wall = (header: string, cell: string) => {
    const [certificate] = readMtrSheet([
      ['Heat', header],
      ['5H2207', cell],
    ])
    return [certificate!.heats[0]!.wall, certificate!.heats[0]!.schedule]
  }
  // 6.02 / 25.4 gives .237.
  assert.deepEqual(wall('Wall (mm)', '6.02'), ['.237', ''])
  // Without regard to the unit, 10 could pass for schedule 10.
  assert.deepEqual(wall('Wall (mm)', '10'), ['.394', ''])
  // With no unit in the heading the figure is kept as written.
  assert.deepEqual(wall('Wall', '6.02'), ['6.02', ''])
})

test('records that leave out blank cells keep their values in the right columns', () => {
  // The second record has no C; its P must not slide into that column.
  const [certificate] = readMtrSheet([
    { Heat: '5H2207', C: '0.18', P: '0.010' },
    { Heat: '5H2311', P: '0.012' },
  ])
  assert.deepEqual(
    certificate!.heats.map(heat => heat.chem),
    [{ C: 0.18, P: 0.01 }, { P: 0.012 }],
  )
  // A header without any heat gives an empty list, not an empty certificate.
  assert.deepEqual(readMtrSheet([['Item', 'C', 'Mn']]), [])
})

test('a certificate written in Excel, with its head above the table', () => {
  // The head holds two pairs of label and value in a row, parted by a blank cell. The "Min" row
  // below the header carries limits and is no heat.
  const [certificate, other] = readMtrSheet([
    ['ORCHID FLANGES LTD'],
    ['TEST CERTIFICATE EN 10204 3.1'],
    ['Certificate No', 'OF-2291', '', 'PO No', '7712'],
    ['Material', 'ASTM A105', '', 'Item', '2" 150# WN flange'],
    ['Heat No', 'C', 'Mn', 'YS (MPa)'],
    ['Min', '', '0.60', '250'],
    ['Q1187', '0.20', '0.98', '291'],
  ])
  const { manufacturer, certNo, poNo, heats } = certificate!
  const [heat] = heats
  assert.equal(other, undefined)
  // The maker has no label and is taken from the top line.
  assert.deepEqual([manufacturer, certNo, poNo], ['ORCHID FLANGES LTD', 'OF-2291', '7712'])
  // Form and size come from the item in the head; the 150 of "150#" is not taken for the size.
  assert.deepEqual([heat!.heat, heat!.spec, heat!.form, heat!.size], ['Q1187', 'A105', 'Flange', '2'])
})

test('the rows of a list keep the maker and the order that they name', () => {
  // Here label and number share one cell, and the head names neither maker nor order, so both come
  // from the row.
  const [certificate] = readMtrSheet([
    ['Certificate No.: 4711'],
    ['Heat No', 'Manufacturer', 'PO No', 'Material', 'C', 'Mn'],
    ['5H2207', 'Tarnwood Steel', '4102', 'A106 Gr B', '0.20', '0.98'],
  ])
  const { certNo, manufacturer, poNo, specs } = certificate!
  assert.deepEqual([certNo, manufacturer, poNo, specs], ['4711', 'Tarnwood Steel', '4102', ['A106 Gr B']])
})

test('names of columns below the name of their group', () => {
  // The units stand only in the second heading row, so both rows are needed to read the columns.
  const [certificate] = readMtrSheet([
    ['Cert. No', 'Heat No', 'Material', 'Chemical composition (%)', '', 'Tensile test', ''],
    ['', '', '', 'C', 'Mn', 'YS (MPa)', 'TS (MPa)'],
    ['C-5518', '25A771', 'A516 GR 70', '0.19', '1.12', '361', '534'],
  ])
  const [heat] = certificate!.heats
  // 361 MPa is 52.4 ksi and 534 MPa is 77.5.
  assert.deepEqual([heat!.chem, heat!.ys, heat!.ts], [{ C: 0.19, Mn: 1.12 }, 52.4, 77.5])
})

test('a certificate in Excel whose elements stand one below the other', () => {
  // Blank limits keep their cells, so the result stays in the fourth column.
  const [certificate] = readMtrSheet([
    ['MERIDIAN FORGE LTD', '', 'MILL TEST CERTIFICATE'],
    ['Certificate No', 'MF-7718', 'Material', 'ASTM A105'],
    ['Heat No', 'Z7718'],
    ['Test', 'Min', 'Max', 'Result'],
    ['C %', '', '0.35', '0.2'],
    ['Mn %', '0.6', '1.05', '0.95'],
    ['P %', '', '0.035', '0.012'],
    ['Yield MPa', '250', '', '288'],
  ])
  const [heat] = certificate!.heats
  // Only "Result" counts: carbon is 0.2, not its maximum 0.35, and the yield is 288 MPa, or 41.8
  // ksi, not the minimum of 250.
  assert.deepEqual(
    [certificate!.certNo, heat!.heat, heat!.chem, heat!.ys],
    ['MF-7718', 'Z7718', { C: 0.2, Mn: 0.95, P: 0.012 }, 41.8],
  )
})
