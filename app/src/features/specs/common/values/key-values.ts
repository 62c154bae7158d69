// The figures and names that the quality program can take over from a specification.
import type { KeyValues } from '../records.ts'
import type { Passage } from '../requirements.ts'
import type { Paragraph } from '../text/blocks.ts'
import { isHoldPoint } from '../text/points.ts'
import { certificatesIn, certificationsOf } from './certifications.ts'
import { codesNamed } from './codes-named.ts'
import { exemptions } from './nde-exemptions.ts'
import { extentsOf } from './nde-extents.ts'
import { noticesIn, noticesOf } from './notices.ts'
import { isExtent } from './percentages.ts'
import { readSingleValues, setsSingleValue } from './single-values.ts'

/**
 * Codes are read from the paragraphs, everything else from the passages. Entries keep document
 * order, which decides whose clause and page survive where duplicates are dropped.
 */
export function keyValues(paragraphs: readonly Paragraph[], passages: readonly Passage[]): KeyValues {
  // Only examination extents, exemptions and single values leave out the other trades.
  // Certificates, notices and hold points use all passages, so a coating inspector's certificate
  // under "PAINTING" still counts.
  const ofPiping = passages.filter(({ req }) => !req.ofOtherTrade)
  const values: KeyValues = {
    codes: codesNamed(paragraphs),
    nde: ofPiping.flatMap(extentsOf),
    ndeExcl: exemptions(ofPiping),
    certs: firstOf(passages.flatMap(certificationsOf), ({ role, cert }) => `${role}|${cert}`),
    notices: passages.flatMap(noticesOf),
    holdPoints: passages
      .map(({ req }) => req)
      .filter(req => isHoldPoint(req) && !/^hold point:/i.test(req.text))
      .map(({ clause, page, text }) => ({ clause, page, text })),
    hydro: {},
    at: {},
    said: {},
  }
  // Fills `values` in place, as its result is not used; so it has to run before the return.
  readSingleValues(
    values,
    ofPiping.map(({ req }) => req),
  )
  return values
}

/**
 * Sees the bare sentence without its headings: "tests by personnel of level II" yields no
 * certificate here, though `certificationsOf` finds one under an NDE title.
 */
export const setsValue = (sentence: string): boolean =>
  isExtent(sentence) ||
  certificatesIn(sentence).length > 0 ||
  setsSingleValue(sentence) ||
  noticesIn(sentence).length > 0

/**
 * "NDE Level II" asked of the same role in clauses 5.1 and 7.2 leaves one entry, that of 5.1.
 */
function firstOf<Entry>(entries: readonly Entry[], keyOf: (entry: Entry) => string): Entry[] {
  const first = new Map<string, Entry>()
  for (const entry of entries) if (!first.has(keyOf(entry))) first.set(keyOf(entry), entry)
  return Array.from(first.values())
}
