/*
 * Checks that `inEnglish` leaves headings that are already English as they are, apart from case,
 * using the names in the four import lists and some loose words.
 */
import assert from 'node:assert/strict'
import { test } from 'node:test'
import { inEnglish } from './headings.ts'
import { CONTINUITY_LOG, WELD_LOG, WPQ_LOG, WPS_REGISTER } from './import-fields.ts'

test('no English heading is taken for a word of another language, which may only lack its accents', () => {
  // Names with the word "nr" are left out, so "weld nr" may be changed.
  const known = [WELD_LOG, WPS_REGISTER, WPQ_LOG, CONTINUITY_LOG]
    .flat()
    .flatMap(({ label, synonyms }) => [label, ...synonyms])
    .filter(name => !/\bnr\b/.test(name))
  const others =
    'Root, Hot pass, Fill, Cap, Film, Set, Out, Gap, Rest, Charge, Local, Norm, Total, Tag, Fog, Red, Nom. size'
  for (const heading of [...known, ...others.split(', ')])
    assert.equal(inEnglish(heading).toLowerCase(), heading.toLowerCase())
})
