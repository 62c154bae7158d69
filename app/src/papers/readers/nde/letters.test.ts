// Reports in running text: letters, daily summaries and lists below a heading.
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { printed } from '../testing/printed-page.ts'
import { parseNDEReport } from './report.ts'

/** The results of the welds of drawing ISO-101, by their numbers */
function resultsIn(text: string, ...numbers: string[]): Record<string, string> {
  // The number serves as the id too, so the weldId of a row reads as the number that the test
  // gave.
  const known = numbers.map(weldNo => ({ id: weldNo, drawing: 'ISO-101', weldNo }))
  const { rows } = parseNDEReport(text, known, printed(text))
  // A row without a method has the bare number as its key. Of two rows with the same weld and
  // method the later one would win.
  return Object.fromEntries(
    rows.map(({ weldId, method, result }) => [[weldId, method].filter(Boolean).join(' '), result]),
  )
}

test('a letter accepts its welds with exceptions', () => {
  const letter = `Ultrasonic examination of ISO-101

We examined welds W-1 to W-6 on ISO-101 on 4 May 2026. All welds were found acceptable with the
following exceptions:
W-3: lack of fusion, 14 mm, not acceptable. It will have to be repaired.
W-5 could not be scanned.`
  // W-7 is in the log but outside "W-1 to W-6", so a row for it would fail the comparison. W-5 has
  // a row, with an empty result: it was named but not scanned.
  assert.deepEqual(resultsIn(letter, 'W-1', 'W-2', 'W-3', 'W-4', 'W-5', 'W-6', 'W-7'), {
    'W-1': 'Accept',
    'W-2': 'Accept',
    'W-3': 'Reject',
    'W-4': 'Accept',
    'W-5': '',
    'W-6': 'Accept',
  })
})

test('lists stand below what they say of their welds', () => {
  const lists = `Radiographic report   ISO-101

A) ACCEPTED JOINTS
W-1, W-2, W-4
B) JOINTS FOR REPAIR
W-3
C) RE-SHOOT
W-5`
  // W-6 stands in no list and must get no row, while W-5, to be shot again, keeps one without a
  // result.
  assert.deepEqual(resultsIn(lists, 'W-1', 'W-2', 'W-3', 'W-4', 'W-5', 'W-6'), {
    'W-1': 'Accept',
    'W-2': 'Accept',
    'W-3': 'Reject',
    'W-4': 'Accept',
    'W-5': '',
  })
})

test('a reject stands until the text tells of the repair and of another examination', () => {
  const saying = (...said: string[]) => resultsIn(`Penetrant examination, ISO-101\n\n${said.join('\n')}`, '12', '13')
  const rejected = 'Weld 12: crack 8 mm, rejected. Weld 13: no indications, accepted.'
  // The second text has "repaired" and "acceptable" too, but as work still to be done, so the
  // reject stands. Weld 13 stays accepted in each case.
  const others: [string, string][] = [
    ['The other results of the day are acceptable.', 'Reject'],
    ['Weld 12 to be ground out, repaired and examined again until acceptable.', 'Reject'],
    ['Weld 12 was ground out, rewelded and re-examined the same day: acceptable.', 'Repaired - Accept'],
  ]
  for (const [said, expected] of others)
    assert.deepEqual(saying(rejected, said), { '12': expected, '13': 'Accept' }, said)
})

test('a message tells of each weld behind its number, whatever words it uses', () => {
  const cases: [string, Record<string, string>][] = [
    ['Today on ISO-101:\n\n#12 – UT OK\n#13 – UT not OK, slag 9 mm', { '12': 'Accept', '13': 'Reject' }],
    ['Radiography of ISO-101.\n\nWeld 12: APTO\nWeld 13: NO APTO', { '12': 'Accept', '13': 'Reject' }],
    // The block and the standard are fine, and nobody says a word of the welds.
    [
      'Magnetic particle test of welds 12 and 13, ISO-101.\n\nLifting test acceptable. Acceptance to B31.3.',
      { '12': '', '13': '' },
    ],
  ]
  for (const [text, expected] of cases) {
    // 14 is in the log but in none of the texts, so it must not turn up among the results.
    const found = resultsIn(text, '12', '13', '14')
    // Cuts the method off the key, "12 UT" to "12", as the cases tell results by number alone.
    const results = Object.entries(found).map(([weld, result]) => [weld.split(' ')[0], result])
    assert.deepEqual(Object.fromEntries(results), expected, text)
  }
})
