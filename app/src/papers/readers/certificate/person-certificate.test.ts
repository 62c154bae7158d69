/*
 * Checks parseCert from the text of a paper to the values it hands back, so type, signers, dates,
 * translation and name are tested together and not helper by helper. Short cards stand in the
 * tests, longer ones come from the certificate fixtures. In the tables of cases the text is given
 * as the assertion's message, so a failure shows which card was misread. Dates are expected as
 * year-month-day, and a value that was not read as an empty string.
 */
import assert from 'node:assert/strict'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { test } from 'node:test'
import { parseCert } from './person-certificate.ts'

const fixture = (name: string) => readFileSync(join(import.meta.dirname, '../fixtures/certificate', name), 'utf8')

test('an NDE certificate tells of its holder, not of the Level III who signed it', () => {
  // Taking out the marks leaves just the six values, so the comparison below also fails when
  // parseCert gains or loses a field.
  const { found, empty, ...values } = parseCert(fixture('ndt-level-two.txt'))
  assert.deepEqual(values, {
    type: 'NDE Level II',
    level: 'MT, PT',
    number: 'CI-2024/0417',
    issued: '2024-04-12',
    expires: '2029-04-12',
    name: 'Marek Dunmore',
  })
  assert.deepEqual([Object.values(found).every(mark => mark), empty], [true, false])
})

test('a card without labels, and one with a table of methods', () => {
  // The number has no label here: numberOf finds nothing, and the fallback for welding inspectors
  // takes a run of exactly eight digits. The first line has three words in capitals, which is one
  // too many for a name.
  const inspector = parseCert(
    'AMERICAN WELDING SOCIETY\nCertified Welding Inspector\nANDRE DUPONT\n18041221   Exp. 04/01/2027',
  )
  const { type, number, name, expires } = inspector
  assert.deepEqual([type, number, name, expires], ['CWI', '18041221', 'ANDRE DUPONT', '2027-04-01'])
  // Two rows give two expiry dates, and the earlier one, of UT in 2027, counts for the card. The
  // methods come in the order of METHODS, so UT stands before RT although its row is second.
  const technician = parseCert(
    'NDT CERTIFICATE SNT-TC-1A\nName   Sam Thorne   No.   118\nMethod   Level   Certified   Expiry Date\nRT   II   10-May-2023   09-May-2028\nUT   II   10-May-2022   09-May-2027',
  )
  assert.deepEqual([technician.name, technician.level, technician.expires], ['Sam Thorne', 'UT, RT', '2027-05-09'])
})

test('a value that stands elsewhere on the card is left out and marked', () => {
  const card = parseCert(fixture('senior-inspector-card.txt'))
  assert.deepEqual([card.type, card.name, card.expires], ['SCWI', 'Oskar T. Lindqvist', '2028-03-01'])
  // An empty value goes with a false mark, so the caller can tell that it was not read.
  assert.deepEqual([card.number, card.found.number, card.issued, card.found.issued], ['', false, '', false])

  const api = parseCert(fixture('api-inspector.txt'))
  assert.deepEqual([api.type, api.name, api.number], ['API 570', 'José Caldera', '61544'])
  assert.deepEqual([api.issued, api.expires], ['2024-03-31', '2027-03-31'])
})

test('certificates run for whole years, which tells their dates apart', () => {
  // In the first period the month-first reading runs from 6 December to 6 November, which is no
  // whole year; day first, 12 June to 11 June is. In the second both readings make whole years, so
  // month first stays. In the third the original date must not count as the date of issue.
  const periods: [string, string, string][] = [
    ['Valid from 12/06/2023   Valid until 11/06/2028', '2023-06-12', '2028-06-11'],
    ['Certification date: 03/01/2024   Expiration date: 03/01/2027', '2024-03-01', '2027-03-01'],
    ['Original Certification Date: 06/30/2019\nCurrent Certification Date: 06/30/2025', '2025-06-30', ''],
  ]
  for (const [text, issued, expires] of periods) {
    const card = parseCert(`API 570\n${text}`)
    assert.deepEqual([card.issued, card.expires], [issued, expires], text)
  }
})

test('the type and its level', () => {
  // A coating inspector's level stays a plain 2, while an NDE level is matched as a Roman numeral.
  // Inspectors are looked for before NDE, so API 1169 wins over the SNT-TC-1A beside it. A method
  // without a level, as in the course attended, gives no type.
  const cases: [string, string, string][] = [
    ['AMPP Coating Inspector Program, Level 2', 'NACE/AMPP CIP', '2'],
    ['ASNT\nLevel II  ultrasonic, magnetic particle\nLevel III Examiner', 'NDE Level II', 'UT, MT'],
    ['ASNT\nMethod   Level   Issued\nUT   II   2024-01-15\nPT   I   2023-03-02', 'NDE Level II', 'UT'],
    ['CERTlFIED WELDlNG lNSPECTOR', 'CWI', ''],
    ['EN ISO 9712   Method   Level\n                RT       III', 'NDE Level III', 'RT'],
    ['American Concrete Institute, Field Testing Technician Level 1', 'ACI', ''],
    ['API 1169 and SNT-TC-1A Level II, RT', 'API 1169', ''],
    ['Ultrasonic testing course attended', '', ''],
    ['Transportation Worker Identification Credential', 'TWIC', ''],
  ]
  for (const [text, type, level] of cases) {
    const card = parseCert(text)
    assert.deepEqual([card.type, card.level], [type, level], text)
  }
  // The underscore has to become a space before CWI counts as a word. The digits of the file's
  // name are not taken as a number, and `empty` looks at the card's text alone.
  const scan = parseCert(null, 'CWI_12345.pdf')
  assert.deepEqual([scan.type, scan.number, scan.empty], ['CWI', '', true])
})

test('a German certificate', () => {
  // Read day first, 12 May 2024 to 11 May 2029 makes five whole years. The surname before the
  // comma moves behind the first name, and level 2 becomes II.
  const { type, level, number, issued, expires, name } =
    parseCert(`Zertifikat über die Qualifizierung in der zerstörungsfreien Prüfung
nach DIN EN ISO 9712
Name: Schäfer, Jörg
Zertifikat-Nr.: ZP-123-456
Verfahren: RT, PT   Stufe: 2
Ausstellungsdatum: 12.05.2024
Gültig bis: 11.05.2029`)
  assert.deepEqual([type, level, number, name], ['NDE Level II', 'RT, PT', 'ZP-123-456', 'Jörg Schäfer'])
  assert.deepEqual([issued, expires], ['2024-05-12', '2029-05-11'])
})

test('a Spanish card', () => {
  // The card says PT, MT, but the result follows the order of METHODS.
  const { type, level, number, issued, expires, name } = parseCert(`CERTIFICADO SNT-TC-1A
Certificado No.: END-221
Nombre: Carlos Ruiz
Nivel II en PT, MT
Fecha de emisión: 14/03/2024
Válido hasta: 13/03/2027`)
  assert.deepEqual([type, level, number, name], ['NDE Level II', 'MT, PT', 'END-221', 'Carlos Ruiz'])
  assert.deepEqual([issued, expires], ['2024-03-14', '2027-03-13'])
})

test('a name that means something in another language stays', () => {
  // The bare line is kept by the guard in cardInEnglish. The two labelled forms are no names
  // alone, so they go through the translator and must come out unchanged.
  for (const name of ['Maria Corona', 'MARK ROHR'])
    for (const line of [name, `Name: ${name}`, `Name   ${name}`])
      assert.equal(parseCert(`Certified Welding Inspector\n${line}\nExpires 03/14/2027`).name, name, line)
})
