/*
 * Checks parseWPS from the outside: text goes in and the finished row is compared, so the steps
 * between, such as label order, ranges and record numbers, are tested through their effect on the
 * values. Whole papers are read from text files by `paper`, while short layouts and odd spellings
 * stand inline as strings. Both kinds mostly end in `holds`, which compares just the fields that a
 * case names. One ASME paper is compared in full, together with its `found` marks. The tests share
 * no state and can run in any order.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { test } from 'node:test'
import { parseWPS, type WpsFormResult } from './wps.ts'

/**
 * The path starts from this module's own folder, so the tests do not depend on the directory they
 * are started from. The encoding matters: without 'utf8' readFileSync gives a Buffer, and since
 * parseWPS takes `unknown`, the type checker would not object. A name without a text file throws
 * inside the test that asked for it.
 */
const paper = (name: string) => parseWPS(readFileSync(`${import.meta.dirname}/../fixtures/wps/${name}.txt`, 'utf8'))

/**
 * A field left out of `wanted` is not checked at all, so a case that relies on a value being
 * absent must say so with an empty string. An empty `wanted` would pass for any form.
 */
function holds(form: WpsFormResult, wanted: Partial<WpsFormResult>) {
  // Laying the wanted fields over the form and comparing with the form itself leaves a difference
  // just where a wanted value is not what was read. With `{ number: 'A' }` wanted and 'B' read,
  // the copy holds 'A' and the comparison throws. The copy comes first, so in the failure message
  // the wanted value stands on the actual side and the value read on the expected side.
  assert.deepEqual({ ...form, ...wanted }, form)
}

test('the ASME form with its two blocks side by side', () => {
  const form = paper('asme-qw-482')
  // `found` and `empty` are taken out because they are checked separately below; the rest is the
  // thirteen marks with `code` and `basis`.
  const { found, empty, ...values } = form
  // The comparison is strict and covers the whole row, so a field added to the result of parseWPS
  // must be added here too. It also pins the separators: a bare slash between processes, a comma
  // and a space between F-Numbers and PQRs, and a slash with spaces around it between fillers.
  assert.deepEqual(values, {
    number: 'WPS-1-1-BA-03',
    revision: '2',
    process: 'GTAW/SMAW',
    pNos: '1',
    thkMin: '0.0625',
    thkMax: '0.864',
    diaQual: '',
    fNo: '6, 4',
    positions: 'All',
    pqr: 'PQR-011, PQR-014',
    fillers: 'ER70S-2 / E7018',
    preheat: '50',
    pwht: 'None',
    code: 'ASME IX',
    basis: '',
  })
  // One mark with text in it is enough to make `empty` false.
  assert.equal(empty, false)
  // A mark counts as found when its text is not empty, so `diaQual`, read as '' above, is false.
  // `code` has no entry at all, even though it was read as 'ASME IX': it is not among the marks,
  // and neither it nor `basis` can make a form count as filled.
  assert.deepEqual([found.number, found.diaQual, 'code' in found], [true, false, false])
})

test('an API 1104 pipeline procedure', () => {
  // The diameter keeps its units and wording as text, unlike the thicknesses, which become plain
  // numbers in inches. An empty `pNos` is part of the expectation: nothing on this paper may be
  // taken for a P-Number.
  holds(paper('api-1104'), {
    number: 'PL-07',
    process: 'SMAW',
    pNos: '',
    diaQual: '2.375 in. thru 12.750 in.',
    positions: '5G',
    fillers: 'E6010 / E8010-G',
    code: 'API 1104',
  })
})

test('a metric AWS procedure: units stand with the labels, the form has a revision of its own', () => {
  // The row is in inches and °F whatever the form uses: 5 mm / 25.4 gives 0.1969, 20 mm gives
  // 0.7874, and 65 °C × 1.8 + 32 gives 149. The revision is searched after lines that begin with
  // "Form" or contain "form no" are dropped, so that the mark of the printed form is not taken for
  // that of the procedure.
  holds(paper('aws-d1-1-metric'), {
    number: 'FS-204',
    revision: '1',
    process: 'FCAW',
    pNos: '',
    thkMin: '0.1969',
    thkMax: '0.7874',
    positions: '2G, 3G',
    preheat: '149',
    pwht: 'None',
    code: 'AWS D1.1',
  })
})

