// Reports of other countries in the words that all others use, so that one reader does for all of them.
import { translator } from '../../../trade/languages/in-english.ts'
import { resultInEnglish } from '../../../trade/result-words.ts'
import type { LayoutLine, PageLayout } from '../document.ts'
import { cellsOf } from '../layout-tables.ts'
import { withSigns } from '../sheets/headings.ts'

const inEnglish = translator('reports', 'titles', 'fields', 'results')
export const wordsInEnglish = (written: string): string => resultInEnglish(inEnglish(written)).replace(TWICE, '$1')

export const headingInEnglish = (written: string): string => {
  // Turned upright, "ACC" has become "A C C". "God-kjent" is too long for its column.
  const isTurned = /^(?:\p{Lu} )+\p{Lu}$/u.test(written)
  // "Film (A = accept, R = reject)" explains what stands below it.
  // "溶接 番号" stood on two lines.
  const heading = isTurned
    ? written.replaceAll(' ', '')
    : written.replace(/ ?\([^()]*=[^()]*\)/g, '').replace(/(?<=\p{Script=Han}) (?=\p{Script=Han})/gu, '')
  const whole = heading.replace(/(?<=\p{L}{2})- ?(?=\p{Ll}{2})|(?<=\p{Lu}{3})- ?(?=\p{Lu}{3})/gu, '')
  const isWrapped = whole !== heading && (wordsInEnglish(whole) !== whole || HEADINGS.test(whole))
  // "Hat / Line"
  const english = wordsInEnglish(isWrapped ? whole : heading).replace(
    /^(?!weld|wld|joint|jt|seam)[\p{L} ]{2,20} ?\/ ?(?=(?:line|drawing|iso\w*)$)/iu,
    '',
  )
  // "Accept مقبول"
  return withSigns(/\p{Script=Latin}/u.test(english) ? english.replace(OTHER_SCRIPTS, ' ').trim() : english)
}

/** English ones that may wrap in a narrow column, "Assess-" over "ment" */
const HEADINGS =
  /\b(?:assessment|evaluation|interpretation|acceptance|disposition|d[eé]cision|conclusion|(?:un)?acceptable|(?:un)?satisfactory|accepted|rejected|judge?ment|drawing|isometric|remarks?|comments?|observations?|indications?|discontinuit(?:y|ies)|thickness|diameter|material)\b/i

const OTHER_SCRIPTS =
  /\s*[/|]?\s*[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Thai}\p{Script=Devanagari}\p{Script=Greek}\p{Script=Cyrillic}]+\.?/gu

/** "Bericht-Nr. / Report No." has become the same twice. */
const TWICE = /(?<!\p{L})(\p{L}[\p{L} ]{0,60})\.? ?\/ ?\1(?!\p{L})/giu

/** Nothing when the report is in none of them. */
export function reportInEnglish(read: unknown, layout?: PageLayout | null): [string, PageLayout?] | undefined {
  const text = String(read ?? '')
  if (inEnglish(text).toLowerCase() === text.toLowerCase()) return undefined
  const inLine = (line: LayoutLine): LayoutLine => ({
    ...line,
    text: wordsInEnglish(line.text),
    // Where they stood, before the words have another length.
    cells: cellsOf(line).map(cell => ({ ...cell, s: wordsInEnglish(cell.s) })),
  })
  return [wordsInEnglish(text), layout?.map(page => ({ ...page, lines: page.lines.map(inLine) }))]
}
