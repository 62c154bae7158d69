/*
 * Checks translations made with the lists of all languages, and then the lists themselves. The
 * first tests run whole texts through translator(), where spelling, subject and neighbouring names
 * decide the result. The last two go through LANGUAGES, so a new language is checked as soon as it
 * is listed there.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { inPlainLetters, phrasesOf } from './dictionary.ts'
import { translator } from './in-english.ts'
import type { Words } from './language.ts'
import { LANGUAGES } from './languages.ts'

test('papers of other countries are put into English, however they write a word', () => {
  const cases: [string, string][] = [
    // Accents, capitals and articles make no difference.
    ['FECHA DE LA SOLDADURA', 'weld date'],
    ['Dureté', 'hardness'],
    ['Schweissnaht / Schweißnaht', 'weld / weld'],
    ['Pruefdatum, Prüfdatum', 'test date, test date'],
    // Every word for a number, glued to its noun or not.
    ['Nr spoiny, numer spoiny, № стыка, č. svaru', 'weld no, weld no, weld no, weld no'],
    ['Nahtnr. 5, Naht-Nr. 5, Schweißnahtnummer 5', 'weld no 5, weld no 5, weld no 5'],
    // The longest counts.
    ['Soldadura, fecha de soldadura, soldador', 'weld, weld date, welder'],
    ['Procédé(s) de soudage', 'welding process'],
    // Long German words are parted.
    ['Ultraschallprüfbericht', 'ultrasonic report no'],
    ['Fertigungszeichnung', 'Fertigungs drawing no'],
    // Other words, English ones and codes stay, with their accents.
    ['José Peña   Weld NR-12   AR-DMOS-017   DMOS', 'José Peña   Weld NR-12   AR-DMOS-017   WPS'],
    ['Test plan No.   PV No.   Plan n° 5', 'Test plan No.   PV No.   drawing no 5'],
  ]
  // One translator serves all cases: its dictionary is built at the first text and kept for the
  // others.
  const inEnglish = translator('fields')
  for (const [written, english] of cases) assert.equal(inEnglish(written), english)
})

test('a word means what the paper is about, and a surname nothing', () => {
  assert.equal(translator('fields')('Befund'), 'result')
  // `reports` comes first, so its meaning wins over that of `fields` for the same word.
  assert.equal(translator('reports', 'fields')('Befund'), 'indication')
  const ofForm = translator('forms', 'fields')
  // The first "Montante" stays because a capitalised word stands right before it; the second has a
  // small initial and follows a colon, so it is an answer.
  assert.equal(
    ofForm('Soudeur: Fabien Montante   Progression: montante'),
    'welder: Fabien Montante   Progression: uphill',
  )
  // The initial "L." hides "Maria" from the surname check, so here the label "welder name" and the
  // blanks after it show that a name follows. The last two words have neither a label nor a first
  // name before them.
  assert.equal(
    ofForm('Nombre del soldador   Maria L. Corona   Schweißer: Mark Rohr   Corona   Rohr'),
    'welder name   Maria L. Corona   welder: Mark Rohr   cap   pipe',
  )
})

// Of two equal phrases the dictionary would find the first, and the other meaning would be lost
// without notice. Different lists may disagree, since the order of subjects settles that. `months`
// is taken out because it is a string, not a list of words.
test('a list gives each word one meaning', () => {
  for (const { months, ...lists } of LANGUAGES) {
    for (const words of Object.values<Words>(lists)) {
      const meanings = Map.groupBy(phrasesOf(words, false), ({ phrase }) => phrase.toLowerCase())
      for (const [phrase, all] of meanings) assert.equal(new Set(all.map(({ english }) => english)).size, 1, phrase)
    }
  }
})

// months.ts keeps one number for each plain name, so a later language would overwrite an earlier
// one. "mai" may be both Norwegian and Romanian, as it is the fifth in both.
test('the name of a month is that of one month in all languages', () => {
  const names = LANGUAGES.flatMap(({ months = '' }) =>
    months.split(', ').flatMap((all, month) => all.split(' ').map(name => ({ name: inPlainLetters(name), month }))),
  )
  // A language without months adds one empty name, which is passed over.
  for (const [name, all] of Map.groupBy(names, ({ name }) => name))
    if (name) assert.equal(new Set(all.map(({ month }) => month)).size, 1, name)
})