test('a Word table, its values below their labels', () => {
  // The PQRs are bare numbers here, so no "PQR" prefix can be relied on to recognise them.
  holds(paper('word-table'), {
    number: 'TX-22-A',
    revision: '0',
    process: 'GTAW/SMAW',
    pNos: '8',
    thkMax: '0.375',
    fNo: '6, 5',
    positions: '1G, 2G & 5G',
    pqr: '41, 42',
    preheat: '50',
  })
})

test('papers of other offices', () => {
  // Each key is the name of a text file, and its fields are those worth pinning for that layout.
  // `thkMax` may be a word, as in 'Unlimited', so it cannot be treated as a number without a
  // check. Positions keep the case of the paper, 'All' or 'ALL'. The blank form names all thirteen
  // marks as empty, which guards against reading a printed label or hint as a value.
  const papers: Record<string, Partial<WpsFormResult>> = {
    'two-columns': {
      number: 'HW 0034-05',
      revision: '2',
      process: 'SMAW',
      pNos: '8',
      thkMin: '0.0625',
      thkMax: '0.5',
      diaQual: '1 in. O.D. and over',
      fNo: '5',
      positions: 'All',
      pqr: '0034-05A',
      fillers: 'E308L-16',
      preheat: '50',
      pwht: 'None',
    },
    'aws-boxes': {
      number: 'HW-231',
      revision: '1',
      process: 'FCAW',
      pNos: '',
      thkMin: '0.125',
      thkMax: 'Unlimited',
      positions: '1G, 2G',
      pqr: '',
      basis: 'Prequalified',
      fillers: 'E71T-1M',
      preheat: '150',
      pwht: 'None',
    },
    'values-below-labels': {
      number: 'HW-C1',
      revision: 'B',
      process: 'SMAW',
      pNos: '1',
      pqr: 'HW-2673',
      thkMin: '0.1969',
      thkMax: '0.748',
      preheat: '257',
      pwht: 'None',
      fillers: 'E7016',
      fNo: '4',
      positions: '1G, 2G, 3G',
    },
    'numbered-lines': {
      number: 'PL-14',
      revision: '3',
      process: 'SMAW',
      pNos: '',
      thkMin: '0.188',
      thkMax: '0.5',
      diaQual: '2.375" through 12.750"',
      pqr: '5501, 5502, 5503, 5504',
      fillers: 'E6010 / E8010-G',
      positions: '5G',
      preheat: '70',
    },
    'without-title': {
      number: '615',
      revision: '2',
      process: 'GTAW',
      pNos: '8',
      thkMin: '0.0625',
      thkMax: '0.436',
      fNo: '6',
      fillers: 'ER316L',
      pqr: '20481',
      preheat: '60',
      pwht: 'None',
      positions: 'All',
    },
    'two-thickness-ranges': {
      number: 'B-0412',
      revision: '4',
      process: 'GTAW/SMAW',
      pNos: '1',
      thkMin: '0.0625',
      thkMax: '2',
      pqr: 'B-PQR-12, B-PQR-13',
      preheat: '50',
      positions: 'ALL',
    },
    'blank-aws': {
      number: '',
      revision: '',
      process: '',
      pNos: '',
      thkMin: '',
      thkMax: '',
      diaQual: '',
      fNo: '',
      positions: '',
      pqr: '',
      fillers: '',
      preheat: '',
      pwht: '',
    },
    'word-rows': {
      number: 'MR-5',
      revision: 'A',
      process: 'SMAW',
      fNo: '3',
      pqr: 'MR-5Q',
      positions: '5G',
      preheat: '200',
    },
    scanned: {
      number: 'HS-14',
      revision: '2',
      process: 'SMAW',
      pNos: '1',
      thkMin: '0.1875',
      thkMax: '1',
      fNo: '4',
      fillers: 'E7018',
      preheat: '60',
      positions: 'All',
    },
    'without-gaps': {
      number: 'HW-12',
      revision: '2',
      process: 'SMAW',
      pNos: '1',
      thkMin: '0.1875',
      thkMax: '0.75',
      pqr: 'HW-12A',
      fNo: '4',
      fillers: 'E7018',
      preheat: '50',
      pwht: 'None',
      positions: 'All',
    },
    'dotted-lines': {
      number: 'C-101',
      revision: '0',
      process: 'SMAW',
      pNos: '1',
      thkMin: '0.125',
      thkMax: '1.5',
      pqr: 'C-101-1',
      fNo: '3, 4',
      fillers: 'E6010 / E7018',
      preheat: '50',
      positions: 'All',
    },
  }
  // The papers run in the order written, and the first mismatch throws, so those after it are not
  // reached in that run.
  for (const [name, wanted] of Object.entries(papers)) holds(paper(name), wanted)
})

