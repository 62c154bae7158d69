/*
 * Feeds small certificate headers, written as plain text, to one reader and checks single fields
 * of what it returns. A line break in the text starts a new printed line, and wide gaps set words
 * apart as columns, so a value can stand beside its label or below it. Many texts hold a decoy as
 * well: another number, date or company that must not be taken. The later tests cover size,
 * product form and spec, where words elsewhere on the paper can mislead or a grade stands apart
 * from its standard.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { headerOf } from './header.ts'

// The day order is judged from the whole paper: 03/05/2024 is March 5 by itself, but May 3 once
// the strength is in MPa. A date right after an order number is passed over, as in "P.O. 4102 Dt.
// 21/08/2021". If no better date turns up, as with "PO#: W-8812 Date: 03/05/2024", a last attempt
// accepts it because of its "Date:" label.
test('the number, order, date and maker of a certificate', () => {
  // Field, text, expected value. The spaces inside a text are part of the case: in "Customer
  // reference   Our reference" they decide which of the two numbers below belongs to the customer.
  // An empty expectation means that nothing may be guessed, as for "Ship order   44718" or a
  // "Mill:" with no name after it. A contract number counts as the order only where no order
  // number is given.
  const cases: [keyof ReturnType<typeof headerOf>, string, string][] = [
    ['certNo', 'Certificate No.: N/A\nMTR No. C-881.', 'C-881'],
    ['certNo', 'Certificate No.   Date\nTest report number 4471', '4471'],
    ['certNo', 'Certificate No. / Zeugnis-Nr.: 2024-118', '2024-118'],
    ['certNo', 'Zeugnis-Nr. / Certificate No.   A03    0004711/24', '0004711/24'],
    ['certNo', 'Świadectwo odbioru 3.1 nr 123/26', '123/26'],
    ['certNo', 'Nr atestu: 55/2026', '55/2026'],
    ['certNo', 'ABS Cert. no. 33-11180\nCertificate No.   Date of issue\n482113            08/13/2023', '482113'],
    ['certNo', 'ISO 9001 Certificate No. QS-1\nTest Certificate : HR/18-19/07', 'HR/18-19/07'],
    ['certNo', 'CERTIFICATE OF TEST   NO. T-4410', 'T-4410'],
    ['certNo', 'lnspection Certiflcate N0. GV-90417', 'GV-90417'],
    ['certNo', 'MATERIAL TEST REPORT MTR-55A\nNo. of pieces 4', 'MTR-55A'],
    ['certNo', 'Inspection certificate EN 10204\nNo. A/26-3317', 'A/26-3317'],
    ['certNo', 'MILL CERTIFICATE EN 10204 3.1\nN° 1893/26 Data / Date 11/03/2026', '1893/26'],
    ['certNo', 'Certificate: EN 10204 3.1\nCertificat n° / Certificate no.   CR 25/118', 'CR 25/118'],
    ['certNo', 'Certified Test Report GVF 25-0418', 'GVF 25-0418'],
    ['certNo', 'Číslo / No.: 25/5518 Datum / Date: 9.10.2025', '25/5518'],
    ['certNo', 'API Spec Q1 Certificate No. Q1-0000\nCertificate No. LP-0044718', 'LP-0044718'],
    ['certNo', 'Certificado Nº: 0417/25   Pedido Nº: PC-2025-88', '0417/25'],
    ['certNo', 'Nº Certificado   25/04471   Fecha   26/05/2025', '25/04471'],
    ['poNo', 'Certificado Nº: 0417/25   Pedido Nº: PC-2025-88', 'PC-2025-88'],
    [
      'certNo',
      'INSPECTION CERTIFICATE   Nº / No.     Fecha / Date\n                         C2511-0087   11/11/2025',
      'C2511-0087',
    ],
    ['certNo', 'Certificat N° / Certificate No.   25 1187', '25 1187'],
    ['certNo', 'MILL TEST REPORT 25-33871', '25-33871'],
    ['poNo', 'Zamówienie / Order   ZK-7718/25', 'ZK-7718/25'],
    ['poNo', 'Nr zamówienia: 118/M/25', '118/M/25'],
    ['poNo', 'Kundenbestellung: BE-7712', 'BE-7712'],
    ['poNo', 'Purchase Order: PO 4102', '4102'],
    ['poNo', 'P.O. Box 118   Customer: Orion Valve P.O. 40418', '40418'],
    ['poNo', 'P/O NO : MOD7-P-0092', 'MOD7-P-0092'],
    ['poNo', 'Customer   Alpha Fab   P.O.   PFG-PO-1182', 'PFG-PO-1182'],
    ['poNo', 'Customer reference   Our reference\nD-88120-2            ORD 481-20917', 'D-88120-2'],
    ['poNo', "Customer's order number: 4500771", '4500771'],
    ['poNo', 'PO NBR   Our order no.\n4102     118-22', '4102'],
    ['poNo', 'Sales Order No. 8871\nCust. P.O. No: HA-77', 'HA-77'],
    ['poNo', 'Ship order   44718', ''],
    ['poNo', 'Contract No. K-12', 'K-12'],
    ['poNo', 'Contract No.: K-12\nOrder No.: 4711', '4711'],
    ['date', 'Date: 03/05/2024', '2024-03-05'],
    ['date', 'Date: 13/05/2024', '2024-05-13'],
    ['date', 'DATE SHIPPED: 04/12/21\nReport Date: 03/05/21', '2021-03-05'],
    ['date', 'Date of manufacture 2024-01-05\nDate   Page\n2024-03-05   1', '2024-03-05'],
    ['date', 'P.O. 4102 Dt. 21/08/2021\nDate: 05/09/2021', '2021-09-05'],
    ['date', 'Datum: 05/03/2024', '2024-03-05'],
    ['date', 'Abnahmeprüfzeugnis 3.1   Nr. 90-118820 vom 08.07.2025', '2025-07-08'],
    ['date', 'MTC No: VST/0917 Date: 04/07/2025\nPO No. & Date: 417 dt. 18/06/2025', '2025-07-04'],
    ['date', 'Test certificate BS EN 10204 3.1\nDate 12/02/2025', '2025-02-12'],
    ['date', 'TARNWOOD FOUNDRY\nApril 22, 2025', '2025-04-22'],
    ['date', 'N° TV 25-1182 du 14/10/2025', '2025-10-14'],
    ['date', 'DATE : 2026. 02. 09', '2026-02-09'],
    ['date', 'DATE OF ISSUE : SEP.30.2025', '2025-09-30'],
    ['date', 'Data wystawienia: 5.10.2026', '2026-10-05'],
    ['date', 'PO#: W-8812 Date: 03/05/2024', '2024-03-05'],
    ['date', 'Date: 03/05/2024\nYield 355 MPa', '2024-05-03'],
    ['date', 'Data / Date   09/04/2025\nYield 386 MPa   Impact 88-91-96', '2025-04-09'],
    ['date', 'Date: 2024-13-05\nIssue date 5-Mar-2024', '2024-03-05'],
    ['manufacturer', 'Certificate No.: C-881   Manufacturer: Nordhavel Tubular', 'Nordhavel Tubular'],
    ['manufacturer', 'Mill:    PO No: 4102', ''],
    ['manufacturer', 'TARNWOOD STEEL CORP   Page 1\nCustomer: Caldren Pipe Inc', 'TARNWOOD STEEL CORP'],
    ['manufacturer', 'TARNWOOD STEEL CO., LTD.\nKESTREL WORKS', 'TARNWOOD STEEL CO., LTD., KESTREL WORKS'],
    ['manufacturer', 'Seamless hot-rolled steel pipes\nTarnwood Forged Products', 'Tarnwood Forged Products'],
    ['manufacturer', 'WYTWÓRNIA BRZEZINA Sp. z o.o.   ul. Hutnicza 12', 'WYTWÓRNIA BRZEZINA Sp. z o.o.'],
    ['manufacturer', 'Quantity KG   Heat treated AS\nTarnwood Forge', 'Tarnwood Forge'],
    ['manufacturer', 'BORSAN BORU SANAYI A.S.', 'BORSAN BORU SANAYI A.S.'],
    [
      'manufacturer',
      'Sold to Caldren Pipe Inc\nMILL TEST\nEastmere Forge LLC - Mill Test Report',
      'Eastmere Forge LLC',
    ],
  ]
  // Only the named field is compared, so a row says nothing about the others. The message carries
  // field and text, since all rows share this one assertion.
  for (const [field, text, expected] of cases) assert.equal(headerOf(text)[field], expected, `${field} of ${text}`)
})

// The 2" here is the length on which elongation is measured, and 10x7.5x55 mm is an impact
// specimen. Read as a product, they would give a false size; 114.30 mm is the real one, nominal 4.
test('the size of a test piece is none of the product', () => {
  assert.equal(headerOf('Dimension: 114.30 x 3.05 mm\nRp0.2   Rm    A   2"').size, '4')
  assert.equal(headerOf('IMPACT SAMPLE SIZE: 10x7.5x55 mm').size, '')
  assert.equal(headerOf('Y.S.   T.S.   El.   Red. of\n0.2%      2"   area').size, '')
})

// "TEES" in the company's name is also the word for a fitting, so the form has to come from the
// line about the product.
test('the product of a maker whose name sounds like another one', () => {
  assert.equal(headerOf('TEES VALLEY TUBES LIMITED\n6" NB Sch 40 seamless pipe to ASTM A106 Gr B').form, 'Pipe')
})

// The two standards are written differently: BS 4449 stays without its grade, while for IS 2062
// the grade alone is the spec, with "E250 BR" closed up.
test('rebar and plate by their national standards', () => {
  assert.equal(headerOf('Specification: BS 4449 Grade B500B').spec, 'BS 4449')
  assert.equal(headerOf('Material: IS 2062 E250 BR').spec, 'E250BR')
})

// A bare "A106" is completed by trying the grade behind it, first as "A106 B", then as "A106 GR
// B", and keeping what reads as a full spec. The S of "Type: S" is dropped beforehand, so A53
// stays bare. In "A106/A53/API 5L GR B" the one grade serves all three.
test('a grade that stands apart from its standard belongs to it', () => {
  assert.equal(headerOf('Standard: ASTM A312/A312M-22   Grade: TP316L').spec, 'A312 TP316L')
  assert.equal(headerOf('Standard: ASTM A106   Grade: B').spec, 'A106 Gr B')
  assert.equal(headerOf('Standard: ASTM A420/ASME B16.9   Material: WPL6').spec, 'A420 WPL6')
  assert.equal(headerOf('Standard: ASTM A182-23   Material: F304/F304L').spec, 'A182 F304/F304L')
  assert.equal(headerOf('Spec: ASTM A53 Type: S').spec, 'A53')
  assert.equal(headerOf('Material: SMLS A106/A53/API 5L GR B').spec, 'A106 Gr B / A53 Gr B / API 5L B')
  assert.equal(
    headerOf('Standard: API 5L 46th Ed. PSL2\nX52M   Size: 406.4 x 9.53 mm\nB) Product Analysis').spec,
    'API 5L X52M PSL2',
  )
  // Both cells hold two values, and each standard takes the grade that suits it: A106 the B, API
  // 5L the X42. Line pipe is appended after the other specs, which is why it comes second here
  // although it is printed first.
  const columns = 'Specification                   Grade     Heat\nAPI 5L 46 ED PSL1 / ASTM A106   X42 / B   1834402'
  assert.equal(headerOf(columns).spec, 'A106 Gr B / API 5L X42 PSL1')
  assert.equal(headerOf('Classification: ER70S-6\nSpecification: AWS A5.18').spec, 'ER70S-6')
})