test('single lines', () => {
  // Three spaces stand for the gap between two cells and \n for a new line; changing either
  // changes the layout under test. Many cases come in pairs, one that must be read and a near twin
  // that must not. "6G (qualified: all)" gives 'all', because the range behind "qualified" is
  // tried first, while "6G (not qualified: overhead)" stays '6G', since the pattern refuses a
  // "not" before it. "QW-482 and D1.1" gives 'AWS D1.1', because that code is tested before ASME.
  const cases: [string, Partial<WpsFormResult>][] = [
    ['WPS No. HW-CS- WPS-001   Rev: 0', { number: 'HW-CS-WPS-001', revision: '0' }],
    ['WPS #: 5120-TG-\nCS-02 Rev.1', { number: '5120-TG-CS-02', revision: '1' }],
    ['WPS #: 5120-TG-', { number: '' }],
    ['WELDING PROCEDURE SPECIFICATION   No. WPS 12-FC-3', { number: 'WPS 12-FC-3' }],
    ['Doc. No. QA-31   Rev. C\nWPS No. LNG-4   WPS Rev. 0', { number: 'LNG-4', revision: '0' }],
    ['Schweissprozess / Welding process:   141 / 111', { process: 'GTAW/SMAW' }],
    ['Supporting test: PQR P-12', { pqr: 'P-12' }],
    ['Thickness   0.188" min / 0.750" max', { thkMin: '0.188', thkMax: '0.75' }],
    ['Welding Procedure Specification per AWS D1.1', { number: '' }],
    ['WPS No.: C-4\nProcess   GTAW or PAW', { process: 'GTAW/PAW' }],
    ['Transfer Mode (GMAW)\nConsumable insert (GTAW or PAW)', { process: '' }],
    ['P-No.: 5B to P-No.: 5B, 4, or 3', { pNos: '5B, 5B to 4, 5B to 3' }],
    ['Thickness: 0.250" thru 0.625"   Joint Type: Butt', { thkMin: '0.25', thkMax: '0.625' }],
    ['Base Metal: Groove 0.125" (3.2 mm) to 0.500" (12.7 mm)', { thkMin: '0.125', thkMax: '0.5' }],
    ['Maximum thickness qualified: 0.436"', { thkMin: '', thkMax: '0.436' }],
    ['Thickness   Up to 3/4"   Temperature   32 °F', { thkMin: '', thkMax: '' }],
    ['AWS No. (Class): ERCuNi', { fillers: 'ERCuNi' }],
    ['AWS No. (Class): E-309 Nb', { fillers: 'E309Nb' }],
    ['Root Pass: E6010; 4.0 mm\nHot Pass: E8010-G; 4.8 mm', { fillers: 'E6010 / E8010-G' }],
    ['Min. Preheat Temp.   10 Degree Celsius', { preheat: '50' }],
    ['Preheat: 3 layers', { preheat: '' }],
    ['Preheat: 10   Interpass: 250 °C', { preheat: '50' }],
    ['PWHT (QW-407)   First layer   Second layer\nTemperature range   Not required   Not required', { pwht: 'None' }],
    [
      'SMAW WELDING PROCEDURE DATA SHEET HW-DS-4 Rev.0\nPROJECT: North line   REF. WELDING PROCEDURE No.: HW-WPS-166 Rev. 0',
      { number: 'HW-DS-4', revision: '0' },
    ],
    ['Identification #   PQR 231\nRevision   2', { number: 'PQR 231', revision: '2', pqr: '231' }],
    ['P. No.: 1   to P. No.: 8\nF. No.: 2,4', { pNos: '1 to 8', fNo: '2, 4' }],
    ['P.NO 1   F.NO 6', { pNos: '1', fNo: '6' }],
    [
      'Diameter and wall thickness: 2 3/8 in. through 12 3/4 in.; 0.188 in. through 0.750 in.',
      { diaQual: '2 3/8 in. through 12 3/4 in.', thkMin: '0.188', thkMax: '0.75' },
    ],
    ['WPS No.: WPS-101Date: 2021-01-01', { number: 'WPS-101' }],
    ['WELDING PROCEDURE SPECIFICATION (WPS) No. WPS-7', { number: 'WPS-7' }],
    ['Procedure WPS-12A for shop welds', { number: 'WPS-12A' }],
    ['Doc. No.: FD-WPS-1.1-031   Rev: l', { number: 'FD-WPS-1.1-031', revision: '' }],
    ['WPS No.   Rev.   Date\nWPS-14   3   05/02/2021', { number: 'WPS-14', revision: '3' }],
    ['Rev. No.: 2', { revision: '2' }],
    ['Revision Date: 12/05/2021   Rev B', { revision: 'B' }],
    ['Supporting PQR No.(s)   PQR-101, PQR-102 and PQR-103', { pqr: 'PQR-101, PQR-102, PQR-103' }],
    ['Supporting PQR: PQR-7   Date: May 5, 2021', { pqr: 'PQR-7' }],
    ['PQR-101 supports this procedure', { pqr: '' }],
    ['Welding Process(es): GTAW / SMAW   Type(s): Manual', { process: 'GTAW/SMAW' }],
    ['Welding Process: ☒ GTAW ☐ SMAW ☐ FCAW', { process: 'GTAW' }],
    ['BASE METALS (QW-403)\nP-No. 3 Group No. 1 to P-No. 11 Group No. 2', { pNos: '3 to 11' }],
    ['Base metal: SA-335 P11, P-No. 4', { pNos: '4' }],
    ['P-No. / Gr.   5A Gr. 1 to 5A Gr. 1', { pNos: '5A' }],
    ['P-No./Group No.   8/1 to 8/1', { pNos: '8' }],
    ['Base metal: P-No. 8/1 to P-No. 8/1', { pNos: '8' }],
    ['Base metal: SA-335 P11', { pNos: '' }],
    ['Base Metal: Groove 1/8 in. to 1 in.', { thkMin: '0.125', thkMax: '1' }],
    ['Thickness range (groove welds): 3 mm to 25 mm', { thkMin: '0.1181', thkMax: '0.9843' }],
    ['Thickness Range\nGroove: 3 to 25 mm', { thkMin: '0.1181', thkMax: '0.9843' }],
    ['Thickness range: 5 - 20', { thkMin: '', thkMax: '' }],
    ['Base Metal Thickness   Groove : 1.6 ~ 11.08 mm   Fillet : All', { thkMin: '0.063', thkMax: '0.4362' }],
    [
      'Range qualified   From   To   Unit\nMaterial thickness   5.0   20.0   mm\nOutside diameter   25   No limit   mm',
      { thkMin: '0.1969', thkMax: '0.7874', diaQual: '25 mm and over' },
    ],
    ['F-No. GTAW   6   F-No. SMAW   4', { fNo: '6, 4' }],
    // The wire alone is in millimetres.
    ['Thickness range   0.187 to 0.864\nFiller size   2.4 mm', { thkMin: '0.187', thkMax: '0.864' }],
    ['Supporting PQR No.: SP/PQR/12 Rev.0 & SP/PQR/19 Rev.1', { pqr: 'SP/PQR/12, SP/PQR/19' }],
    ['Posición / Position:   Todas / All', { positions: 'All' }],
    ['Preheat Temp. (Min.)   10 ℃', { preheat: '50' }],
    ['Other:   All pipe diameters. Max. pass thickness 1/2".', { diaQual: 'All' }],
    ['Fillet:   All pipe diameters', { diaQual: '' }],
    [
      '용접자세 Position   ALL   관경 Pipe Dia.   All\n예열 Preheat Temp.   10 ℃ min.',
      { positions: 'ALL', diaQual: 'All', preheat: '50' },
    ],
    [
      'DMOS N° : AR-DMOS-17   Révision : B\nQMOS N° : AR-QMOS-9   Positions de soudage   PA, PC\nPréchauffage   ≥ 10 °C',
      { number: 'AR-DMOS-17', revision: 'B', pqr: 'AR-QMOS-9', positions: 'PA, PC', preheat: '50' },
    ],
    [
      'WPS-Nr.: SR-8   WPQR-Nr.   SR-21\nWerkstückdicke (mm)   5 – 24   Schweißposition   PA, PC\nVorwärmtemperatur   min. 20 °C   Wärmenachbehandlung   Keine',
      {
        number: 'SR-8',
        pqr: 'SR-21',
        thkMin: '0.1969',
        thkMax: '0.9449',
        positions: 'PA, PC',
        preheat: '68',
        pwht: 'None',
      },
    ],
    [
      'EPS Nº: CSA-15   Revisão: 2\nRQPS Nº   CSA-11   Faixa de espessura   4,8 a 25,4 mm\nDiâmetro   Todos   Posição de soldagem   Todas',
      {
        number: 'CSA-15',
        revision: '2',
        pqr: 'CSA-11',
        thkMin: '0.189',
        thkMax: '1',
        diaQual: 'All',
        positions: 'All',
      },
    ],
    [
      'Variable   Min.   Max.\nPreheat   50\nInterpass      350\nThickness   0.188   0.75',
      { preheat: '50', thkMin: '0.188', thkMax: '0.75' },
    ],
    ['Thickness   Min.   Max.\nF-No.   6\nAWS class   ER70S-2   E7018', { fillers: 'ER70S-2 / E7018' }],
    // The units stand beside the names, and have no heading.
    [
      'General   Min.   Max.\nQualified thickness   mm   3   22\nQualified diameter   mm   57   -\nPreheat   °C   5',
      { thkMin: '0.1181', thkMax: '0.8661', diaQual: '57 mm and over', preheat: '41' },
    ],
    [
      'WPS No. ......TC-8......   Rev. ..0..   P-No. ..8.. to P-No. ..8..',
      { number: 'TC-8', revision: '0', pNos: '8' },
    ],
    ['Material   API 5L X52   Qualified by   CL-PQR-12', { pqr: 'CL-PQR-12' }],
    ['Process   GTAW + SMAW\nF. No.   GTAW: 6, SMAW: 4', { fNo: '6, 4' }],
    ['FILLER METALS (QW-404)   POSITIONS (QW-405)\nSFA Spec.   5.9   Groove   All', { positions: 'All' }],
    ['Process (root)   GTAW   Process (fill and cap)   SMAW', { process: 'GTAW/SMAW' }],
    ['Revision   1 Date 08/02/2022 By T. Orr', { revision: '1' }],
    ['Position   6G (qualified: all)', { positions: 'all' }],
    ['Position   6G (not qualified: overhead)', { positions: '6G' }],
    ['Deposited thickness: Groove 0.1 - 0.5 in.', { thkMin: '', thkMax: '' }],
    ['F-No.   6   3', { fNo: '6, 3' }],
    ['Filler metal F-No. 6 and 4', { fNo: '6, 4' }],
    ['F-No.: 6   A-No.: 1', { fNo: '6' }],
    ['F-No.   6   Position: 6G', { fNo: '6', positions: '6G' }],
    ['Position of Groove: F, H   Fillet: All', { positions: 'F, H' }],
    ['Root: F-No. 6. Preheat °F: 50', { fNo: '6' }],
    ['Position(s) of Groove: 6G   Welding Progression: Uphill', { positions: '6G' }],
    ['Position(s) of Groove:\nWelding Progression: Up', { positions: '' }],
    ['Preheat Temp. Min.:  10°C', { preheat: '50' }],
    ['Preheat Temp., Min.:  Per Table 5.8', { preheat: '' }],
    ['PWHT: N/A', { pwht: 'None' }],
    ['POSTWELD HEAT TREATMENT (QW-407)   GAS (QW-408)', { pwht: '' }],
    ['QW-482 and D1.1', { code: 'AWS D1.1' }],
  ]
  // Fields that a case does not name may hold anything, so a line can yield more than its row here
  // shows.
  for (const [text, wanted] of cases) holds(parseWPS(text), wanted)
  // Text that is empty, null or about something else must give an empty result and not throw, so a
  // caller can pass what it has and look at `empty`.
  for (const text of ['', null, 'Lunch menu']) assert.equal(parseWPS(text).empty, true)
})

test('a European form tells the P-No by its steel', () => {
  // The lines of the template start at the left margin on purpose: indentation would become part
  // of the text that is parsed. Just the line on the metal changes between the calls, so a
  // different `pNos` can come from nothing else.
  const form = (metal: string) =>
    parseWPS(`Schweißanweisung nach DIN EN ISO 15609-1
WPS-Nr.: WPS-004
Schweißprozess: 141
${metal}
Werkstückdicke [mm]: 3,0 bis 7,2`)
  // Where a steel and its group stand together, the steel is kept and "Gruppe 1.1" is left out.
  assert.equal(form('Grundwerkstoff: P265GH / Gruppe 1.1').pNos, 'P265GH')
  // With no steel named, the group takes its place, and it keeps its decimal: '8.1' is not cut to
  // '8', unlike "8/1" in the single lines, where the part behind the slash is dropped.
  assert.equal(form('Werkstoffgruppe: 8.1').pNos, '8.1')
})
